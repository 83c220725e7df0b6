#include "core/ItemIDs.h"
#include "features/pets/PetRules.h"
#include "features/pets/Pets.h"
#include "game/tour/Maps.h"
#include "game/tour/PetSteps.h"
#include "game/tour/Tour.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

// Pets are called out and fight, are fed, grow, are collected, sent away and released.

using namespace SamplePets;

SAMPLE(Popup_Pet_Feed) { OpenFor("Popup_Pet_Feed", pip); }
SAMPLE(Popup_Pet_Growth) { OpenFor("Popup_Pet_Growth", mochi); }
SAMPLE(Popup_Pet_Skill_Selector) { OpenFor("Popup_Pet_Skill_Selector", cinder); }
SAMPLE(Popup_Pet_Growth_Ultimate) { OpenLink("Popup_Pet_Growth_Ultimate:2210508"); }
SAMPLE(Popup_PromotePet) {
  ShowPetPromotion(mochi);
  Sees("Popup_PromotePet/Ok");
}
SAMPLE(Popup_PetInfo) { OpenLink("Popup_PetInfo:2210406"); }
SAMPLE(Popup_DispatchPet) { ChooseDispatchPet(0, {}); }
SAMPLE(Popup_SelectPet) {
  PetChoice choice;
  for (const ItemPtr& pet : GetOrderedPetList()) choice.available.push_back(pet->id());
  SelectPets(choice);
}

ROAD(Pets) {
  TapOn("Hud/~Pets");
  TakePicture("support");
  TapOn("tabMain/~Support B");
  TapOn("Info/Spawn");
  Sees("Info/Spawn/~Dismiss");
  TakePicture("second-support");
  TapOn("Info/Spawn");

  TapOn("tabMain/~Combat A");
  TakePicture("gene-pet");
  TapOn("Pets/Cell_Pet#3");
  Sees("Main/~Flicker");
  TapOn("SpecialStatsChange");
  TakePicture("skills");
  TapOn("btBuy");
  TapOn("Popup_Alert/YesBuy");
  TapOn("btEquip");
  Sees("EquippedCell/~150%");
  TakePicture("skill-learnt");
  PressBack();

  TapOn("GiveWeapon");
  TakePicture("weapons");
  TapOn("Popup_Weapon/Cards/WeaponCard#2");
  Sees("panelCombatWeaponEquipped");
  TapOn("Info/Spawn");
  Sees("Info/Spawn/~Dismiss");
  TakePicture("combat");
  PressBack();

  GoTo(blossomPath);
  const int64_t coins = Owned(ItemIDs::COIN);
  WaitFor("loot", [=] { return Owned(ItemIDs::COIN) > coins; }, 90);
  TakePicture("fight", 0.1);
  TakePicture("fight", 1.5);
}

ROAD(PetFeeding) {
  StateOf(pip).set_fullness(30);
  TapOn("Hud/~Pets");
  TapOn("Info/Feed");
  TapOn("tableFeed/Cell#1");
  TakePicture("food");
  PressBack();
  TapOn("Popup_Pet_Feed/Feed");
  TakePicture("fed", 0.4);
  Expect(StateOf(pip).fullness() == 55, "a rice ball more");

  TapOn("Popup_Pet_Feed/~Automatic");
  TapOn("Thresholds/~80%");
  WaitFor("the lobby to feed it", [] { return StateOf(pip).fullness() == 80; });
  TakePicture("automatic");
}

ROAD(PetGrowth) {
  OpenFor("Popup_Pet_Growth", mochi);
  HoldOn("tableMaterials/Cell#1", 1);
  TakePicture("chosen");
  TapOn("btLevelUP");
  TapOn("Popup_Alert/Yes");
  TakePicture("level-up", 0.4);
  Expect(MyPet(mochi).level() > 1, "a higher level");

  HoldOn("tableMaterials/Cell#2", 1);
  TapOn("btLevelUP");
  TapOn("Popup_Alert/Yes");
  TapOn("tablePromote/Cell_Pet#1");
  TakePicture("promotion");
  TapOn("btPromote");
  TakePicture("into-light", 1.6);
  Sees("Popup_PromotePet/Ok");
  TakePicture("promoted");
  TapOn("Popup_PromotePet/Ok");
  Expect(Owned(blossomMochi) == 1 && Owned(mochi) == 1, "one for two");
}

ROAD(PetUltimate) {
  TapOn("Hud/~Pets");
  TapOn("tabMain/~Support B");
  TapOn("Info/Growth");
  HoldOn("btGrowths/Grow#1", 1.5);
  TakePicture("ultimate");
  TapOn("Right");
  TakePicture("not-owned");
  TapOn("Left");
  TapOn("tabInfo/~Options");
  HoldOn("btGrowths/Grow#2", 4);
  Sees("btUpgrade");
  TakePicture("ready");
  TapOn("btUpgrade");
  TapOn("Popup_PromotePet/Ok");
  Sees("Popup_Pet_Growth_Ultimate/~Dawn Nimbus");
  TakePicture("ascended");
}

ROAD(PetCollection) {
  OpenLink("Popup_Collection:PET");
  TakePicture("collection");
  TapOn("Grades/Cell_Pet#2");
  TakePicture("bonus");
  TapOn("Popup_GotItems_Simple/OK");
  TapOn("Popup_PetInfo/~Ability");
  TakePicture("pet");
  PressBack();
  TapOn("Grades/Info#1");
  TakePicture("grade-bonus");
  PressBack();
  TapOn("Effects");
  TakePicture("all-bonuses");
}

ROAD(PetDispatch) {
  TapOn("Hud/~Pets");
  TapOn("Pages/~Dispatch");
  TapOn("Slots/None#1");
  TakePicture("who");
  TapOn("Popup_DispatchPet/OK");
  TakePicture("where");
  TapOn("Popup_QuickMove/Dispatch");
  Sees("Slots/ChangeMap");
  TakePicture("ready");
  TapOn("Slots/Submit#1");
  SkipTime(2 * oneHour);
  Sees("ConquerCompleted");
  TakePicture("away", 1);

  const int64_t coins = Owned(ItemIDs::COIN);
  SkipTime(2 * oneHour);
  TapOn("Slots/Submit");
  TapOn("Popup_Alert/Yes");
  TakePicture("reward", 1);
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(ItemIDs::COIN) > coins && CountShown("Slots/None") == 2, "coins and a free slot");
}

ROAD(PetRelease) {
  const int64_t before = Owned(thread);
  TapOn("Hud/~Pets");
  TapOn("Pages/~Release");
  TakePicture("nobody");
  TapOn("ReleaseSelector");
  TapOn("SelectAll");
  TakePicture("choice");
  TapOn("Popup_SelectPet/Ok");
  TakePicture("release");
  TapOn("btRelease");
  TakePicture("left-behind", 1);
  Expect(Owned(pip) == 1 && Owned(thread) == before + 8, "only the one that is called out");
}
