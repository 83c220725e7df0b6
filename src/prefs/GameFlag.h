#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <utility>

// A "new" badge that several conditions share: it shows while any of them holds. Not kept from run to run.
class GameFlag {
 public:
  void Set(const std::string& name, bool value) {
    isDirty |= value != Get();
    flags[name] = value;
  }
  bool Get() const {
    return std::ranges::any_of(flags, [](auto& flag) { return flag.second; });
  }

  // Whether Get() may have changed since the last Clear.
  bool IsDirty() const { return isDirty; }
  void ClearDirty() { isDirty = false; }
  void Clear() { *this = {}; }

 private:
  std::map<std::string, bool> flags;
  bool isDirty = false;
};
