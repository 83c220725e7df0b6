#include "lobby/FieldTaps.h"

#include <fmt/format.h>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "engine/stage/Stage.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "ui/OpenScreen.h"
#include "units/MovableUnit.h"
#include "units/body/Mission_NPC.h"
#include "units/effects/FieldEffects.h"
#include "world/GameContainer.h"
#include "world/MapNavigator.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

namespace {

std::vector<FoundShape> ShapesAt(Vec2 place, FieldLayer layer) {
  std::vector<FoundShape> found;
  Physics().Find(Hull::Circle(0, place), 1u << int(layer), found);
  return found;
}

bool IsInTown() { return playState.map && playState.map->type == MapType::LOBBY; }

}  // namespace

void FieldTaps::Update() {
  constexpr double longest = 0.25;  // seconds
  constexpr float farthest = 40;    // canvas units
  for (const Touch& touch : Touches()) {
    lastTouchAt = Time().utc;
    if (touch.phase == TouchPhase::Began) firstSeen[touch.finger] = Time().real;
    if (touch.touched || !touch.isHeard || touch.phase != TouchPhase::Ended) continue;
    ShowEffect({"Tap"}, ToWorld(touch.at), 1);
    // From the first frame that showed it to the last one: frames may be long.
    const double held = Time().real - Time().realDelta - firstSeen[touch.finger];
    const bool hasSteered = Distance(touch.start, touch.at) > farthest;
    if (held < longest && !hasSteered && !GameManager::Get().IsPopupOpening()) Tap(touch);
  }
}

void FieldTaps::Tap(const Touch& touch) {
  if (!OpenAt(touch, FieldLayer::Unit) && IsInTown()) TapInTown(touch);
}

void FieldTaps::TapInTown(const Touch& touch) {
  const GameContainer* town = GameContainer::Get();
  if (!town || !town->mapRoot || town->myPlayerMovementBlocked) return;  // a scene plays
  if (OpenAt(touch, FieldLayer::Default)) return;                        // the ground around townspeople
  for (MapNavigator* sign : town->mapRoot->node->AllInChildren<MapNavigator>()) {
    if (sign->IsActive() && sign->CoversSign(ToWorld(touch.at))) return sign->OnTapFromAfar();
  }
}

// Only what the finger was on from the beginning counts: units walk.
bool FieldTaps::OpenAt(const Touch& touch, FieldLayer layer) {
  const std::vector<FoundShape> before = ShapesAt(ToWorld(touch.start), layer);
  for (const FoundShape& shape : ShapesAt(ToWorld(touch.at), layer)) {
    bool wasThere = std::ranges::any_of(before, [&](const FoundShape& one) { return one.shape == shape.shape; });
    auto* unit = wasThere && shape.node ? shape.node->GetInParents<MovableUnit>() : nullptr;
    if (unit && Open(*unit)) return true;
  }
  return false;
}

bool FieldTaps::Open(const MovableUnit& unit) {
  const ResourceMap* map = playState.map;
  const bool isPeaceful = IsInTown() || (map && map->IsHuntable());
  if (unit.isLocalPlayer) {
    if (gameSettings.emotionAvailable.Get()) OpenScreen("Popup_SayEmotion");
    return true;
  }
  if (unit.UnitType() == MovableUnit::Type::PLAYER) {
    const Room* room = Room::Get();
    int64_t player = unit.TUnit().player_id();
    if (!room || !room->GetRoomPlayer(player) || (!isPeaceful && room->State() == RoomState::PLAYING)) return false;
    OpenScreen(fmt::format("Popup_PlayerMenu:{}:FIELD", player));
    return true;
  }
  if (!IsInTown()) return false;
  if (unit.node->GetInChildren<Mission_NPC>()) {
    OpenScreen("Popup_Mission");
    return true;
  }
  MapNavigator* talk = unit.node->GetInChildren<MapNavigator>();
  if (talk) talk->OnTapFromAfar();
  return talk;
}
