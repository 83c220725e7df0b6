#include "modes/join/JoinRules.h"

#include "core/DateManager.h"
#include "data/ResourceMap.h"
#include "net/records/Parameters.h"
#include "rules/Best.h"
#include "rules/Contents.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"

// In words of its own for the first missing goal
Verdict MayPlay(const ResourceMap& map, const ResourceItem* ticket) {
  const MyPlayer& me = *MyPlayer::Get();
  if (const std::vector<int> missing = MissingGoals(me, map); !missing.empty()) {
    const ResourceAchievement* goal = ResourceAchievement::Get(missing[0]);
    const bool isExplained = goal && !goal->desc.empty();
    return {StatusCode::CANNOT_DO_NOW, isExplained ? goal->desc : "Raid_BlockPlay_PREVIOUS_LEVEL_NOT_CLEARED"};
  }
  if (!ticket) return {};
  return MayEnter(me, map, HasTicketsFor(map, *ticket) || IsTicketBuyable(*ticket) ? Verdict() : tooFewTickets);
}

std::vector<AddItem> RewardsForAWin(const ResourceMap& map) {
  std::vector<AddItem> rewards;
  for (const AddItemGroup* group : RewardsOf(map, INT_MAX)) {
    for (AddItem& line : LinesFor(*MyPlayer::Get(), group->addItems, worldClock.Date())) rewards.push_back(line);
  }
  return rewards;
}

int64_t GetTicketCount(int ticketID) { return GetItemCount(*MyPlayer::Get()->GetOrCreateItem(ticketID)); }

bool HasTicketsFor(const ResourceMap& map, const ResourceItem& ticket) {
  return GetTicketCount(ticket.id) >= std::max<int>(map.requiredTicketCnt, 1);
}

DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now) {
  if (ticket.ContainsTag(Tag::RESET_AT_MONDAY)) return DateManager::StartOfWeek(now) + std::chrono::weeks(1);
  return std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
}

std::optional<double> GetNextTicketAt(const ResourceItem& ticket) {
  if (ticket.regenPeriod < 1 && ticket.maxCount < 1) return {};
  if (ticket.regenPeriod < 1) return Utility::ToSeconds(GetNextTicketReset(ticket));
  if (GetTicketCount(ticket.id) >= ticket.regenMaxCount) return {};
  const int64_t passed = worldClock.OffsetTime() - RenewedAt(*MyPlayer::Get()->GetOrCreateItem(ticket.id));
  return worldClock.Time() + double(ticket.regenPeriod - passed % ticket.regenPeriod);
}

Allowance GetTicketLimit(const ResourceItem& ticket) {
  Allowance today = PurchasesToday(*MyPlayer::Get(), ticket, worldClock.Date());
  for (const OfferLimit& limit : LimitsOf(*MyPlayer::Get(), ticket, worldClock.Date()))
    today.left = std::clamp<int>(limit.left, 0, today.left);
  return today;
}
