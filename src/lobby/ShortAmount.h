#pragma once
#include <cstdint>
#include <string>

// "12,480" and from a hundred thousand on "12.4M", for places without much room.
std::string ShortAmount(int64_t amount);
