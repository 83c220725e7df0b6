#pragma once
// Calls at a time of the world server, in seconds. Another one with the same name takes its place.
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>

inline std::map<std::string, std::pair<int64_t, std::function<void()>>> untilAtCallbacks;
void RunUntilAtCallbacks();  // the scene calls this every second
