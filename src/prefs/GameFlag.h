#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <utility>

// A "new" badge that several conditions share: it shows while any of them holds. Not kept from run to run.
class GameFlag {
 public:
  void Set(const std::string& name, bool value) { flags[name] = value; }
  bool Get() const {
    return std::ranges::any_of(flags, [](auto& flag) { return flag.second; });
  }
  void Clear() { flags.clear(); }

 private:
  std::map<std::string, bool> flags;
};
