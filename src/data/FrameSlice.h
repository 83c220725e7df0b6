#pragma once
#include <chrono>

#include "engine/frame/Time.h"

// For work that no single frame has room for: after each small piece of it, if (slice.IsOver()) co_await Frames{1};
class FrameSlice {
 public:
  bool IsOver() {
    auto now = std::chrono::steady_clock::now();
    if (frame != Time().frame) frame = Time().frame, begun = now;
    return now - begun > limit;
  }

 private:
  static constexpr std::chrono::milliseconds limit{5};  // some pieces take longer, and a frame has 8 for this

  uint64_t frame = Time().frame;
  std::chrono::steady_clock::time_point begun = std::chrono::steady_clock::now();
};
