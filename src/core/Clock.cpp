#include "core/Clock.h"

#include <cmath>
#include <ctime>

#include "engine/base/Guard.h"
#include "engine/frame/DeviceClock.h"

using namespace std::chrono;

double Utility::ToSeconds(DateTime time) { return double(time.time_since_epoch().count()) / 1e6; }

DateTime Utility::FromSeconds(double seconds) {
  constexpr double farAway = 1e11;  // a senseless number from outside must not overflow
  return DateTime(milliseconds(std::llround(std::fmin(std::fmax(seconds, -farAway), farAway) * 1000)));
}

DateTime Utility::FromMilliseconds(int64_t milliseconds) { return FromSeconds(double(milliseconds) / 1000); }

int Utility::ToOffsetSeconds(DateTime time) {
  return Saturate<int>(ToSeconds(time) - ToSeconds(sys_days(2020y / 1 / 1)));
}

DateTime Utility::ToLocalTime(DateTime time) {
  std::time_t now = system_clock::to_time_t(time);
  std::tm local{};
  localtime_r(&now, &local);
  return time + seconds(local.tm_gmtoff);
}

double Utility::GetSystemTime() { return DeviceTime(); }
