// The camera of the field, whom it follows, and the scenes that play by themselves when a room enters a state.
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Units.h"
#include "shell/GameManager.h"
#include "shell/rooms/QuickMove.h"
#include "ui/popups/Popup_Mask.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

// --- whom the camera follows

void GameContainer::ResetCameraTarget(bool noTarget) {
  observeTargetUnitID = 0;
  if (!camera) return;
  MyPlayerUnit* mine = noTarget ? nullptr : MyPlayerUnit::Get();
  camera->target = mine ? mine->node : nullptr;
  camera->fixedUpdate = true;
}

void GameContainer::ObserveNextTarget() {
  bool onlyOthers = !HasTag(Tag::OBSERVER);
  if (onlyOthers && !HasTag(Tag::OBSERVER_ALIVE)) return;
  std::vector<MovableUnit*> players;
  for (MovableUnit* unit : Units()) {
    bool isSpectator = !unit->isLocalPlayer && unit->TUnit().team_tag() == Constants::TeamTag::NEUTRAL;
    bool isPlayer = unit->UnitType() == MovableUnit::Type::PLAYER && !unit->IsDead();
    if (isPlayer && !(onlyOthers && isSpectator)) players.push_back(unit);
  }
  if (players.empty()) return ResetCameraTarget();
  int64_t before = onlyOthers && observeTargetUnitID == 0 ? MyPlayerUnit::id : observeTargetUnitID;
  auto next = std::ranges::find(players, before, &MovableUnit::ID);
  if (next == players.end() || ++next == players.end()) next = players.begin();
  observeTargetUnitID = (*next)->ID();
  if (!camera) return;
  camera->target = (*next)->node;
  camera->fixedUpdate = false;
}

// --- scenes

void GameContainer::StartScene(int state) {
  if (const MapScene* scene = resMap ? resMap->scenes.Find(state) : nullptr) RunScene(*scene);
}

// It ends with its map.
void GameContainer::RunScene(const MapScene& scene) {
  if (mapRoot) mapRoot->Run(PlayScene(&scene));
}

Routine GameContainer::PlayScene(const MapScene* scene) {
  co_await RunActions(scene->actions);
  if (scene->state == RoomState::IDLE) EdgeClient::Get().SendPacket(network::StartGame());
}

Routine GameContainer::RunActions(std::span<const MapScene::Action> actions) {
  for (const MapScene::Action& action : actions) co_await RunAction(action);
}

Routine GameContainer::RunAction(const MapScene::Action& action) {
  switch (action.type) {
    case MapActionType::MoveCamera: {
      auto& [position, duration, reset, waitForCompletion] = *action.camera;
      co_await MoveCamera(position, {duration, reset, waitForCompletion});
      break;
    }
    case MapActionType::MovePlayer: {
      RoutineHandle move = Run(MovePlayer(action.player->position, action.player->duration, Core::Direction::NONE));
      if (action.player->waitForCompletion) co_await Until{[move] { return !move.IsRunning(); }};
      break;
    }
    case MapActionType::ShowDialog: {
      Ref<UIPopup> dialog = GameManager::Get().ShowPopup("Popup_Dialog2:" + std::to_string(action.dialog->id));
      if (action.dialog->waitForCompletion) co_await Until{[dialog] { return !dialog || !dialog->IsOpen(); }};
      break;
    }
    case MapActionType::Restrict: {
      auto& [hideUI, blockUI, blockPlayerMovement, blockPlayerSkill] = *action.restrict;
      co_await Restrict({hideUI, blockUI, blockPlayerMovement, blockPlayerSkill});
      break;
    }
    case MapActionType::Time:
      co_await Seconds(action.time->wait);
      break;
    case MapActionType::UnitTrigger: {
      network::UnitTriggered trigger;
      trigger.set_unit_id(action.unitTrigger->unitID);
      trigger.set_unit_data_id(action.unitTrigger->unitDataID);
      trigger.set_offset(action.unitTrigger->offset);
      trigger.set_variable_key(action.unitTrigger->variableKey);
      trigger.set_variable_value(action.unitTrigger->variableValue);
      EdgeClient::Get().SendPacket(trigger);
      break;
    }
    case MapActionType::Notify:
      GameManager::Get().ShowToast(action.notify->toast);
      break;
    case MapActionType::Join:
      if (const ResourceMap* map = ResourceMap::Get(action.join->mapID)) {
        auto stay = [this] { Run(Restrict({})); };  // the player can leave by hand
        auto answered = [stay](bool hasEntered) {
          if (!hasEntered) stay();
        };
        QuickMove::JoinRoom(*map, {.asksFirst = false, .done = {this, answered}});
        if (!QuickMove::IsLoading()) stay();
      }
      break;
    case MapActionType::Mask: {
      auto& [fadeOutDuration, fadeInDuration, duration, waitForCompletion] = *action.mask;
      co_await Mask({fadeOutDuration, fadeInDuration, duration, waitForCompletion});
      break;
    }
    case MapActionType::Result: {
      constexpr int victory = 1, defeat = -1;
      MyPlayerUnit* me = MyPlayerUnit::Get();
      bool hasWon = me && Room::Get() && Room::Get()->TRoom().winner_team_tag() == me->TUnit().team_tag();
      if (action.result->state == (hasWon ? victory : defeat)) co_await RunActions(action.result->actions);
      break;
    }
  }
}

