/*
 * Takes players through the equipment screens and checks the pieces afterwards, not just the
 * pictures. Samples open one screen and leave it standing; roads carry out whole changes and close
 * up in between. Piece reads the player's own copy of an item and OnServer the account's, which
 * some steps change directly to reach a state quickly; where a later step depends on it, AwaitNews
 * follows. For single upgrades Rig seeds the dice just before the tap.
 */
#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "features/equipment/EquipmentRules.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/items.pb.h"
#include "rules/Dice.h"
#include "server/Prepared.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"

// Equipment: wearing, upgrading and mending it, its options and its tamas.

namespace {

constexpr int robe = 1600501, gauntlets = 1600502, light = 1600002, lightning = 10202, stone = 50615;
constexpr int wing = 31008, ringWithSockets = 2500301;
constexpr const char* smith = "veteran+smith";

// Of several the last one that came.
const network::TItem& Piece(int dataID) { return *MyPlayer::Get()->GetOrCreateItem(dataID); }
// The ID comes from the player's copy, so both sides speak of the same piece even when several of
// one kind are owned.
network::TItem& OnServer(int dataID) { return OwnedItem(MyAccount(), Piece(dataID).id()); }
// The link wants the ID of the single piece, not the number of its kind.
void Open(const std::string& screen, int dataID) { OpenLink(screen + ":" + std::to_string(Piece(dataID).id())); }

void Show(const std::string& screen, int dataID) {
  // Gives one only if there is none. Piece takes the last one that came, so a second would be
  // shown in place of the one with its levels and options.
  if (Owned(dataID) == 0) Give(dataID, 1);
  Open(screen, dataID);
}

void WaitUntilIdle() {
  // The overlay needs a moment to appear. Without the pause its absence could be taken for the end
  // of work that has not begun.
  Pass(0.1);
  WaitFor("the end of the work", [] { return CountShown("Overlay/Dimmed") == 0; }, 120);
}

// So that the next attempt, at a chance of less than 90 %, ends so.
void Rig(bool succeeds) {
  int seed = 0;
  // Tries seeds 1, 2, 3 and so on. A first share of 0.1 is kept for success and 0.97 for failure,
  // while 0.5 is passed over for both.
  do Dice::Seed(++seed);
  while (succeeds ? Dice::Share() > 0.2 : Dice::Share() < 0.95);
  // The test has used up the share it looked at, so the seed is set again and the next roll gets
  // that same share. A roll in between would spoil it.
  Dice::Seed(seed);
}

void OpenChoices() {
  Show("Popup_EquipmentSubOptionChange", robe);
  // Written straight into the account to save the way that GearOptions goes, with one re-roll and
  // four taps on Use.
  OnServer(robe).mutable_option()->set_reroll_cnt(5);
  AwaitNews();
  TapOn("Actions/ChooseChange");
}

void OpenInheritance() {
  Give(wing, 1);
  Show("Popup_EquipmentInherit", light);
  TapOn("Popup_EquipmentInherit/Table/Cell_Equipment#1");
}

void OpenDecomposition() {
  OpenLink("Popup_Inventory:1");
  TapOn("Popup_Inventory/Decompose");
}

}  // namespace

SAMPLE(Popup_EquipmentInfo) { Show("Popup_EquipmentInfo", robe); }
SAMPLE(Popup_UpgradeEquipment) { Show("Popup_UpgradeEquipment", robe); }
SAMPLE(Popup_RepairEquipment) { Show("Popup_RepairEquipment", robe); }
SAMPLE(Popup_CompareEquipment) { Show("Popup_CompareEquipment", light); }
SAMPLE(Popup_ElementInfo) { OpenLink("Popup_ElementInfo:" + std::to_string(lightning)); }
SAMPLE(Popup_EquipmentSubOptionChange) { Show("Popup_EquipmentSubOptionChange", robe); }
SAMPLE(Popup_EquipmentSubOptionChange_ChooseChange) { OpenChoices(); }
SAMPLE(Popup_Utility_Add_Reroll_Count) { Show("Popup_Utility_Add_Reroll_Count", robe); }
SAMPLE(Popup_EquipmentInherit) { OpenInheritance(); }
SAMPLE(Popup_EquipmentInherit_Alert) {
  Give(1600103, 1);
  OpenInheritance();
  // Stops at the question without answering it, so that the alert stays open as the sample.
  TapOn("Popup_EquipmentInherit/Inherit");
}
SAMPLE(Popup_DecomposeEquipment) { OpenDecomposition(); }
SAMPLE(Popup_DecomposeEquipmentBulkSelect) {
  OpenDecomposition();
  TapOn("BulkSelect");
}

