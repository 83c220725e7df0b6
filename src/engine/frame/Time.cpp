#include "engine/frame/Time.h"

#include <time.h>

#include <algorithm>
#include <atomic>
#include <chrono>

#include "engine/frame/DeviceClock.h"

namespace {

FrameTime now;
std::atomic<bool> stopped = false;
std::atomic<double> stoppedUtc = 0, shift = 0;
std::atomic<double> bootedAt = 0;  // once it is held
double stoppedReal = 0;

double Running() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Also while it slept
double SinceBoot() {
  timespec passed{};
  clock_gettime(CLOCK_BOOTTIME, &passed);
  return double(passed.tv_sec) + double(passed.tv_nsec) / 1e9;
}

double SystemTime() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

const FrameTime& Time() { return now; }

double DeviceTime() {
  if (stopped) return stoppedUtc + shift;
  return (bootedAt > 0 ? bootedAt + SinceBoot() : SystemTime()) + shift;
}

void SetDeviceTime(double utc) { ShiftDeviceTime(utc - DeviceTime()); }
void ShiftDeviceTime(double seconds) { shift += seconds; }

void HoldDeviceTime() { bootedAt = SystemTime() - SinceBoot(); }

void SetTimeScale(float scale) {
  static const float usualStep = now.step;
  now.scale = std::max(scale, 0.0f);
  if (scale > 0) now.step = usualStep * scale;  // at 0 there are none
}

void StopClock(double utc) {
  stoppedReal = now.real;
  stoppedUtc = utc;
  stopped = true;
  shift = 0;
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
  now.utc = DeviceTime();
}
