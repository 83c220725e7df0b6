#pragma once
// Calls at a time of the world server, in seconds.
#include <cstdint>
#include <functional>
#include <string>

class Object;

// Another one with the same name takes its place.
void CallAt(Object* owner, const std::string& name, int64_t at, std::function<void()> call);
void RunUntilAtCallbacks();  // the scene calls this every second