ROAD(Gear, .as = smith) {
  const float power = playState.power;
  Open("Popup_EquipmentInfo", robe);
  TakePicture("stats");
  TapOn("RepairItem#2");
  Expect(Piece(robe).option().durability() == 140, "a tap has mended it");
  TapOn("StatPage/Equip");
  TakePicture("compare");
  TapOn("Popup_CompareEquipment/Equip");
  WaitFor("another power", [&] { return IsWorn(Piece(robe)) && playState.power != power; });

  Open("Popup_EquipmentInfo", robe);
  TapOn("UpgradeTab");
  TapOn("SupportCount/More");
  TakePicture("upgrade");
  Rig(true);
  TapOn("UpgradePage/Upgrade");
  TakePicture("upgrade-succeeds", 0.8);
  TakePicture("upgrade-what-grew", 1.15);
  WaitUntilIdle();
  Expect(Piece(robe).level() == 7);
  Rig(false);
  TapOn("UpgradePage/Upgrade");
  TakePicture("upgrade-fails", 0.8);
  WaitUntilIdle();
  // A failure costs no level but is counted: level 7 stays, and the failures stand at 1.
  Expect(Piece(robe).level() == 7 && Piece(robe).option().prob_failed_cnt() == 1);
  TapOn("UpgradePage/AutoUpgrade");
  WaitFor("two more levels", [] { return Piece(robe).level() == 9; }, 60);
  TakePicture("upgrade-automatic", 0.3);
  // The same button that set the run going is tapped again once 7 has become 9, and the work is
  // given time to finish.
  TapOn("UpgradePage/AutoUpgrade");
  WaitUntilIdle();
  CloseScreens();

  Open("Popup_RepairEquipment", robe);
  TapOn("TableMaterials/Material#1");
  HoldOn("TableMaterials/Material#2", 0.15);
  TakePicture("repair");
  TapOn("Popup_RepairEquipment/Repair");
  TapOn("Popup_Alert/Yes");
  Expect(Piece(robe).option().durability() > 400, "it is mended");
  CloseScreens();

  constexpr int thread = 1600101;
  Give(thread, 50);
  for (auto& worn : MyAccount().Player().clothes().equipments()) {
    network::TItem* piece = MyAccount().FindItem(worn.id());
    // Pieces whose kind has no durability are left alone. The account itself is changed, so
    // AwaitNews has to come before the picture.
    if (piece && GetData(*piece)->maxDurability > 0) piece->mutable_option()->set_durability(30);
  }
  AwaitNews();
  TakePicture("signs-of-wear");

  Open("Popup_UpgradeEquipment", gauntlets);
  TakePicture("anvil");
  Rig(true);
  TapOn("Popup_UpgradeEquipment/Upgrade");
  WaitUntilIdle();
  TakePicture("anvil-at-the-cap", 2.5);
  Expect(Piece(gauntlets).option().weapon_replace_skill_data_id() > 0, "level 20 has brought a special option");
  CloseScreens();
  Open("Popup_EquipmentInfo", gauntlets);
  TakePicture("special-options");
  TapOn("UpgradeTab");
  TakePicture("raise-the-cap");
  TapOn("UpgradePage/Extend");
  WaitUntilIdle();
  Expect(GetMaxLevel(Piece(gauntlets)) == 21);
  // Level 30 is beyond the cap of 21 just reached, so it is written into the account, for the
  // picture alone.
  OnServer(gauntlets).set_level(30);
  TakePicture("fully-upgraded");
  CloseScreens();

  Open("Popup_EquipmentInfo", wing);
  TapOn("StatPage/Equip");
  TapOn("Popup_CompareEquipment/Equip");
  OpenLink("Popup_Inventory:1");
  TakePicture("on-the-figure", 3);
  CloseScreens();
  Show("Popup_EquipmentInfo", ringWithSockets);
  TakePicture("sockets");
  CloseScreens();
  OpenLink("Popup_EquipmentInfo:" + std::to_string(Piece(gauntlets).id()) + ":VIEW_ONLY_WITH_OPTIONS");
  TakePicture("only-to-look-at");
}

ROAD(GearFromTheHunt, .as = "beginner", .map = reedBank) {
  // A fresh ID serves as a mark in time: later pieces are taken to have greater ones, so what the
  // player already had does not pass for loot.
  const int64_t before = MyAccount().accounts.MakeID();
  auto found = [before] {
    for (auto& [slot, piece] : MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)) {
      // A free slot also means that Equip has nothing to compare with, so no
      // Popup_CompareEquipment is answered below, unlike in Gear.
      if (piece->id() > before && !GetWornInSlotOf(*GetData(*piece))) return piece;
    }
    return ItemPtr();
  };
  GrowUpTo(MyAccount(), 20);
  WaitFor("a monster to drop a piece", [&] { return bool(found()); }, 900);
  GoTo(reedBank);  // the field knows the new level
  Pass(3);
  CloseScreens();  // whoever has something to say here
  const ItemPtr piece = found();
  const float power = playState.power;
  OpenLink("Popup_Inventory:1");
  TapOn("Pieces/Slot#" + std::to_string(piece->slot() + 1));
  TakePicture("dropped-piece");
  TapOn("StatPage/Equip");
  WaitFor("it to be worn", [&] { return IsWorn(*piece); });
  Expect(playState.power >= power, "no power is lost");  // some pieces only find more coins
}

