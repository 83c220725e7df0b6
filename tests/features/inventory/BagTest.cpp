#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "features/inventory/Inventory.h"
#include "features/inventory/InventoryRules.h"
#include "features/inventory/potions/QuickSlots.h"
#include "game/tour/BagSteps.h"
#include "game/tour/Maps.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/social.pb.h"
#include "prefs/GameSettings.h"
#include "rules/Items.h"
#include "server/Players.h"
#include "server/model/Items.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;
using namespace BagItems;

namespace {

constexpr int moonWater = 50608, lacqueredChest = 1490001;

const network::TItem& Mine(int dataID) { return *MyPlayer::Get()->GetItemByDataID(dataID); }

struct Bag : testing::Test {
  Session game{{.as = "beginner"}};
};

TEST(BagLink, IgnoresWhatIsNoNumber) {
  struct {
    const char* token;
    int tab;
    std::optional<int> craftTab, craftRow;
  } cases[] = {{"1", 1}, {"2|1|3", 2, 1, 3}, {"1|2", 1}, {"2|1|x", 2, 1}, {"2|x|3", 2}, {"x", -1}, {"", -1}};
  for (auto& one : cases) {
    InventoryLink link = ParseInventoryLink(one.token);
    EXPECT_EQ(std::tie(link.tab, link.craftTab, link.craftRow), std::tie(one.tab, one.craftTab, one.craftRow))
        << one.token;
  }
}

TEST_F(Bag, KeepsItsTabAndFollowsALinkIntoARecipeGroup) {
  OpenLink("Popup_Inventory:1");
  TapOn("OrbsTab");
  PressBack();
  SeesNoMore("Popup_Inventory");
  OpenLink("Popup_Inventory:x");
  Sees("Equipments/Pieces");
  CloseScreens();
  OpenLink("Popup_Inventory:2|1");
  Sees("Recipes/Recipe~Ink-dyed Robe");
}

TEST_F(Bag, ShowsAsManySlotsAsThereAreAndWhenTheyAreFull) {
  RecordOf(MyAccount(), ItemIDs::INVENTORY).set_param1(7);
  Pass(0.3);
  OpenLink("Popup_Inventory");
  Pass(0.5);
  EXPECT_EQ(CountShown("Slots/Slot"), 7);
  EXPECT_EQ(GetSpaceText(22, 23), "22/23");
  EXPECT_EQ(GetSpaceText(23, 23), "<color=#FE7171>23</color>/23");
}

TEST_F(Bag, GrowsByWhatIsBought) {
  constexpr int gearSlots = 1500042;
  const int items = SlotsOfPage(InventoryType::ITEM), pieces = SlotsOfPage(InventoryType::EQUIPMENT);
  Give(ItemIDs::RUBY, 50);
  network::BuyCashItem purchase;
  purchase.set_item_id(gearSlots);
  ASSERT_GE(Ask(purchase).status(), 0);
  EXPECT_EQ(std::pair(SlotsOfPage(InventoryType::ITEM), SlotsOfPage(InventoryType::EQUIPMENT)),
            std::pair(items, pieces + 10));
  Give(waxGloves, pieces + 20);
  EXPECT_EQ(std::ssize(MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)), pieces + 10);
}

TEST_F(Bag, AChoiceBoxGivesEachLookOnce) {
  constexpr int trunk = 1500022;
  Give(trunk, 3);
  Give(strawHat, 1);
  OpenOwned("Popup_SelectItem", trunk);
  Sees("Offers/Offer#1/Owned");
  TapOn("Offers/Offer#1");
  EXPECT_TRUE(IsSwitchedOff("Popup_SelectItem/Select"));
  TapOn("Boxes/Most");
  TapOn("Offers/Offer#2");
  TapOn("Popup_SelectItem/Select");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(Owned(trunk), 2);
}

TEST_F(Bag, ALetterOfPartingLeadsToItsOwnScreen) {
  Give(letterOfParting, 1);
  OpenLink("Popup_Inventory");
  TapOn(SlotOf(letterOfParting));
  Sees("Popup_ResetAwaken");
}

TEST_F(Bag, ThePickingOfPiecesGoesWithTheirList) {
  Resize(1280, 720);  // where the tabs stay in sight
  const std::function<void()> leavings[] = {
      [] { TapOn("CraftTab"); }, [] { TapOn("OrbsTab"); },
      [] { GameManager::Get().GetPopup("Popup_Inventory")->Hide(); }};  // as when the map changes
  for (auto& leave : leavings) {
    OpenLink("Popup_Inventory:1");
    TapOn("Equipments/Decompose");
    Sees("Popup_DecomposeEquipment");
    leave();
    SeesNoMore("Popup_DecomposeEquipment");
    CloseScreens();
  }
}

