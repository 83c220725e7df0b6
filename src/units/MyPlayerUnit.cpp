#include "units/MyPlayerUnit.h"

#include "core/EventBus.h"
#include "core/StringKey.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "units/buffs/BuffCells.h"
#include "world/GameContainer.h"
#include "world/MapNavigator.h"
#include "world/Popup_PlayerDead.h"

// --- life

void MyPlayerUnit::Created() {
  instance = this;
  createdAt = Time().utc;
  deadAt = totalDeadTime = 0;
}

void MyPlayerUnit::Destroyed() {
  if (playState.unitID == ID()) playState.unitID = 0;
}

double MyPlayerUnit::Lifetime() {
  if (createdAt <= 0) return 0;
  double now = Time().utc, dying = deadAt > 0 ? now - deadAt : 0;
  return now - createdAt - totalDeadTime - dying;
}

// --- its record

void MyPlayerUnit::HandleTUnit(const network::TUnit& updated, bool fixPosition) {
  PlayerSkills::HandleTUnit(updated, fixPosition);
  playState.unitID = id = ID();
  playState.wornItems.clear();
  for (const network::TItem& item : TUnit().clothes().equipments()) {
    if (item.id() > 0) playState.wornItems.insert(item.id());
  }
  if (updated.has_clothes()) gameEvents.DispatchEvent(GameEventType::MY_UNIT_CLOTHES_UPDATED);
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_UPDATED);
}

void MyPlayerUnit::RefreshBuff() {
  MovableUnit::RefreshBuff();
  if (Panel_Buffs* panel = Panel_Buffs::Get()) panel->Refresh(Buffs());
}

// --- death and return

void MyPlayerUnit::HandleDead(bool create) {
  MovableUnit::HandleDead(create);
  StopMove();
  GameContainer* field = GameContainer::Get();
  GameManager& game = GameManager::Get();
  if (field && !field->HasTag(Tag::NO_RESPAWN) && !game.GetPopup<Popup_PlayerDead>())
    game.ShowPopup<Popup_PlayerDead>()->Initialize();
  if (!create) PopupHost::Get().PlayFX("dead");
  if (field && (field->HasTag(Tag::OBSERVER) || field->HasTag(Tag::OBSERVER_ALIVE))) field->ObserveNextTarget();
  deadAt = Time().utc;
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_DEAD);
}

void MyPlayerUnit::HandleRevive() {
  MovableUnit::HandleRevive();
  moveDisabledUntil = 0;
  if (auto screen = GameManager::Get().GetPopup<Popup_PlayerDead>()) screen->Hide();
  GameContainer* field = GameContainer::Get();
  if (field && field->camera && field->camera->target && field->camera->target != Ref<Node>(node)) {
    field->ResetCameraTarget();
  }
  if (deadAt > 0) totalDeadTime += Time().utc - std::exchange(deadAt, 0);
  gameEvents.DispatchEvent(GameEventType::MY_UNIT_REVIVED);
}

bool MyPlayerUnit::TryInteractMapNavigator(std::string_view accessKey) {
  for (auto& [key, point] : mapNavigatorsByAccessKey) {
    if (!point || StringKey::GetStringKey(key) != StringKey::GetStringKey(accessKey)) continue;
    point->OnClickCell();
    return true;
  }
  return false;
}