ROAD(GearOptions, .as = smith) {
  const int first = Piece(robe).option().weapon_options(0).id();
  Open("Popup_EquipmentInfo", robe);
  TapOn("SubOptionChange");
  TakePicture("re-roll");
  TapOn("Actions/Ticket");
  TapOn("Popup_Alert/Yes");
  TakePicture("review");
  TapOn("Confirm/Apply");
  Expect(Piece(robe).option().weapon_options(0).id() != first, "the new option is taken");

  TapOn("AddRerollCount");
  TakePicture("count-a-re-roll");
  for (int i = 0; i < 4; i++) TapOn("Popup_Utility_Add_Reroll_Count/Use");
  PressBack();
  TapOn("Actions/ChooseChange");
  TapOn("TableChoices/Words#2");
  TakePicture("choose");
  TapOn("Popup_EquipmentSubOptionChange_ChooseChange/Confirm");
  TapOn("Popup_Alert/Yes");
  WaitFor("the choice", [] { return Piece(robe).option().reroll_limit_cnt() == 1; });
  CloseScreens();

  const int options = Piece(light).option().weapon_options_size();
  Open("Popup_EquipmentSubOptionChange", light);
  TapOn("Popup_EquipmentSubOptionChange/Option#4");
  TakePicture("unlock");
  TapOn("Actions/Ticket");
  TapOn("Popup_Alert/Yes");
  Expect(Piece(light).option().weapon_options_size() == options + 1);
  CloseScreens();

  Open("Popup_EquipmentInfo", light);
  TapOn("EquipmentInherit");
  TakePicture("inherit-from");
  TapOn("Popup_EquipmentInherit/Table/Cell_Equipment~Lv.9");
  TakePicture("inherit");
  TapOn("Popup_EquipmentInherit/Inherit");
  TakePicture("inherit-question");
  TapOn("Popup_EquipmentInherit_Alert/Yes");
  TakePicture("inherited");
  // Inheriting takes over the level of the piece chosen above, the cell marked Lv.9.
  Expect(Piece(light).level() == 9);
  CloseScreens();
  OpenLink("Popup_ElementInfo:" + std::to_string(lightning));
  TakePicture("element");
}

ROAD(GearTamas, .as = smith) {
  OpenLink("Popup_Inventory:1");
  TapOn("TamasTab");
  TakePicture("smelted");
  TapOn("Tamas/Tama#6");
  TakePicture("smelt");
  TapOn("Panel_TamaSmelt/Smelt");
  TakePicture("smelting", 1.2);
  WaitUntilIdle();
  Sees("Panel_TamaSmelt/CurrentTamaLevel~+1");
  CloseScreens();

  Open("Popup_EquipmentInfo", robe);
  TapOn("TabBar/TamaTab");
  TakePicture("tama-slot");
  // Act is tapped twice on this page: now it readies the slot, and once a tama is chosen it sets
  // that one after a question.
  TapOn("TamaPage/Act");
  WaitUntilIdle();
  TapOn("TableTamas/SmallItemCell#3");
  TakePicture("tama-choose");
  TapOn("TamaPage/Act");
  TapOn("Popup_Alert/Yes");
  WaitUntilIdle();
  Expect(IsTamaRegistered(Piece(robe)));
  TapOn("StatTab");
  TakePicture("tama-set");
  CloseScreens();

  const int64_t stones = Owned(stone);
  OpenLink("Popup_Inventory:1");
  TapOn("PiecesTab");
  TapOn("Popup_Inventory/Decompose");
  TapOn("BulkSelect");
  TakePicture("take-apart-by-grade");
  TapOn("Popup_DecomposeEquipmentBulkSelect/Yes");
  TakePicture("take-apart");
  TapOn("Popup_DecomposeEquipment/Decompose");
  TapOn("Popup_Alert/Yes");
  TakePicture("taken-apart");
  Expect(CountShown("Popup_GotItems_Simple/Cell_Received") == 2, "one heap of each");
  // Both ends are checked: the stones have grown in number, and nothing of kind 31002 is left.
  Expect(Owned(stone) > stones && Owned(31002) == 0);
}
