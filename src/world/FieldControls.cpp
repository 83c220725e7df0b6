// What the player controls on the field beside the stick: weapons, potions, playing by itself. And the radar, which
// points at enemies beyond the screen.
#include "world/FieldControls.h"

#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Tween.h"
#include "engine/stage/Stage.h"
#include "net/Client.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(FieldControls)

void FieldControls::Started() {
  GameContainer* field = GameContainer::Get();
  if (!field) return;
  field->goAutoModeIndicator = goAutoModeIndicator;
  field->goAutoModeAutoDistance = goAutoModeAutoDistance;
  field->goBlockAutoMode = goBlockAutoMode;
  field->rectRadar = rectRadar;
  field->prefabRadarTarget = prefabRadarTarget;
  field->shotSkillButtons.clear();
  field->useItemButtons.clear();
  for (ShotSkillButton* button : node->AllInChildren<ShotSkillButton>()) field->shotSkillButtons.push_back(button);
  for (UseItemButton* button : node->AllInChildren<UseItemButton>()) field->useItemButtons.push_back(button);
  field->RefreshControls(true);
}

void FieldControls::ToggleAutoMode() {
  if (GameContainer* field = GameContainer::Get()) field->ToggleAutoMode();
}

void GameContainer::RefreshControls(bool init) {
  RefreshAutoMode();
  RefreshShotSkillButtons(init);
  RefreshItemButtons(init);
}

// --- playing by itself

void GameContainer::ToggleAutoMode() {
  GameManager& game = GameManager::Get();
  if (HasTag(Tag::NO_AUTO_MOVE) && HasTag(Tag::NO_AUTO_ATTACK)) return game.ShowToast(L("Toast_AutoMode_Blocked"));
  auto report = [](const char* tag) {
    network::AchievementUpdated progress;
    progress.set_tag(tag);
    progress.add_achievements()->set_param1(1);
    WorldClient::Get().SendPacket(progress);
  };
  if (game.advancedAuto.Get()) {
    game.autoMode.Set(false);
    game.advancedAuto.Set(false);
    game.ShowToast(L("Toast_AutoMode_Off"));
  } else if (game.autoMode.Get()) {
    game.advancedAuto.Set(true);
    game.ShowToast(L("Toast_AutoMode_AutoDistance"));
    report("ACH_AUTO_MODE_AUTO_DISTANCE");
  } else {
    game.autoMode.Set(true);
    game.ShowToast(L("Toast_AutoMode_On"));
    report("ACH_AUTO_MODE");
  }
  RefreshAutoMode();
}

void GameContainer::RefreshAutoMode() {
  GameManager& game = GameManager::Get();
  bool isBlocked = HasTag(Tag::NO_AUTO_MOVE) && HasTag(Tag::NO_AUTO_ATTACK);
  goBlockAutoMode->SetActive(isBlocked);
  goAutoModeIndicator->SetActive(!isBlocked && game.autoMode.Get());
  goAutoModeAutoDistance->SetActive(game.advancedAuto.Get());
}

// --- weapons. A map may give everybody the same ones, once the game has begun.

void GameContainer::RefreshShotSkillButtons(bool init) {
  Room* room = Room::Get();
  if (!room) return;
  bool isGiven = resMap && !resMap->eventWeaponIDs.empty();
  for (size_t i = 0; i < shotSkillButtons.size(); i++) {
    Ref<ShotSkillButton> button = shotSkillButtons[i];
    if (!button) continue;
    ItemPtr weapon = i < room->MyEquipItems().size() ? room->MyEquipItems()[i] : nullptr;
    if (isGiven) {
      network::TItem given;
      given.set_id(-1);
      given.set_data_id(room->IsStarted() && i < resMap->eventWeaponIDs.size() ? int(resMap->eventWeaponIDs[i]) : 0);
      given.set_level(1);
      weapon = std::make_shared<const network::TItem>(given);
    }
    button->Refresh(weapon);
    if (!init) continue;
    button->Button().clickSound = "";
    button->Button().pressed.Set(this, [this, button] { UseWeapon(*button); });
    button->Button().click.Set(this, [this, button] {
      if (button->resSkill || (resMap && !resMap->eventWeaponIDs.empty())) return;
      GameManager::Get().PlayClick();
      GameManager::Get().ShowPopup("Popup_Weapon");
    });
  }
}

