#include "modes/join/JoinRules.h"

#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"

int64_t GetTicketCount(int ticketID) { return GetItemCount(*MyPlayer::Get()->GetOrCreateItem(ticketID)); }

bool ComesBack(const ResourceItem& ticket) {
  return ticket.regenPeriod > 0 ? GetTicketCount(ticket.id) < ticket.regenMaxCount : ticket.maxCount > 0;
}

DateTime GetNextTicketReset(const ResourceItem& ticket, DateTime now) {
  if (ticket.regenPeriod > 0) {
    const int passed = Utility::ToOffsetSeconds(now) - RenewedAt(*MyPlayer::Get()->GetOrCreateItem(ticket.id));
    return now + std::chrono::seconds(ticket.regenPeriod - passed % ticket.regenPeriod);
  }
  if (ticket.ContainsTag(Tag::RESET_AT_MONDAY)) return DateManager::StartOfWeek(now) + std::chrono::weeks(1);
  return std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
}