Routine GameContainer::MoveCamera(Vec2 position, CameraMove how) {
  if (how.reset) {
    co_await MoveCameraToPlayer(how);
    co_return;
  }
  ResetCameraTarget(true);
  Tween move = camera->MoveTo(position, how.duration).SetEase(how.ease);
  if (how.waitForCompletion) co_await move;
}

Routine GameContainer::MoveCameraToPlayer(CameraMove how) {
  if (MyPlayerUnit* me = how.duration > 0 ? MyPlayerUnit::Get() : nullptr) {
    Tween move = camera->MoveTo(me->position, how.duration).SetEase(how.ease);
    if (how.waitForCompletion) co_await move;
  }
  ResetCameraTarget();
}

Routine GameContainer::ZoomCamera(float halfHeight, CameraMove how) {
  if (halfHeight > 0) {
    Tween zoom = camera->ZoomTo(halfHeight, how.duration).SetEase(how.ease);
    if (how.duration <= 0) zoom.Finish();  // so that the next one starts from there
  }
  if (how.waitForCompletion) co_await Seconds(how.duration);
}

Routine GameContainer::MovePlayer(Vec2 position, float duration, Core::Direction lookAtEnd) {
  Ref<MyPlayerUnit> me = MyPlayerUnit::Get();
  if (!me) co_return;
  const Vec2 from = me->position;
  myPlayerMovementBlocked = true;
  me->LookAt(position);
  me->AddState(UnitState::RUNNING);
  for (float elapsed = 0; me && elapsed < duration; elapsed += Time().step) {
    me->ClearState(Lerp(from, position, elapsed / duration), me->Direction());
    co_await NextPhysicsStep();
  }
  myPlayerMovementBlocked = false;
  if (!me) co_return;
  me->ClearState(position, me->Direction());
  me->LookAt(lookAtEnd);
  me->RemoveState(UnitState::RUNNING);
  me->SendUnitMove();
}

void GameContainer::MovePlayer(Vec2 way) {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) Run(MovePlayer(me->position + way, way.Length(), Core::Direction::NONE));
}

Routine GameContainer::Restrict(SceneLimits limits) {
  FieldHud::Get().Restrict(limits.hideUI, limits.hideUI || limits.blockUI);
  myPlayerMovementBlocked = limits.blockPlayerMovement;
  myPlayerSkillBlocked = limits.blockPlayerSkill;
  if (MyPlayerUnit* me = limits.blockPlayerMovement ? MyPlayerUnit::Get() : nullptr) {
    me->StopMove();
    me->UpdateMove();
    me->SendUnitMove();  // for the others it would run on the spot
  }
  co_await Frames(1);
}

Routine GameContainer::Mask(SceneMask mask) {
  RoutineHandle fade = GameManager::Get().ShowPopup<Popup_Mask>()->Initialize(mask.fadeOutDuration, mask.fadeInDuration,
                                                                              mask.duration, mask.fadeType);
  if (mask.waitForCompletion) co_await Until{[fade] { return !fade.IsRunning(); }};
}
