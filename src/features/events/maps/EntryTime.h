#pragma once
#include <functional>
#include <optional>

#include "core/Clock.h"

struct ResourceMap;

// Asks the world server when a map opens next. For one without hours `done` gets what was worked out last, if anything
// was; after a refusal it is not called.
void RefreshEntryTime(const ResourceMap& map, std::function<void(std::optional<DateTime>)> done);
void GetJoinableNextTime(const ResourceMap& map, std::function<void(std::optional<DateTime>)> done);  // the same
