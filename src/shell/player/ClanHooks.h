#pragma once
// What the player model and the lobby tell the clan's feature, which fills this in.
#include "engine/base/Upcall.h"
#include "net/messages/Names.h"
#include "net/records/Records.h"

struct ClanHooks {
  Upcall<void()> forget;  // at each login
  Upcall<void()> load;    // the player's clan, without the loading indicator
  Upcall<void(const RecordPtr<network::TItem>& item)> overrideItem;
};
inline ClanHooks clanHooks;
