#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/records/Parameters.h"
#include "rules/WeaponGrowth.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Popup_UnitDialog.h"

namespace {

constexpr int pinwheel = 10201, stormStar = 10202, ember = 10205, plume = 1700071, shard = 1700107,
              letterOfParting = 1700108, mastersPiece = 1700301;

const network::TItem& Weapon(int dataID) { return *MyPlayer::Get()->GetOrCreateItem(dataID); }

std::string GiveOne(int dataID) {
  network::TItem gift = GiftOf(dataID);
  if (dataID == mastersPiece) gift.set_days(3);
  Give(MyAccount(), gift);
  AwaitNews();
  return std::to_string(MyPlayer::Get()->GetOrCreateItem(dataID)->id());
}

void CloseReceived() {
  Pass(0.5);
  std::string screen = "Popup_GotItems";
  for (const char* other : {"Popup_GotItemsSpecial", "Popup_GotItems_Simple"}) {
    if (CountShown(other) > 0) screen = other;
  }
  TapOn(screen + "/OK");
  SeesNoMore(screen);
}

void AwakenWith(const std::string& material) {
  if (!material.empty()) TapOn(material);
  HoldOn("Popup_Awaken/Register", 2.3);
  TapOn("Popup_Awaken/Wake");
  TapOn("Popup_Alert/Yes");
  TakePicture("awakening", 2.4);
  CloseReceived();
}

void LevelUp(int times) {
  while (times-- > 0) TapOn("Popup_WeaponInfo/LevelUp");
}

void GoAmongEnemies(float near) {
  MyPlayerUnit& me = *MyPlayerUnit::Get();
  me.equipSkillDisabled = true;
  WaitFor("an enemy", [&] { return me.GetClosestEnemy(1e6f); });
  WaitFor(
      "an enemy nearby",
      [&] {
        MovableUnit* enemy = me.GetClosestEnemy(1e6f);
        if (enemy) me.Move((enemy->position - me.position).Normalized());
        return me.GetClosestEnemy(near * near);
      },
      60);
  CloseScreens();  // of a quest that was done on the way
}

}  // namespace

SAMPLE(Popup_WeaponInfo) { OpenLink("Popup_WeaponInfo:1700071"); }
SAMPLE(Popup_WeaponUpgrade) { OpenLink("Popup_WeaponUpgrade:10201"); }
SAMPLE(Popup_DecomposeWeapon) { OpenLink("Popup_DecomposeWeapon:10205"); }
SAMPLE(Popup_Awaken) { OpenLink("Popup_Awaken:1700071"); }
SAMPLE(Popup_ResetAwaken) { OpenLink("Popup_ResetAwaken:" + GiveOne(letterOfParting)); }
SAMPLE(Popup_WeaponInfo_SelectReroll) { OpenLink("Popup_WeaponInfo_SelectReroll:" + GiveOne(mastersPiece)); }

ROAD(Weapons) {
  TapOn("Hud/~Weapons");
  TakePicture("weapons");
  const int level = Weapon(stormStar).level();
  TapOn("Cards/WeaponCard#4");
  TakePicture("weapon-information");
  LevelUp(1);
  TakePicture("weapon-level", 0.15);
  Expect(Weapon(stormStar).level() == level + 1, "a level");
  TapOn("Popup_WeaponInfo/Wield");
  TakePicture("weapon-comparison");
  TapOn("EquipFoot/Cancel");

  TapOn("Cards/WeaponCard#1");
  TapOn("Popup_WeaponInfo/Upgrade");
  TakePicture("weapon-promote");
  TapOn("Popup_WeaponUpgrade/Upgrade");
  TakePicture("weapon-promoted", 3);
  Expect(Weapon(pinwheel).count() < 5, "that its copies are gone");
  CloseReceived();
  TapOn("Popup_Weapon/AutoUpgrade");
  TakePicture("weapons-promote-all");
  TapOn("Popup_WeaponAutoUpgrade/Upgrade");
  TapOn("Popup_Alert/Yes");
  CloseReceived();

  TapOn("Popup_Weapon/Presets");
  TakePicture("presets-none");
  TapOn("NewPreset");
  TapOn("Popup_Weapon_Presets/Close");
  TapOn("Grades/Tab#2");
  TakePicture("weapons-transcendent");
  TapOn("Transcendent/WeaponCard#1");
  TapOn("Popup_WeaponInfo/Wield");
  TapOn("Popup_Weapon/Slot2");
  TakePicture("weapon-comparison-transcendent");
  TapOn("EquipFoot/Equip");
  Expect(MyAccount().Player().game().equip_items(2).data_id() == plume, "the plume in hand");

  TapOn("Popup_Weapon/Presets");
  TapOn("NewPreset");
  TakePicture("presets");
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/Yes");
  Expect(MyAccount().Player().game().equip_items(2).data_id() != plume, "the first preset in hand");
}

