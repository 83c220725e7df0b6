#include "lobby/RoomPanel.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "world/Room.h"

REGISTER(RoomPanel)

const ResourceItem* VariantTitle() {
  int variant = Room::Get() ? Room::Get()->TRoom().prefix() : 0;
  auto* found = variant > 0 && playState.map ? playState.map->prefixes.Find(variant) : nullptr;
  return found ? ResourceItem::Get(found->titleItemID) : nullptr;
}

std::string InColorOf(const ResourceItem& title, std::string_view text) {
  return fmt::format("<color={}>{}</color>", title.colorCode.empty() ? "gold" : title.colorCode, text);
}

void RoomPanel::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED) Greet();
  if (event.type == GameEventType::MAP_LOADED || event.type == GameEventType::MY_ROOM_UPDATED) Refresh();
}

// Some maps say on arrival what is special about them.
void RoomPanel::Greet() {
  const ResourceMap* map = playState.map;
  if (!map) return;
  if (map->type == MapType::TIME_LIMITED) GameManager::Get().ShowToast(map->name, 1);
  const ResourceItem* title = map->type == MapType::RANK_CONQUER ? VariantTitle() : nullptr;
  if (title) GameManager::Get().ShowToast(InColorOf(*title, title->desc), 3);
}

void RoomPanel::Refresh() {
  const ResourceMap* map = playState.map;
  node->opacity = map ? 1 : 0;
  if (!map) return;
  txtMapName->SetText(map->GetName());
  if (!Room::Get()) return;
  RefreshTimer();
  CallWave();
}

void RoomPanel::RefreshTimer() {
  double until = Room::Get()->TRoom().timer_until_at();
  bool runs = until > edgeClock.Time() && Room::Get()->State() < RoomState::ENDED;
  timeLeft->node->SetActive(runs);
  if (runs) timeLeft->SetTargetTimeAt(until);
}

void RoomPanel::CallWave() {
  using enum MapType;
  MapType type = playState.map->type;
  int wave = Room::Get()->TRoom().wave();
  bool isCalled =
      type == ONI_ROOM || type == RAID_GOD || (type == EVENT_WAVE && Room::Get()->State() == RoomState::PLAYING);
  if (!isCalled || wave <= shownWave || wave > playState.map->maxWave) return;
  shownWave = wave;
  GameManager::Get().PlayFX("in_Banner");
  GameManager::Get().ShowCenterLabel(L("Wave") + " " + std::to_string(wave));
}
