// What the player controls on the field beside the stick: weapons, potions, pets, playing by itself. And the radar,
// which points at enemies beyond the screen.
#include "world/FieldControls.h"

#include "core/Collections.h"
#include "core/Localization.h"
#include "data/ResourceItem.h"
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
#include "world/CoversField.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(FieldControls)

namespace {

template <class Button>
void Collect(Node& controls, std::vector<Ref<Button>>& buttons) {
  std::vector<Button*> found = controls.AllInChildren<Button>();
  buttons.assign(found.begin(), found.end());
}

bool ForbidsAutoMode(const GameContainer& field) {
  return field.HasTag(Tag::NO_AUTO_MOVE) && field.HasTag(Tag::NO_AUTO_ATTACK);
}

// A new marker of the radar catches the eye.
void Announce(Node& marker) {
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

// Where the marker fits beside the display, next to this place.
Vec2 BesideDisplay(Rect marker, const std::vector<Rect>& covers, const Rect& room) {
  auto isFree = [&](const Rect& at) {
    return std::ranges::none_of(covers, [&](const Rect& cover) { return cover.Overlaps(at); });
  };
  if (isFree(marker)) return marker.Center();
  std::optional<Vec2> best;
  auto consider = [&](Vec2 corner) {
    const Rect at{std::clamp(corner.x, room.x, room.Max().x - marker.width),
                  std::clamp(corner.y, room.y, room.Max().y - marker.height), marker.width, marker.height};
    const bool isNearer = !best || Distance(at.Center(), marker.Center()) < Distance(*best, marker.Center());
    if (isNearer && isFree(at)) best = at.Center();
  };
  for (const Rect& cover : covers) {
    for (Vec2 corner : {Vec2{cover.x - marker.width, marker.y},
                        {cover.Max().x, marker.y},
                        {marker.x, cover.y - marker.height},
                        {marker.x, cover.Max().y}}) {
      consider(corner);
    }
  }
  return best.value_or(marker.Center());
}

}  // namespace

void FieldControls::Started() {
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

void FieldControls::ToggleAutoMode() {
  if (GameContainer* field = GameContainer::Get()) field->ToggleAutoMode();
}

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
    ItemPtr weapon = Utility::GetSafe(room->MyEquipItems(), i, ItemPtr());
    if (isGiven) {
      network::TItem given;
      given.set_id(-1);
      given.set_data_id(hasBegun && i < resMap->eventWeaponIDs.size() ? int(resMap->eventWeaponIDs[i]) : 0);
      given.set_level(1);
      weapon = std::make_shared<const network::TItem>(given);
    }
    button->Refresh(weapon);
    if (!init) continue;
    button->Button().SetOnPressed(this, [this, button] { UseWeapon(*button); });
    button->Button().SetOnClick(this, [this, button] {
      bool mayChoose = !myPlayerSkillBlocked && (!resMap || resMap->eventWeaponIDs.empty());
      if (!button->resSkill && mayChoose) FieldButton::OpenScreen("Popup_Weapon");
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
    button->Button().SetOnPressed(this, [button] { button->wasEmpty = !button->resItem; });
    button->Button().SetOnClick(this, [button, i] {
      if (button->wasEmpty) FieldButton::OpenScreen("Popup_PotionEquip:" + std::to_string(i));
    });
  }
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
  const std::vector<Rect> covers = CoversField::Areas();
  for (MovableUnit* unit : Units()) {
    if (unit->IsAllyWith(me) || unit->resUnit->ContainsTag(Tag::IGNORE_RADAR)) continue;
    Ref<Node>& marker = radarTargets[unit->ID()];
    bool isNew = !marker;
    if (isNew) marker = prefabRadarTarget->Clone();
    marker->SetGlobalPosition(ToCanvas(unit->position));
    Vec2 room = (rectRadar->Size() - marker->Size()) / 2, place = marker->Position();
    bool isInView = std::abs(place.x) < room.x && std::abs(place.y) < room.y;
    marker->SetPosition({std::clamp(place.x, -room.x, room.x), std::clamp(place.y, -room.y, room.y)});
    const Vec2 size = marker->Size(), corner = marker->GlobalPosition() - size / 2;
    const Rect taken{corner.x, corner.y, size.x, size.y};
    if (!isInView) marker->SetGlobalPosition(BesideDisplay(taken, covers, rectRadar->GlobalRect()));
    float scale = isInView ? 0 : 1;
    if (isNew) {
      marker->SetScale(scale);
      Announce(*marker);
    } else if (marker->Scale().x == 1 - scale) {
      ScaleTo(marker.Get(), scale, seconds);
    }
  }
}