ROAD(Awakening) {
  Give(plume, 5);
  OpenLink("Popup_WeaponInfo:1700071");
  TakePicture("weapon-transcendent");
  TapOn("Pages/SubTab#2");
  TapOn("Choices/Option#3");
  TapOn("OptionUpgrade");
  TakePicture("weapon-options", 0.15);
  Expect(Weapon(plume).option().shuriken_option().penetration_cnt() == 1, "a point in piercing");

  TapOn("Growth/Awaken");
  TapOn("Materials/Material#2/Cell_Item");
  HoldOn("Popup_Awaken/Register", 0.75);
  TakePicture("awaken");
  AwakenWith("Materials/Material#1/Cell_Item");
  TakePicture("awakened");
  for (const char* step : {"2", "3"}) {
    TapOn("Popup_Awaken/Close");
    LevelUp(3);
    TapOn("Growth/Awaken");
    TapOn(std::string("Popup_Awaken/AwakenTab#") + step);
    AwakenWith(*step == '2' ? "Materials/Material#3/Cell_Item" : "");
  }
  TapOn("Popup_Awaken/Close");
  TapOn("Growth/UltimateLevelUp");
  TapOn("Choices/Option#4");
  TapOn("OptionUpgrade");
  TakePicture("weapon-ultimate-options");
  Expect(Weapon(plume).option().ultimate_shuriken_option().damage() == 1, "a point in damage");
}

ROAD(WeaponCandidate) {
  const std::string id = GiveOne(mastersPiece);
  const int64_t rubies = Owned(ItemIDs::RUBY);
  for (int draw = 0; draw < 2; draw++) {
    OpenLink("Popup_WeaponInfo:REVIEW:" + id);
    if (draw == 0) TakePicture("candidate");
    TapOn("Review/Reroll");
    TapOn("Popup_Alert/YesBuy");
    Sees("Popup_GotItemsSpecial");
    const int drawn = CandidateID(*MyAccount().FindItemByDataID(mastersPiece));
    Sees("Popup_GotItemsSpecial/~" + std::string(ResourceItem::Get(plume + drawn - 1)->name));
    CloseReceived();
  }
  OpenLink("Popup_WeaponInfo:REVIEW:" + id);
  TapOn("Review/Reroll");
  const int other = CandidateID(Weapon(mastersPiece)) == 5 ? 4 : 5;
  const int64_t copies = Owned(plume + other - 1);
  TapOn("Table/WeaponCard#" + std::to_string(other));
  TakePicture("candidate-choice");
  TapOn("Popup_WeaponInfo_SelectReroll/Select");
  TapOn("Popup_Alert/YesBuy");
  CloseReceived();
  Expect(Owned(plume + other - 1) == copies + 1 && Owned(ItemIDs::RUBY) == rubies - 450, "the chosen weapon, paid for");
}

