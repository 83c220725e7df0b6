// What the player controls on the field beside the stick: weapons, potions, pets, playing by itself. And the radar,
// which points at enemies beyond the screen.
#include "core/Collections.h"
#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Tween.h"
#include "engine/stage/Stage.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"
#include "world/Room.h"

template <class Button>
static void Collect(Node& controls, std::vector<Ref<Button>>& buttons) {
  std::vector<Button*> found = controls.AllInChildren<Button>();
  buttons.assign(found.begin(), found.end());
}

static bool ForbidsAutoMode(const GameContainer& field) {
  return field.HasTag(Tag::NO_AUTO_MOVE) && field.HasTag(Tag::NO_AUTO_ATTACK);
}

// A new marker of the radar catches the eye.
static void Announce(Node& marker) {
  constexpr float seconds = 0.3f, later = 0.1f;
  constexpr Color white{1, 1, 1, 1}, red{1, 0.1f, 0.2f, 1};
  if (Node* icon = marker.Find("Icon")) {
    icon->GetOrAdd<Image>()->color = red;
    icon->opacity = 0;
    icon->SetScale(2);
    ScaleTo(icon, 1, seconds);
    FadeTo(icon, 1, seconds);
  }
  if (Node* pulse = marker.Find("Pulse")) {
    Image* image = pulse->GetOrAdd<Image>();
    image->color = white;
    pulse->opacity = 0;
    pulse->SetScale(3);
    pulse->SetRotation(-25);
    ScaleTo(pulse, 1, seconds).SetDelay(later);
    TurnTo(pulse, 0, seconds).SetDelay(later);
    FadeTo(pulse, 1, later).SetDelay(later);
    Animate(image, 0, 1, 2 * later, [=](float share) { image->color = Lerp(white, red, share); }).SetDelay(2 * later);
  }
}

// The part of the display that the play container drives. It hands its elements over at the start.
class FieldControls : public Component {
  FIELDS(Component, goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode, rectRadar, prefabRadarTarget)
  ACTIONS(ToggleAutoMode)
 public:
  Maybe<Node> goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode;
  Maybe<Node> rectRadar, prefabRadarTarget;

  void ToggleAutoMode() {
    if (GameContainer* field = GameContainer::Get()) field->ToggleAutoMode();
  }

  void Started() override {
    GameContainer* field = GameContainer::Get();
    if (!field) return;
    field->goAutoModeIndicator = goAutoModeIndicator;
    field->goAutoModeAutoDistance = goAutoModeAutoDistance;
    field->goBlockAutoMode = goBlockAutoMode;
    field->rectRadar = rectRadar;
    field->prefabRadarTarget = prefabRadarTarget;
    Collect(*node, field->shotSkillButtons);
    Collect(*node, field->useItemButtons);
    Collect(*node, field->spawnedPetButtons);
    field->RefreshControls(true);
  }
};
REGISTER(FieldControls)

void GameContainer::RefreshControls(bool init) {
  RefreshAutoMode();
  RefreshShotSkillButtons(init);
  RefreshItemButtons(init);
  for (const Ref<SpawnedPetButton>& button : spawnedPetButtons) {
    if (button) button->Refresh();
  }
}

// --- playing by itself

void GameContainer::ToggleAutoMode() {
  GameManager& game = GameManager::Get();
  if (ForbidsAutoMode(*this)) return game.ShowToast(L("Toast_AutoMode_Blocked"));
  if (gameSettings.advancedAuto.Get()) {
    gameSettings.autoMode.Set(false);
    gameSettings.advancedAuto.Set(false);
    game.ShowToast(L("Toast_AutoMode_Off"));
  } else if (gameSettings.autoMode.Get()) {
    gameSettings.advancedAuto.Set(true);
    game.ShowToast(L("Toast_AutoMode_AutoDistance"));
    ReportProgress("ACH_AUTO_MODE_AUTO_DISTANCE");
  } else {
    gameSettings.autoMode.Set(true);
    game.ShowToast(L("Toast_AutoMode_On"));
    ReportProgress("ACH_AUTO_MODE");
  }
  RefreshAutoMode();
}

void GameContainer::RefreshAutoMode() {
  bool isBlocked = ForbidsAutoMode(*this);
  goBlockAutoMode->SetActive(isBlocked);
  goAutoModeIndicator->SetActive(!isBlocked && gameSettings.autoMode.Get());
  goAutoModeAutoDistance->SetActive(gameSettings.advancedAuto.Get());
}

