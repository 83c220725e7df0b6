#pragma once
#include <string>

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

// Seconds of the edge server's clock until or since another moment, rounded up.
int SecondsUntil(double serverTime);
int SecondsBetween(double from, double to);