ROAD(WeaponsApart, .as = "veteran+ultimate") {
  const int64_t shards = Owned(shard);
  OpenLink("Popup_WeaponInfo:10205");
  TapOn("Actions/Decompose");
  for (int i = 0; i < 2; i++) TapOn("Popup_DecomposeWeapon/Less");
  TakePicture("weapon-take-apart");
  TapOn("Popup_DecomposeWeapon/Decompose");
  TapOn("Popup_Alert/Yes");
  CloseReceived();
  Expect(Owned(ember) == 2 && Owned(shard) > shards, "shards for copies");
  CloseScreens();
  OpenLink("Popup_Weapon");
  TapOn("AutoDecompose");
  TakePicture("weapons-take-all-apart");
  TapOn("Popup_WeaponAutoDecompose/Decompose");
  CloseReceived();
  Expect(Owned(ember) == 0, "no spare copies");
  OpenLink("Popup_ResetAwaken:" + GiveOne(letterOfParting));
  TakePicture("weapons-part-with");
  TapOn("Popup_ResetAwaken/Reset");
  TapOn("Popup_Alert/Yes");
  Expect(Weapon(plume).level() == 0 && MyAccount().Player().game().equip_items(0).id() == 0, "empty hands");
}

ROAD(Ultimates, .as = "veteran+ultimate", .map = reedBank) {
  constexpr float beside = 2.5f;  // every ultimate skill reaches that far, to all sides
  MyPlayerUnit& me = *MyPlayerUnit::Get();
  TapOn("Ultimates/Choose");
  TapOn("Elements/Tab#1");
  TapOn("Popup_Ultimate/After");
  TakePicture("ultimate-chosen");
  TapOn("Popup_Ultimate/Close");
  GoAmongEnemies(beside);
  WaitFor(
      "that throws charge the fire",
      [&] {
        me.UseSkill({.dataID = plume});
        return me.GetClientElementPoint(Tag::ELEMENT_FIRE) >= 100;
      },
      60);
  CloseScreens();  // of a quest that was done meanwhile
  TakePicture("ultimate-charged");
  Popup_UnitDialog::Open()->Initialize(1001, "Careful now!", 5);
  TakePicture("ultimate-and-speaker");

  const struct {
    Tag element;
    std::string name;
    double seconds;  // until it is at its best
  } all[] = {{Tag::ELEMENT_FIRE, "Fire", 2.1},
             {Tag::ELEMENT_WATER, "Water", 1},
             {Tag::ELEMENT_WIND, "Wind", 1.2},
             {Tag::ELEMENT_ELECTRIC, "Electric", 2.15},
             {Tag::ELEMENT_EARTH, "Earth", 1.5}};
  for (auto& [element, name, seconds] : all) {
    GoAmongEnemies(beside);
    me.AddClientElementPoints(100, element);
    const int64_t coins = Owned(ItemIDs::COIN);
    TapOn("Ultimates/" + name);
    if (CountShown("Popup_SkillIndicator") > 0) {
      if (element == Tag::ELEMENT_FIRE) TakePicture("ultimate-aimed");
      TapOn("Popup_SkillIndicator/Field");
    }
    Pass(seconds);
    TakePicture("ultimate-" + name, 0);
    Pass(3);
    AwaitNews();
    Expect(me.GetClientElementPoint(element) < 100 && Owned(ItemIDs::COIN) > coins,
           "that " + name + " has defeated somebody");
  }
}

// Each weapon's skill, as it looks on the field: of one that saves up, the throw that does more.
ROAD(WeaponSkills, .map = reedBank) {
  MyPlayerUnit& me = *MyPlayerUnit::Get();
  for (const ResourceItem* weapon : GetVisibleWeapons(1, awakenGrade)) {
    const int skill = weapon->defaultSkillID;
    for (int throws = std::max(me.GetSkillStackMax(skill), 1); throws > 0; throws--) {
      GoAmongEnemies(4);
      const MovableUnit* enemy = me.GetClosestEnemy(1e6f);  // none when the last one has just fallen
      const Vec2 way = enemy ? (enemy->position - me.position).Normalized() : Vec2{1, 0};
      Expect(me.UseSkill({.dataID = skill, .level = 1, .dir = way, .forced = true}), weapon->name);
    }
    Pass(ResourceSkill::Get(skill)->time > 1.05f ? 0.5 : 0.16);
    TakePicture("skill-" + std::to_string(weapon->id), 0);
    Pass(2);
  }
}