// --- weapons. A map may give everybody the same ones, once the game has begun.

void GameContainer::RefreshShotSkillButtons(bool init) {
  Room* room = Room::Get();
  if (!room) return;
  bool isGiven = resMap && !resMap->eventWeaponIDs.empty(), hasBegun = room->State() > RoomState::FINAL_READY;
  for (size_t i = 0; i < shotSkillButtons.size(); i++) {
    Ref<ShotSkillButton> button = shotSkillButtons[i];
    if (!button) continue;
    ItemPtr weapon = Utility::GetSafe(room->MyTRoomPlayerEquipItems(), i, ItemPtr());
    if (isGiven) {
      network::TItem given;
      if (hasBegun && i < resMap->eventWeaponIDs.size()) {
        given.set_id(-1);
        given.set_data_id(int(resMap->eventWeaponIDs[i]));
        given.set_level(1);
      }
      weapon = std::make_shared<const network::TItem>(given);
    }
    button->Refresh(weapon);
    if (init) button->Button().SetOnClick(this, [this, button] { UseWeapon(*button); });
  }
}

void GameContainer::UseWeapon(ShotSkillButton& button) {
  if (myPlayerSkillBlocked) return;
  if (button.resSkill) {
    if (MyPlayerUnit* me = MyPlayerUnit::Get()) me->UseSkill({.dataID = button.resSkill->id});
  } else if (!resMap || resMap->eventWeaponIDs.empty()) {
    FieldButton::OpenScreen("Popup_Weapon");
  }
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
    if (init) button->Button().SetOnClick(this, [this, button, i] { ItemButtonDelegate(*button, int(i)); });
  }
}

// What the slot holds is used while the button is pressed.
void GameContainer::ItemButtonDelegate(UseItemButton& button, int slot) {
  if (!button.resItem) FieldButton::OpenScreen("Popup_PotionEquip:" + std::to_string(slot));
}

// --- pets

void GameContainer::RefreshPetButton(const MovableUnit& pet) {
  const network::TUnit& record = pet.TUnit();
  for (const Ref<SpawnedPetButton>& button : spawnedPetButtons) {
    if (button && button->ItemID() == record.item_id()) button->RefreshHP(record.hp(), record.max_hp());
  }
}

// --- each frame

void GameContainer::UpdateButtons() {
  for (const Ref<ShotSkillButton>& button : shotSkillButtons) {
    if (button) button->DOUpdate();
  }
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  bool canMove = !me || me->TUnit().move_speed() > 0;
  for (const Ref<UseItemButton>& button : useItemButtons) {
    if (!button) continue;
    button->DOUpdate();
    if (!button->Touched()) continue;
    if (canMove)
      button->UseItem();
    else if (!GameManager::Get().GetPopup("Popup_Toast"))
      GameManager::Get().ShowToast(L("UseItem_Debuff"), 0.7f);
  }
}

// --- the radar

void GameContainer::PhysicsStep() {
  const bool hasRadar = HasTag(Tag::SHOW_ENEMY_RADAR) && rectRadar && prefabRadarTarget && MyPlayerUnit::Get();
  std::erase_if(radarTargets, [&](auto& entry) {
    if (hasRadar && GetUnitByID(entry.first)) return false;
    if (entry.second) entry.second->Destroy();
    return true;
  });
  if (hasRadar) UpdateRadar();
}

void GameContainer::UpdateRadar() {
  constexpr float seconds = 0.1f;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  for (MovableUnit* unit : Units()) {
    const bool isFriend = unit->IsAllyWith(me) && !unit->resUnit->ContainsTag(Tag::ENEMY);  // who is at peace is none
    if (isFriend || unit->resUnit->ContainsTag(Tag::IGNORE_RADAR)) continue;
    Ref<Node>& marker = radarTargets[unit->ID()];
    bool isNew = !marker;
    if (isNew) marker = prefabRadarTarget->Clone();
    // Whether it shows goes by where the last step has left it.
    const Vec2 room = (rectRadar->Size() - marker->Size()) / 2, before = marker->Position();
    const bool isInView = std::abs(before.x) < room.x && std::abs(before.y) < room.y;
    marker->SetGlobalPosition(ToCanvas(unit->position));
    const Vec2 place = marker->Position();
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
