#pragma once
#include <string>

struct ResourceMap;

// Whether tickets have to be spent on the map's world first, this week. QuickMove leads to where that is done.
bool IsWorldClosed(const ResourceMap& map);

namespace Utility {

// Whether the player may not enter the map yet. What locks the main map of its group locks it too. `desc` gets the
// reasons, one a line: those of the map itself. With `navigatorDesc` they are short ones for a sign at the wayside, and
// a locked main map's stand alone; with `includeMainDesc` the main map's come first.
struct LockReasons {
  bool navigatorDesc = false, includeMainDesc = false;
};
bool CheckLock(const ResourceMap& map, std::string& desc, LockReasons which = {});
bool CheckLock(const ResourceMap& map);

}  // namespace Utility
