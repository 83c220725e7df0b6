#pragma once
#include <cmath>

#include "engine/frame/DeviceClock.h"
#include "engine/frame/Time.h"

// For work that no single frame has room for. After each small piece of it:
//   if (FrameSlice::IsOver()) co_await Frames{1};
// All such work shares the slice of a frame. While the clock is stopped it is never over, so that the same work takes
// as many frames on a slow machine.
class FrameSlice {
 public:
  static bool IsOver() {
    const double now = DeviceTime();
    if (frame != Time().frame) frame = Time().frame, begun = now;
    return std::abs(now - begun) > limit;  // the clock may be set back meanwhile
  }

 private:
  static constexpr double limit = 0.004;  // some pieces take longer, and a frame has 0.008 s for this

  static inline uint64_t frame = UINT64_MAX;  // none yet
  static inline double begun = 0;
};