// As soon as the finger comes down.
void GameContainer::UseWeapon(ShotSkillButton& button) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!myPlayerSkillBlocked && button.resSkill && me) me->UseSkill({.dataID = button.resSkill->id});
}

// --- quick slots

void GameContainer::RefreshItemButtons(bool init) {
  MyPlayer* player = MyPlayer::Get();
  if (!player) return;
  auto& slots = player->Private().equip_items();
  for (size_t i = 0; i < useItemButtons.size(); i++) {
    Ref<UseItemButton> button = useItemButtons[i];
    if (!button) continue;
    int dataID = int(i) < slots.size() ? slots[int(i)].data_id() : 0;
    button->Refresh(dataID != 0 ? player->GetItemByDataID(dataID) : nullptr);
    if (!init) continue;
    button->Button().clickSound = "";
    button->Button().click.Set(this, [button, i] {
      if (button->resItem) return;  // it was used while it was held
      GameManager::Get().PlayClick();
      GameManager::Get().ShowPopup("Popup_PotionEquip:" + std::to_string(i));
    });
  }
}

// --- each frame

void GameContainer::UpdateButtons() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  for (const Ref<ShotSkillButton>& button : shotSkillButtons) {
    if (!button) continue;
    button->DOUpdate();
    // Throwing goes on for as long as the button is held.
    bool isThrown = button->resSkill && button->resSkill->ContainsTag(Tag::ATTACK);
    if (isThrown && button->IsTouched() && me && me->CanUseSkill(button->resSkill->id)) UseWeapon(*button);
  }
  bool canMove = !me || me->TUnit().move_speed() > 0;
  for (const Ref<UseItemButton>& button : useItemButtons) {
    if (!button) continue;
    button->DOUpdate();
    if (!button->IsTouched() || !button->resItem) continue;
    if (canMove)
      button->UseItem();
    else if (!GameManager::Get().GetPopup("Popup_Toast"))
      GameManager::Get().ShowToast(L("UseItem_Debuff"), 0.7f);
  }
}

// --- the radar

void GameContainer::PhysicsStep() {
  if (HasTag(Tag::SHOW_ENEMY_RADAR) && rectRadar && prefabRadarTarget) UpdateRadar();
}

// One that comes catches the eye.
static void Announce(Node& marker) {
  constexpr float seconds = 0.3f, later = 0.1f;
  if (Node* icon = marker.Find("Icon")) {
    ScaleTo(icon, 1, seconds).From({2, 2});
    FadeTo(icon, 1, seconds).From({0, 0});
  }
  if (Node* pulse = marker.Find("Pulse")) {
    ScaleTo(pulse, 1, seconds).From({3, 3}).SetDelay(later);
    FadeTo(pulse, pulse->opacity, later).From({0, 0}).SetDelay(later);
  }
}

void GameContainer::UpdateRadar() {
  constexpr float seconds = 0.1f;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  std::erase_if(radarTargets, [this](auto& entry) {
    if (GetUnitByID(entry.first)) return false;
    if (entry.second) entry.second->Destroy();
    return true;
  });
  for (MovableUnit* unit : Units()) {
    if (unit->IsAllyWith(me) || unit->resUnit->ContainsTag(Tag::IGNORE_RADAR)) continue;
    Ref<Node>& marker = radarTargets[unit->ID()];
    bool isNew = !marker;
    if (isNew) marker = prefabRadarTarget->Clone();
    marker->SetGlobalPosition(ToCanvas(unit->position));
    Vec2 room = (rectRadar->Size() - marker->Size()) / 2, place = marker->Position();
    bool isInView = std::abs(place.x) < room.x && std::abs(place.y) < room.y;
    marker->SetPosition({std::clamp(place.x, -room.x, room.x), std::clamp(place.y, -room.y, room.y)});
    float scale = isInView ? 0 : 1;
    if (isNew) {
      marker->SetScale(scale);
      Announce(*marker);
    } else if (marker->Scale().x == 1 - scale) {
      ScaleTo(marker.Get(), scale, seconds);
    }
  }
}
