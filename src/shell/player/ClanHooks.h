#pragma once
// What the player model and the lobby tell the clan's feature, which fills this in.
#include "net/records/Records.h"

namespace network {
class TItem;
}

struct ClanHooks {
  void (*forget)() = [] {};  // at each login
  void (*load)() = [] {};    // the player's clan, without the loading indicator
  void (*overrideItem)(const RecordPtr<network::TItem>& item) = [](const RecordPtr<network::TItem>&) {};
};
inline constinit ClanHooks clanHooks;
