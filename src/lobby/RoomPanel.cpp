#include "lobby/RoomPanel.h"

#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "world/Room.h"

REGISTER(RoomPanel)

void RoomPanel::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED || event.type == GameEventType::MY_ROOM_UPDATED) Refresh();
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
