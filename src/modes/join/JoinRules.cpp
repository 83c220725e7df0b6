#include "modes/join/JoinRules.h"

#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"

int64_t GetTicketCount(int ticketID) { return GetItemCount(*MyPlayer::Get()->GetOrCreateItem(ticketID)); }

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
