#pragma once
#include <concepts>

#include "core/Clock.h"

// When something ends. The servers' clocks differ, so it goes by the one from which it comes:
//   ServerMoment end{worldClock, item.until_at()};
class ServerMoment {
 public:
  ServerMoment() = default;  // never
  ServerMoment(const ServerClock& clock, std::convertible_to<double> auto time) : clock(&clock), time(double(time)) {}
  ServerMoment(const ServerClock& clock, DateTime time) : ServerMoment(clock, Utility::ToSeconds(time)) {}

  const ServerClock& Clock() const { return *clock; }
  double Time() const { return time; }
  double Left() const { return time - clock->ServerTime(); }  // below 0 afterwards
  bool IsAhead() const { return Left() > 0; }
  explicit operator bool() const { return time > 0; }
  bool operator==(const ServerMoment&) const = default;

 private:
  const ServerClock* clock = &worldClock;
  double time = 0;
};
