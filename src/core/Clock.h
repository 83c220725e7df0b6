#pragma once
// Dates, and what time it is for the servers. For the device that is Time().utc. Everything is UTC.
#include <chrono>

#include "engine/frame/Time.h"

using DateTime = std::chrono::sys_time<std::chrono::microseconds>;

namespace Utility {

double ToSeconds(DateTime time);       // since 1970, with fraction
DateTime FromSeconds(double seconds);  // to the nearest millisecond
DateTime FromMilliseconds(int64_t milliseconds);
int ToOffsetSeconds(DateTime time);   // whole ones since 2020, as in many short fields
DateTime ToLocalTime(DateTime time);  // as a clock on the player's wall shows it

double GetSystemTime();  // the device's clock right now and on any thread; a frame goes by Time().utc

}  // namespace Utility

// A server's time: how far it is ahead of the device's, as its connection estimates it.
struct ServerClock {
  double ahead = 0;

  double ServerTime() const { return ::Time().utc + ahead; }
  int ServerOffsetTime() const { return Utility::ToOffsetSeconds(ServerDateTime()); }
  DateTime ServerDateTime() const { return Utility::FromSeconds(ServerTime()); }
};
inline ServerClock worldClock, edgeClock;
