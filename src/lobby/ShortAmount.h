#pragma once
#include <cstdint>
#include <string>

// "12.4M": three digits, for places where nobody reads more. Korean ones have up to four.
std::string ShortAmount(int64_t amount);