TEST_F(Bag, ADragSwapsTwoSlots) {
  const int first = Mine(heartTonic).slot(), second = Mine(moonWater).slot();
  OpenLink("Popup_Inventory");
  DragTo(SlotOf(heartTonic), SlotOf(moonWater));
  Pass(0.3);
  EXPECT_EQ(MyPlayer::Get()->GetItemByInventory(InventoryType::ITEM, first)->data_id(), moonWater);
  EXPECT_EQ(MyPlayer::Get()->GetItemByInventory(InventoryType::ITEM, second)->data_id(), heartTonic);
  EXPECT_EQ(CountShown("Popup_Item"), 0);
}

TEST_F(Bag, APotionDroppedOnTheOtherQuickSlotLeavesItsOwn) {
  Give(reed, 3);
  OpenLink("Popup_Inventory");
  const int uses = CountSent(network::UseCashItem());
  DragTo(SlotOf(moonWater), "Items/QuickSlot2");
  DragTo(SlotOf(reed), "Items/QuickSlot1");
  EXPECT_EQ(CountSent(network::UseCashItem()), uses);
  DragTo(SlotOf(moonWater), "Items/QuickSlot1");
  WaitFor("the change", [] { return QuickSlots::DataIDIn(0) == moonWater; });
  EXPECT_EQ(QuickSlots::DataIDIn(1), 0);
  EXPECT_EQ(CountSent(network::SwapInventoryItem()), 0);
}

TEST_F(Bag, ARefusedTakingOutEndsTheChangeAndTheChooserGoesOn) {
  OpenLink("Popup_PotionEquip:0");
  RefuseNext(network::UseCashItem());
  TapOn("Potions/Potion~Moon Water");
  TapOn("Popup_Alert/OK");
  EXPECT_EQ(std::pair(QuickSlots::DataIDIn(0), QuickSlots::DataIDIn(1)), std::pair(heartTonic, moonWater));
  TapOn("Potions/Potion~Heart Tonic/UnEquip");
  WaitFor("an empty slot", [] { return QuickSlots::DataIDIn(0) == 0; });
  TapOn("Potions/Potion~Heart Tonic");
  SeesNoMore("Popup_PotionEquip");
  EXPECT_EQ(QuickSlots::DataIDIn(0), heartTonic);
}

TEST_F(Bag, WithoutQuickSlotsItDoesNotAskForStatsWithoutEnd) {
  MyAccount().Player().mutable_private_()->clear_equip_items();
  Pass(2);
  const int before = CountSent(network::GetStats());
  OpenLink("Popup_Inventory");
  Pass(5);
  EXPECT_EQ(CountSent(network::GetStats()), before + 2);  // once: the plain ones and the raw ones
}

TEST_F(Bag, AutomaticPotionsHaveSettingsForEachSlot) {
  gameSettings.autoPotionAt2.Set(0.456f);
  OpenLink("Popup_AutoPotionSettings:1");
  Sees("Popup_AutoPotionSettings/~45% health");
  TapOn("Popup_AutoPotionSettings/MP");
  TapOn("Popup_AutoPotionSettings/Threshold");
  EXPECT_TRUE(gameSettings.autoPotionForMP2.Get());
  EXPECT_FALSE(gameSettings.autoPotionForHP2.Get());
  EXPECT_EQ(gameSettings.autoPotionAt.Get(), 0.5f);
}

TEST(BagInTheField, ADrinkIsTakenByItselfWhereThatIsWishedFor) {
  constexpr int plum = 1900116;
  Session game({.as = "beginner", .map = reedBank});
  auto drunkAt = [](float health) {
    const int64_t before = Owned(heartTonic);
    EdgePlayer& me = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
    me.Unit().record->set_hp(int64_t(health * float(me.Unit().record->max_hp())));
    me.Room().UpdateUnit(me.Unit());
    Pass(1);
    return before - Owned(heartTonic);
  };
  EXPECT_EQ(drunkAt(0.6f), 0);
  EXPECT_EQ(drunkAt(0.4f), 1);
  Pass(60);  // until the next can be drunk
  gameSettings.autoPotionForHP.Set(false);
  EXPECT_EQ(drunkAt(0.4f), 0);

  Give(plum, 1);
  Pass(0.3);
  RecordOf(MyAccount(), plum).set_count(0);
  auto& slots = *MyAccount().Player().mutable_private_()->mutable_equip_items();
  slots[1] = slots[0];
  slots[0].set_data_id(plum);  // of which there is none any more
  Pass(0.3);
  EXPECT_EQ(drunkAt(1), 0);
  gameSettings.autoPotionForHP.Set(true);
  gameSettings.autoPotionForHP2.Set(true);
  gameSettings.autoPotionAt2.Set(0.7f);  // and the first one's stays
  EXPECT_EQ(drunkAt(0.6f), 1);
}

