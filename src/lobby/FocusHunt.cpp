#include "lobby/FocusHunt.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "world/Room.h"

double FocusBudget() {
  const network::TItem& time = *MyPlayer::Get()->GetOrCreateItem(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  bool isOfToday = FocusDay(time) == DateManager::GetDate(edgeClock.ServerDateTime());
  return isOfToday ? FocusSecondsLeft(time) : FocusSecondsADay(time);
}

// What began on an earlier day has run since midnight.
int GetRemainFocusHuntSecond() {
  double budget = FocusBudget();
  double startedAt = Room::Get() ? Room::Get()->MyTRoomPlayer().game().focus_hunt_timer_started_at() : 0;
  if (startedAt == 0) return int(budget);
  double midnight = Utility::ToSeconds(std::chrono::floor<std::chrono::days>(edgeClock.ServerDateTime()));
  if (startedAt >= midnight) return Saturate<int>(startedAt + budget - edgeClock.ServerTime());
  return int(budget - std::floor(edgeClock.ServerTime() - midnight));
}

void GoToAFKPlaza() {
  const auto& plazas = ResourceManager::Get().GetMapsByTag(Tag::AFK_REWARD);
  auto open = std::ranges::find_if(plazas, &ResourceMap::visible);
  if (open != plazas.end()) QuickMove::JoinRoom(**open);
}
