#pragma once
#include <string>
#include <vector>

#include "core/Collections.h"
#include "core/Parse.h"
#include "data/ResourceMap.h"

// The map whose id stands first behind the colon of a screen's link; null when there is none.
inline const ResourceMap* GetLinkedMap(const std::vector<std::string>& tokens) {
  auto id = Utility::TryParse<int>(Utility::GetSafe(tokens, 0));
  return id ? ResourceMap::Get(*id) : nullptr;
}
