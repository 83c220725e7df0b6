#include "lobby/FieldTaps.h"

#include <fmt/format.h>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "engine/input/ScreenChange.h"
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
#include "world/FieldLayers.h"
#include "world/Room.h"

static std::vector<FoundShape> ShapesAt(Vec2 place) {
  std::vector<FoundShape> found;
  Physics().Find(Hull::Circle(0, place), 1u << int(FieldLayer::Unit) | 1u << int(FieldLayer::Default), found);
  return found;
}

void FieldTaps::Update() {
  constexpr double longest = 0.25;    // seconds
  const Touch* touch = FindTouch(0);  // the mouse, or the first finger: who steers taps on nobody with another one
  if (!touch) return;
  lastTouchAt = Time().utc;
  if (touch->phase == TouchPhase::Began) {
    firstSeen = Time().real;
    pressed = ShapesAt(ToWorld(touch->at));
  }
  if (touch->phase != TouchPhase::Ended) return;
  ShowEffect({"Tap"}, ToWorld(touch->at), 1);
  const bool wasOnField = touch->touched == Ref<Node>();  // no button that is gone by now, like a question's answer
  if (!wasOnField || CameTooEarly(*touch)) return;
  // From the first frame that showed it to the last one: frames may be long.
  const double held = Time().real - Time().realDelta - firstSeen;
  if (held < longest && !GameManager::Get().IsPopupOpening()) Tap(*touch);
}

// Only what the finger was on from the beginning counts: units walk.
void FieldTaps::Tap(const Touch& touch) const {
  for (const FoundShape& shape : ShapesAt(ToWorld(touch.at))) {
    const bool wasThere = std::ranges::count(pressed, shape.shape, &FoundShape::shape) > 0;
    const auto* unit = wasThere && shape.node ? shape.node->GetInParents<MovableUnit>() : nullptr;
    if (unit && Open(*unit)) return;
  }
}

bool FieldTaps::Open(const MovableUnit& unit) {
  const ResourceMap* map = playState.map;
  const Room* room = Room::Get();
  if (unit.isLocalPlayer) {
    if (gameSettings.emotionAvailable.Get()) OpenScreen("Popup_SayEmotion");
    return true;
  }
  const bool isInTown = map && map->type == MapType::LOBBY;
  const int64_t player = unit.UnitType() == MovableUnit::Type::PLAYER ? unit.TUnit().player_id() : 0;
  if (player != 0 && room && room->GetTPlayerByID(player) &&
      (isInTown || (map && map->IsHuntable()) || room->State() != RoomState::PLAYING)) {
    OpenScreen(fmt::format("Popup_PlayerMenu:{}:FIELD", player));
    return true;
  }
  if (!isInTown || !unit.node->GetInChildren<Mission_NPC>()) return false;
  OpenScreen("Popup_Mission");
  return true;
}
