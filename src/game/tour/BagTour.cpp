// The bag: its order, what can be done with an item, boxes, quick slots, and crafting.
#include <fmt/format.h>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "features/inventory/InventoryRules.h"
#include "features/inventory/potions/QuickSlots.h"
#include "game/tour/BagSteps.h"
#include "game/tour/Tour.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items.pb.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"

using namespace BagItems;

// The path counts from one and slot() from zero, so an item in slot 14 is at "Slots/Slot#15". The
// slot is read at the moment of the call: after a drag or a sort, ask for the path again. The item
// must be in the bag already.
std::string SlotOf(int dataID, const std::string& list) {
  return fmt::format("{}/Slot#{}", list, MyPlayer::Get()->GetItemByDataID(dataID)->slot() + 1);
}

void OpenOwned(const std::string& screen, int dataID) {
  // One is given only when there is none, so counts that a road has set up stay as they are. The
  // link wants the id of the owned item, not its dataID, hence the wait until MyPlayer holds it.
  if (Owned(dataID) == 0) Give(dataID, 1);
  WaitFor("the item", [dataID] { return MyPlayer::Get()->GetItemByDataID(dataID) != nullptr; });
  OpenLink(fmt::format("{}:{}", screen, MyPlayer::Get()->GetItemByDataID(dataID)->id()));
}

// Needs the picker open, and leaves it open with the piece registered, so the caller still has to
// press Ok there.
void PickPiece() {
  Node& list = Sees("Popup_RegisterEquipment/Pieces");
  Pass(0.5);
  Cell_Item* first = nullptr;
  for (Cell_Item* cell : list.AllInChildren<Cell_Item>()) {
    // Cells that are not shown or hold no item are passed over first, since what follows reads
    // titem. Worn pieces are left alone.
    if (!cell->node->IsActive() || !cell->titem || IsWorn(*cell->titem)) continue;
    // The lowest slot wins, in whatever order the cells are found: with pieces in slots 7, 3 and
    // 5, and the one in 3 dimmed, the choice is 5.
    if (!cell->node->Find("Dimmed")->IsActive() && (!first || cell->titem->slot() < first->titem->slot())) first = cell;
  }
  Expect(first, "a piece that fits");
  // TapOn goes by path, so the chosen cell gets a name that the next line can ask for.
  first->node->name = "Fitting";
  TapOn("Popup_RegisterEquipment/Fitting");
  TapOn("Popup_EquipmentInfo/Register");
}

SAMPLE(Popup_Item) { OpenOwned("Popup_Item", greatTonic); }
SAMPLE(Popup_ItemDump) { OpenOwned("Popup_ItemDump", reed); }
SAMPLE(Popup_ItemEquip) { OpenOwned("Popup_ItemEquip", greatTonic); }
SAMPLE(Popup_GachaItem) { OpenOwned("Popup_GachaItem", festivalBox); }
SAMPLE(Popup_SelectItem) { OpenOwned("Popup_SelectItem", parcel); }
SAMPLE(Popup_Craft) { OpenLink("Popup_Craft:1500102"); }
// The picker is reached by way of a recipe's material, so the craft screen has to be opened first.
SAMPLE(Popup_RegisterEquipment) {
  OpenLink("Popup_Craft:1500204");
  TapOn("Materials/Material#1/Select");
}
SAMPLE(Popup_Select_Weapon) {
  OpenLink("Popup_Craft:1500302");
  TapOn("Materials/Material#1/Select");
}