TEST_F(Bag, AnItemThatHasExpiredCannotBeUsed) {
  MyAccount().FindItemByDataID(heartTonic)->set_until_at(uint32_t(worldClock.ServerTime()) + 5);
  Pass(0.3);
  OpenOwned("Popup_Item", heartTonic);
  EXPECT_FALSE(IsSwitchedOff("Popup_Item/Use"));
  Session::Get().StopServers();  // which would take it away
  Pass(7);
  EXPECT_TRUE(IsSwitchedOff("Popup_Item/Use"));
}

TEST_F(Bag, ABuffIsDrunkFromItsScreenWhichClosesWithTheLastOne) {
  Give(tea, 1);
  OpenOwned("Popup_Item", tea);
  TapOn("Popup_Item/Use");
  SeesNoMore("Popup_Item");
  EXPECT_EQ(Owned(tea), 0);
}

TEST_F(Bag, ThrowsAwayTheItemThatWasAskedAboutWhereverItLiesNow) {
  Give(reed, 3);
  Give(parcel, 1);
  OpenOwned("Popup_ItemDump", reed);
  network::SortInventoryItem sort;
  sort.set_inventory_index(InventoryType::ITEM);
  sort.set_grade_desc(true);
  Ask(sort);
  TapOn("Popup_ItemDump/Yes");
  Pass(0.3);
  EXPECT_EQ(std::pair(Owned(reed), Owned(parcel)), (std::pair<int64_t, int64_t>(0, 1)));
}

TEST_F(Bag, BoxesNameTheirChancesAndLightTheBadgeUntilTheyAreOpen) {
  std::vector<std::string> texts;
  for (auto& chance : GetBoxChances(*ResourceItem::Get(festivalBox))) texts.push_back(chance.text);
  EXPECT_EQ(texts, (std::vector<std::string>{"1%", "7%", "14%", "18%", "25%", "35%"}));
  texts.clear();
  for (auto& chance : GetBoxChances(*ResourceItem::Get(lacqueredChest))) texts.push_back(chance.text);
  EXPECT_EQ(texts, (std::vector<std::string>{"Always", "Always", "Always", "Always"}));

  Give(festivalBox, 12);
  WaitFor("the badge", [] { return BadgeSource::HasNews("Inventory"); });
  OpenLink("Popup_Inventory");
  TapOn(SlotOf(festivalBox));
  LoseNextReply(network::UseCashItem());
  TapOn("Popup_GachaItem/Open");
  Pass(replyTimeOut);
  EXPECT_EQ(Owned(festivalBox), 11);
  TapOn("Popup_GachaItem/OpenAll");
  TapOn("Popup_GotItems_Simple/OK");
  TapOn("Popup_Inventory/Close");
  EXPECT_FALSE(BadgeSource::HasNews("Inventory"));
}

TEST_F(Bag, AfterAnEggItTurnsToUndecidedWeaponsOnlyIfThereAreAny) {
  constexpr int warmEgg = 2200021;
  for (int undecided : {0, 1}) {
    Give(apprenticePiece, undecided);
    Give(warmEgg, 1);
    OpenLink("Popup_Inventory:0");
    TapOn(SlotOf(warmEgg));
    TapOn("Popup_GachaItem/Open");
    TapOn("Popup_GotItemsSpecial/OK");
    SeesNoMore("Popup_GotItemsSpecial");
    EXPECT_EQ(CountShown("UnderReview/ReceiveAll"), undecided);
    CloseScreens();
  }
}

TEST_F(Bag, ABoxOfLooksGivesNoneTwice) {
  const ResourceItem& box = *ResourceItem::Get(1900118);
  for (const AddItem& line : box.addItems.Values()) {
    if (!line.exclusiveItemIDs.empty()) Give(line.id, 1);
  }
  const Gifts drawn = Draw(MyAccount(), box.addItems.Values());
  ASSERT_EQ(drawn.size(), 1);
  EXPECT_EQ(drawn[0].data_id(), ItemIDs::COIN);
}

