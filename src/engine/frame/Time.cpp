#include "engine/frame/Time.h"

#include <algorithm>
#include <chrono>

namespace {

FrameTime now;
bool stopped = false;
double stoppedReal = 0, stoppedUtc = 0;

double Running() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

const FrameTime& Time() { return now; }

void SetTimeScale(float scale) { now.scale = std::max(scale, 0.0f); }

void StopClock(double utc) {
  stopped = true;
  stoppedReal = now.real;
  stoppedUtc = utc;
  now.utc = utc;
}

void AdvanceClock(double seconds) {
  stoppedReal += seconds;
  stoppedUtc += seconds;
}

void SampleClock() {
  double real = stopped ? stoppedReal : Running();
  now.frame++;
  now.realDelta = float(std::max(real - now.real, 0.0));
  now.real = real;
  now.delta = now.realDelta * now.scale;
  now.game += double(now.realDelta) * now.scale;
  now.utc =
      stopped ? stoppedUtc : std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}