// A beginner's bag is small enough to be seen at once.
ROAD(Bag, .as = "beginner") {
  // The checks further down rest on these counts: three parcels, for instance, of which two are
  // opened and one is left.
  for (auto [dataID, count] : {std::pair(reed, 14), {greatTonic, 6}, {festivalBox, 5}, {parcel, 3}, {ember, 2}})
    Give(dataID, count);
  TapOn("Hud/~Bag");
  TakePicture("bag");
  DragTo(SlotOf(reed), "Slots/Slot#15");
  // Slot#15 on the screen is slot 14 here. The wait makes sure that the move has arrived before
  // the bag is sorted.
  WaitFor("the reeds to move", [] { return MyPlayer::Get()->GetItemByDataID(reed)->slot() == 14; });
  TakePicture("drag");
  TapOn("Items/Sort");
  Expect(MyPlayer::Get()->GetItemByDataID(parcel)->slot() == 0, "the best first");

  // Sorting has moved the items, so every path from here on is asked for anew.
  TapOn(SlotOf(greatTonic));
  TakePicture("item-detail");
  TapOn("Popup_Item/Equip");
  TapOn("Popup_ItemEquip/QuickSlot1");
  // Quick slots count from zero here and from one on the screen: QuickSlot1 is DataIDIn(0), and
  // QuickSlot2 further down is DataIDIn(1).
  WaitFor("the tonic to be at hand", [] { return QuickSlots::DataIDIn(0) == greatTonic; });
  TakePicture("quick-slots");
  TapOn("Popup_ItemEquip/Done");
  TapOn("Popup_Item/Close");

  TapOn(SlotOf(reed));
  TapOn("Popup_Item/Dump");
  TakePicture("discard");
  TapOn("Popup_ItemDump/Yes");
  SeesNoMore("Popup_Item");
  // No number is chosen in the popup, so all 14 reeds have to go at once.
  Expect(Owned(reed) == 0);

  TapOn(SlotOf(festivalBox));
  TakePicture("box");
  TapOn("Popup_GachaItem/OpenAll");
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(festivalBox) == 0);

  TapOn(SlotOf(parcel));
  TapOn("Offers/Offer~Dawn Elixir");
  TapOn("Boxes/More");
  TakePicture("choice-box");
  TapOn("Popup_SelectItem/Select");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_GotItems/OK");
  // One press on More makes it two boxes: 3 - 2 leaves one parcel, and the two together have to
  // bring the elixirs to six.
  Expect(Owned(elixir) == 6 && Owned(parcel) == 1);

  TapOn("Items/QuickSlot2");
  TakePicture("potion-slots");
  TapOn("Potions/Potion~Dawn Elixir");
  SeesNoMore("Popup_PotionEquip");
  TapOn("Items/AutoPotions");
  TakePicture("automatic-buttons");
  TapOn("Items/Auto2");
  TapOn("Popup_AutoPotionSettings/HP");
  TakePicture("automatic-potions");
  Expect(QuickSlots::DataIDIn(1) == elixir && gameSettings.autoPotionForHP2.Get());
  CloseScreens();

  // Noted before the purchase, so that the wait at the end looks for ten more slots and not for a
  // fixed size.
  const int slots = SlotsOfPage(InventoryType::ITEM);
  Give(ItemIDs::RUBY, 50);
  TapOn("Hud/~Bag");
  TapOn("Popup_Inventory/ItemsSpace/Button");
  TakePicture("more-room");
  OpenLink("Popup_Shop:1500041");
  TapOn("Offer~10 Item Slots");
  TapOn("Popup_BuyItem/OK");
  WaitFor("a larger bag", [&] { return SlotsOfPage(InventoryType::ITEM) == slots + 10; });
}

ROAD(Craft, .as = "veteran+smith") {
  TapOn("Hud/~Bag");
  TapOn("GearTab");
  TakePicture("gear-tab");
  TapOn("OrbsTab");
  TakePicture("orbs");
  TapOn("CraftTab");
  TakePicture("craft-list");
  // A veteran may own some already, so the check below is on the difference. More has been pressed
  // once, which makes two tonics.
  const int64_t tonics = Owned(greatTonic);
  TapOn("Recipes/Recipe~Great Heart Tonic");
  TapOn("CraftCount/More");
  TakePicture("craft");
  TapOn("Popup_Craft/Craft");
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(greatTonic) == tonics + 2);
  TapOn("Popup_Craft/Close");
  TapOn("SubGroups/SubGroup~Materials");
  TapOn("Recipes/Recipe~Polishing Stones");
  TakePicture("recipe-group");

  TapOn("Groups/Group~Gear");
  TapOn("SubGroups/SubGroup~Reworked");
  TapOn("Recipes/Recipe~Night Watch Coat");
  TapOn("Heirloom/Select");
  TapOn("Popup_Alert/Yes");
  PickPiece();
  TakePicture("picker");
  TapOn("Popup_RegisterEquipment/Ok");
  TakePicture("craft-with-picker");
  const int64_t coats = Owned(coat);
  TapOn("Popup_Craft/Craft");
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(coat) == coats + 1);
  TapOn("Popup_Craft/Close");

  TapOn("Groups/Group~Weapons");
  TapOn("Recipes/Recipe~Ember Pinwheel");
  TapOn("Materials/Material#1/Select");
  // Five taps on two cells, three on the first and two on the second. The recipe is closed
  // afterwards without crafting.
  for (int weapon : {1, 1, 1, 2, 2}) TapOn(fmt::format("Weapons/Weapon#{}", weapon));
  TakePicture("weapon-picker");
  TapOn("Popup_Select_Weapon/Ok");
  TakePicture("craft-weapon");
  TapOn("Popup_Craft/Close");

  TapOn("Groups/Group~Undecided");
  TakePicture("under-review");
  TapOn("Candidates/Candidate#1");
  TakePicture("review-weapon");
  PressBack();
  // The weapon's popup has to be gone before the button on the screen behind it is tapped.
  SeesNoMore("Popup_WeaponInfo");
  TapOn("UnderReview/ReceiveAll");
  TapOn("Popup_Alert/Yes");
  WaitFor("the weapons to be kept", [] { return Owned(apprenticePiece) == 0; });
  Pass(2);  // until the field knows
}
