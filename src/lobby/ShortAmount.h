#pragma once
#include <cstdint>
#include <string>

// "12,480" and, when that is too long, "128.4K": about so many digits.
std::string ShortAmount(int64_t amount, int digits = 4);
