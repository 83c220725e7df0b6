#pragma once
// The buttons of the lobby's menu whose red dots stand for records of the game tables.
#include <vector>

struct ResourceBase;

namespace MenuNotices {

using Records = std::vector<const ResourceBase*>;

Records Conquests();
Records Relics();
Records Rest();
Records Travel();  // conquests around here
Records Guide();

bool HasAny();  // one of these buttons is there, and wears its dot

}  // namespace MenuNotices
