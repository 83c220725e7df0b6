// The tickets that maps name: how they come back, and what they are good for without playing.

#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Seasons.h"
#include "server/model/Stakes.h"
#include "server/world/items/Requests.h"

namespace {

bool IsOfMap(const ResourceItem& row) {
  return std::ranges::any_of(ResourceManager::Get().Maps(),
                             [&](auto* map) { return map->ticket == row.id || map->clanTicket == row.id; });
}

// --- Coming back

void Refill(Account& account, const NewDay& day) {
  for (const ResourceItem* ticket : ResourceManager::Get().GetItemsByType(ItemType::TICKET)) {
    if (ticket->maxCount < 1 || ticket->regenPeriod > 0 || !IsOfMap(*ticket)) continue;
    if (ticket->ContainsTag(Tag::RESET_AT_MONDAY) && !day.isNewWeek) continue;
    int missing = ticket->maxCount - RecordOf(account, ticket->id).count();
    if (missing > 0) FillUp(account, ticket->id, missing, ticket->maxCount);
  }
}

// Steps go on at the limit, as the client's countdown expects.
void Regenerate(Account& account) {
  const int now = Utility::ToOffsetSeconds(Utility::FromSeconds(Utility::GetSystemTime()));
  for (const ResourceItem* ticket : ResourceManager::Get().GetItemsByType(ItemType::TICKET)) {
    if (ticket->regenPeriod < 1) continue;
    const int passed = now - RenewedAt(RecordOf(account, ticket->id));
    if (passed >= 0 && passed < ticket->regenPeriod) continue;  // below 0: the clock was set back
    auto& towers = ResourceManager::Get().GetMapsByType(MapType::MOONLIGHT);
    bool isKey = std::ranges::any_of(towers, [&](auto* tower) { return tower->ticket == ticket->id; });
    int limit = ticket->regenMaxCount + (isKey ? TowerBonusOf(account).keys : 0);
    int more = GetRegenerated(*ticket, passed, CountOf(account, ticket->id), limit);
    if (more > 0) FillUp(account, ticket->id, more, limit);
    RenewedAt.Set(RecordOf(account, ticket->id), now - std::max(passed, 0) % ticket->regenPeriod);
  }
}

// --- Uses

void Skip(Using& use, const ResourceMap& map) {
  const int runs = int(Ratio(use.request.cnt(), map.requiredTicketCnt));
  if (runs < 1 || TicketsToSkip(map, runs) != use.request.cnt()) throw Refusal{StatusCode::BAD_REQUEST};
  Demand(IsOn(map.GetMainMap().id, ServerDate()));
  Demand(IsDrawnThisWeek(map));
  Demand(MaySkip(use.me, map));
  Demand(MayEnter(use.me, map));
  const Best best = BestOf(use.me, map);
  if (RewardsOf(map, best.reached).empty()) throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_RaidSkip_NoClear"};
  Pay(use.me, map.ticket, use.request.cnt());
  network::ShowGotItems got;
  *got.mutable_items() = GiveMapRewards(use.me, map, best.reached, runs);
  if (best.isWon) CountWins(use.me, map, runs);
  use.player.Send(got);
}

// That of the floor above the highest that was cleared. Each chest has the bonus for itself, as the client shows it.
void OpenChests(Using& use, const ResourceMap& tower) {
  const int cleared = FloorsClimbed(RecordOf(use.me, tower.ticket));
  const ResourceMap::Wave* floor = FindFloor(tower, cleared + 1);
  const AddItemGroup* chest = FindRewardGroup(tower, cleared + 1 + chestGroups);
  if (cleared < 1 || !floor || !chest) throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_JoinMoonlightTower_ShouldClear"};
  Pay(use.me, tower.ticket, int64_t(floor->boxCost) * use.request.cnt());
  std::vector<AddItem> lines = chest->addItems.Values();
  for (AddItem& line : lines) {
    for (int* count : {&line.count, &line.minCount, &line.maxCount}) {
      *count = WithChestBonus(*count, TowerBonusOf(use.me).chestPercent);
    }
  }
  use.Show(Give(use.me, lines, use.request.cnt()));
}

// The price only falls while the request is on its way, so the player never pays more than was shown.
void OpenWorld(Using& use, const ResourceMap& map) {
  const ResourceMap& first = GetFirstMapOfWorld(map);
  const int opening = CounterOf(ItemIDs::WORLD_UNLOCK_0, map.world), price = GetRequireTicketCount(first, ServerDate());
  if (!IsWorldClosed(use.me, map, ServerDate())) return;
  if (use.request.cnt() < price) throw Refusal{StatusCode::NOT_ENOUGH_TICKET};
  Demand(MayEnter(use.me, first));
  Pay(use.me, {{first.ticket, price}});
  CounterPeriod.Set(RecordOf(use.me, opening), NumberOf(Period::WEEK));
}

void UseTicket(Using& use) {
  const ResourceMap* map = ResourceMap::Get(use.request.param1());
  if (!map || map->ticket != use.row.id) throw Refusal{StatusCode::BAD_REQUEST};
  if (NeedsWorldTicket(*map)) return OpenWorld(use, *map);
  map->type == MapType::MOONLIGHT ? OpenChests(use, *map) : Skip(use, *map);
}

const OnNewDay onNewDay{Refill};
const OnSignIn onSignIn{Regenerate};
const OnEverySecond onEverySecond{Regenerate};
const RulesByKind rules{{IsOfMap, UseTicket}};

}  // namespace
