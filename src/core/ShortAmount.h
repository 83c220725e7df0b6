#pragma once
#include <concepts>
#include <cstdint>
#include <string>

// "12,480" and, when that is too long, "128.4K": about so many digits.
std::string ShortAmount(int64_t amount, int digits = 4);
// Where there is more room: "128,400", and from a million on so many groups with their units, "12M 408K".
std::string LongAmount(double amount, int groups = 2);
std::string LongAmount(std::integral auto amount, int groups = 2) { return LongAmount(double(amount), groups); }
