#pragma once
#include <functional>
#include <optional>

#include "core/Clock.h"

class Component;
struct ResourceMap;

// Asks the world server when a map opens next. `done` hears nothing for one without hours, or without an answer.
void GetJoinableNextTime(Component* owner, const ResourceMap& map, std::function<void(std::optional<DateTime>)> done);
