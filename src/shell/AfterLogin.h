#pragma once
// What a feature asks for once the player is signed in on the world server: at the start and after every lost line, so
// that it misses no news. It says so once, in a .cpp file:
//
//   const AfterLogin askForFriends([] { FriendManager::Get().GetFriends(); });
#include <source_location>
#include <vector>

#include "engine/base/Guard.h"

class AfterLogin {
 public:
  explicit AfterLogin(void (*call)(), std::source_location place = std::source_location::current()) {
    All().push_back({call, place.file_name()});
  }
  static void Call() {
    for (const Entry& one : All()) Guard(one.file, "after the login", one.call);
  }

 private:
  struct Entry {
    void (*call)();
    const char* file;
  };
  static std::vector<Entry>& All() {
    static std::vector<Entry> all;
    return all;
  }
};
