#pragma once
// For tools that want to hear what the edge server says about units, before the units do.
#include <functional>

#include "net/messages/Names.h"

struct UnitWatcher {
  std::function<void(const network::UnitAttacked&)> attacked = [](auto&) {};
  std::function<void(const network::UnitPartUpdated&)> partUpdated = [](auto&) {};
};
inline UnitWatcher unitWatcher;
