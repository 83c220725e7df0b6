#pragma once
#include <cstdint>

// The clocks of the current frame. They are sampled once, so everything in a frame sees the same moment.
struct FrameTime {
  uint64_t frame = 0;
  double game = 0;  // seconds of play; stands still at scale 0
  float delta = 0;
  double real = 0;  // seconds since the start
  float realDelta = 0;
  double utc = 0;  // the device's clock, seconds since 1970
  float scale = 1;
  float step = 0.02f;  // seconds of game time in one physics step
};

const FrameTime& Time();
void SetTimeScale(float scale);

// For tests: the device's clock stands at `utc` and moves only by AdvanceClock.
void StopClock(double utc);
void AdvanceClock(double seconds);

// The frame loop calls this once a frame.
void SampleClock();
