#pragma once
#include <string>

#include "core/ServerMoment.h"
#include "engine/base/Enum.h"

// FORMAT_KEY: a clock, "01:02:05", or "62:05" with `count` 2. HHMMSS: words, "1h 2m 5s", at most `count` of them.
// PRETTY_FORMAT_3: words, whole hours and minutes. NONE: the seconds.
ENUM(CountdownType, FORMAT_KEY, PRETTY_FORMAT_3, HHMMSS, NONE)

struct CountdownFormat {
  CountdownType type = CountdownType::FORMAT_KEY;
  int count = 0;
  std::string formatKey = "TimeLeft_F";  // of the text around it, "{0} left"; "" for none

  std::string ToText(int seconds) const;
};

// Rounded up
int SecondsUntil(ServerMoment end);
int SecondsSince(ServerMoment start);
