#include "modes/join/JoinRules.h"

#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"

int64_t GetTicketCount(int ticketID) { return GetItemCount(*MyPlayer::Get()->GetOrCreateItem(ticketID)); }

bool ComesBack(const ResourceItem& ticket) { return ticket.maxCount > 0 || ticket.regenPeriod > 0; }

DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now) {
  if (ticket.regenPeriod > 0) {
    const int passed = Utility::ToOffsetSeconds(now) - RenewedAt(*MyPlayer::Get()->GetOrCreateItem(ticket.id));
    return now + std::chrono::seconds(ticket.regenPeriod - passed % ticket.regenPeriod);
  }
  if (ticket.ContainsTag(Tag::RESET_AT_MONDAY)) return DateManager::StartOfWeek(now) + std::chrono::weeks(1);
  return std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
}

const ResourceUnit* GetBoss(const ResourceMap& map) {
  int boss = map.bossID;
  if (boss != 0 || map.group == 0) return ResourceUnit::Get(boss);
  for (const ResourceMap* one : ResourceManager::Get().GetMapsByGroup(MapRank::Sub, map.group)) {
    if (one->bossID != 0) boss = one->bossID;
  }
  return ResourceUnit::Get(boss);
}
