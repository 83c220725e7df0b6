/*
 * Shows the map's name, the wave and the time left, and greets arrivals on some maps with a toast.
 * Refresh fills in the name even without a room; wave and timer need one.
 */
#include "lobby/display/RoomPanel.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "rules/RoomKinds.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "world/Room.h"

REGISTER(RoomPanel)

const ResourceItem* VariantTitle() {
  // Prefix 0 means the plain map. A variant that the map does not list gives null as well.
  int variant = Room::Get() ? Room::Get()->TRoom().prefix() : 0;
  auto* found = variant > 0 && playState.map ? playState.map->prefixes.Find(variant) : nullptr;
  return found ? ResourceItem::Get(found->titleItemID) : nullptr;
}

std::string InColorOf(const ResourceItem& title, std::string_view text) {
  return fmt::format("<color={}>{}</color>", title.colorCode.empty() ? "gold" : title.colorCode, text);
}

void RoomPanel::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED && playState.map) MapLoadedShowToast(*playState.map);
}

// Some maps say on arrival what is special about them.
void RoomPanel::MapLoadedShowToast(const ResourceMap& map) {
  if (map.type == MapType::TIME_LIMITED) GameManager::Get().ShowToast(map.name, 1);
  const ResourceItem* title = map.type == MapType::RANK_CONQUER ? VariantTitle() : nullptr;
  if (title) GameManager::Get().ShowToast(InColorOf(*title, title->desc), 3);
}

void RoomPanel::Refresh() {
  const ResourceMap* map = playState.map;
  if (!map) return;
  txtMapName->SetText(map->name);
  if (!Room::Get()) return;
  const network::TRoom& room = Room::Get()->TRoom();
  bool hasWaves = RoomKindOf(*map).display == RoomKind::LOBBY && room.wave() > 0;
  // A wave beyond the last leaves the label alone: with maxWave 10, wave 11 still reads as 10.
  // Without waves it is emptied.
  if (!hasWaves || room.wave() <= map->maxWave) txtWave->SetText(hasWaves ? L("Wave", room.wave()) : "");
  RefreshTimer(*map, {edgeClock, room.timer_until_at()});
}

// That of a hunting field is there while it runs. That of a game says when it is over, and stands still at the end.
// Modes have their own.
void RoomPanel::RefreshTimer(const ResourceMap& map, ServerMoment untilAt) {
  const bool isGame = RoomKindOf(map).display == RoomKind::LOBBY, isField = map.type == MapType::DUNGEON;
  // Relies on Refresh having returned already when there is no room.
  timeLeft->SetEnabled(!isGame || Room::Get()->State() != RoomState::ENDED);
  timeLeft->isEndText = isGame;
  timeLeft->SetTargetTimeAt(untilAt);
  // The action outlives this call, so it holds copies of the flags and the moment, not the map. A
  // game's clock shows whenever an end is set, even at 0 seconds.
  timeLeft->SetUpdateAction(this, [this, isGame, isField, untilAt](int seconds) {
    timeLeft->node->SetActive(isGame ? bool(untilAt) : isField && seconds > 0);
  });
}