TEST_F(Bag, AChoiceBoxGivesOnlyWhatItOffers) {
  Give(parcel, 2);
  network::UseCashItem use;
  use.set_item_id(Mine(parcel).id());
  use.set_param1(99);
  EXPECT_LT(Ask(use).status(), 0);
  OpenOwned("Popup_SelectItem", parcel);
  EXPECT_TRUE(IsSwitchedOff("Popup_SelectItem/Select"));
  TapOn("Offers/Offer~Lasting Ember");
  TapOn("Boxes/Most");
  TapOn("Popup_SelectItem/Select");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_GotItems");
  EXPECT_EQ(std::pair(Owned(ember), Owned(parcel)), (std::pair<int64_t, int64_t>(8, 0)));
}

TEST_F(Bag, PickingToTakeApartSkipsWhatIsWornAndEndsWithItsScreen) {
  Give(waxGloves, 1);
  OpenLink("Popup_Inventory:1");
  TapOn("Equipments/Decompose");
  TapOn(SlotOf(MyPlayer::Get()->TPlayer()->clothes().equipments(EquipSlot::GEAR).data_id(), "Pieces"));
  TapOn(SlotOf(waxGloves, "Pieces"));
  ASSERT_EQ(Inventory::SelectedItems().size(), 1u);
  EXPECT_EQ(Inventory::SelectedItems()[0]->data_id(), waxGloves);
  SeesNoMore("Popup_Toast");
  PressBack();
  SeesNoMore("Equipments/Picking");
  EXPECT_TRUE(Inventory::IsOpen() && Inventory::SelectedItems().empty());
}

TEST_F(Bag, TamasAreListedInEachOrder) {
  constexpr int river = 1600201, moon = 1600202;
  for (auto [dataID, level] : {std::pair(river, 1), {moon, 2}, {river, 3}}) {
    network::TItem gift = GiftOf(dataID);
    gift.set_level(level);
    Give(MyAccount(), gift);
  }
  Pass(0.3);
  auto levels = [](TamaOrder order) {
    std::vector<int> listed;
    for (const ItemPtr& tama : GetTamas(order)) listed.push_back(tama->level());
    return listed;
  };
  EXPECT_EQ(levels(TamaOrder::LEVEL), (std::vector{3, 2, 1}));
  EXPECT_EQ(levels(NextOrder(TamaOrder::LEVEL)), (std::vector{1, 2, 3}));
  EXPECT_EQ(levels(TamaOrder::GRADE), (std::vector{2, 1, 3}));
}

TEST_F(Bag, ATicketNamesTheItemUnderReroll) {
  for (int dataID : {waxGloves, ItemIDs::UTILITY_REROLL_WEAPON_OPTION, ItemIDs::UTILITY_COMMON_REROLL_WEAPON_OPTION})
    Give(dataID, 1);
  SetRerollTargetID(*MyAccount().FindItemByDataID(ItemIDs::UTILITY_COMMON_REROLL_WEAPON_OPTION), Mine(waxGloves).id());
  Pass(0.3);
  EXPECT_EQ(GetItemUnderReroll(ItemIDs::UTILITY_COMMON_REROLL_WEAPON_OPTION)->data_id(), waxGloves);
  SetRerollTargetID(*MyAccount().FindItemByDataID(ItemIDs::UTILITY_REROLL_WEAPON_OPTION), 2'147'483'652);
  Pass(0.3);
  EXPECT_FALSE(GetItemUnderReroll(ItemIDs::UTILITY_REROLL_WEAPON_OPTION));
  OpenOwned("Popup_Item", ItemIDs::UTILITY_REROLL_WEAPON_OPTION);
  EXPECT_EQ(CountShown("Popup_Item/Use"), 0);  // which would end the review
}

TEST_F(Bag, AScreenAboutGearDoesNotOpenForAPotion) {
  for (std::string screen : {"Popup_EquipmentInfo", "Popup_UpgradeEquipment", "Popup_RepairEquipment",
                             "Popup_EquipmentSubOptionChange", "Popup_EquipmentInherit", "Popup_ManageOrb"}) {
    GameManager::Get().ShowPopup(screen + ":" + std::to_string(Mine(heartTonic).id()));
    SeesNoMore(screen);
  }
}

}  // namespace
