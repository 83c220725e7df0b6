#pragma once
// Friends, chats and gifts outlive scenes and connections, but whoever signs in next must not find them.
#include <functional>
#include <string>
#include <utility>

#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

class AccountWatch {
 public:
  bool HasChanged() {  // since it was asked last
    std::pair now{std::hash<std::string>()(Connections::Get().accountID), MyPlayer::Get() ? MyPlayer::Get()->ID() : 0};
    return std::exchange(known, now) != now;
  }

 private:
  std::pair<size_t, int64_t> known;
};
