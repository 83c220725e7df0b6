#include "../../shell/ShellTest.h"
#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "features/inventory/craft/RecipeRules.h"
#include "game/tour/BagSteps.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/model/Bag.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;
using namespace BagItems;

namespace {

constexpr int stoneGroup = 1500111, robeRecipe = 1500201, coatRecipe = 1500203, beadsRecipe = 1500204,
              pinwheelRecipe = 1500302, apprenticeRecipe = 1500303, cometRecipe = 1600931;
constexpr int robe = lamplightersRobe, dyedRobe = inkDyedRobe, gloves = waxGloves, beads = 31012, star = stormStar,
              gauntlets = fireworkGauntlets, cometGauntlets = 1600602;

struct Craft : testing::Test {
  Session game{{.as = "beginner"}};

  // All that a recipe takes from the bag by count
  void Stock(int recipeID, int times = 1) {
    for (const MaterialItem& material : ResourceItem::Get(recipeID)->materialItems) {
      if (!IsPickedPiece(material) && !IsPickedWeapon(material)) Give(material.id, material.count * times);
    }
    Give(ItemIDs::COIN, 100'000);
  }

  void CraftWithHeirloom(int recipeID) {
    Stock(recipeID);
    OpenLink("Popup_Craft:" + std::to_string(recipeID));
    TapOn("Heirloom/Select");
    TapOn("Popup_Alert/Yes");
    PickPiece();
    TapOn("Popup_RegisterEquipment/Ok");
    TapOn("Popup_Craft/Craft");
  }
};

struct RecipeLists : ShellTest {};

TEST_F(RecipeLists, HoldWhatIsOfferedHereNumberedOnesFirst) {
  LoadTables({{"Items", R"(
      <Item ID="1" Tags="CRAFT" Group="1"/> <Item ID="2" Tags="CRAFT" Group="1" Order="2"/>
      <Item ID="3" Tags="CRAFT" Group="1" Order="1"/> <Item ID="4" Tags="CRAFT" Group="1" ChainID="9"/>
      <Item ID="5" Tags="CRAFT" Group="1" UntilAt="2020-01-01"/> <Item ID="6" Tags="CRAFT" Group="2"/>)"}});
  const std::vector<Recipes> groups = GetRecipeGroups(1);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(IDsOf(GetSubGroups(groups[0])[0]), (std::vector{3, 2, 1}));
}

TEST_F(Craft, AGroupUnfoldsBelowItsRow) {
  Recipes recipes{ResourceItem::Get(robeRecipe), ResourceItem::Get(stoneGroup), ResourceItem::Get(coatRecipe)};
  auto indices = [&](int unfolded) {
    std::vector<int> found;
    for (RecipeRow row : GetRecipeRows(recipes, unfolded)) found.push_back(row.index);
    return found;
  };
  EXPECT_EQ(indices(1), (std::vector{0, 1, -1, -1, -1, 2}));
  for (int noGroup : {-1, 0, 7}) EXPECT_EQ(indices(noGroup), (std::vector{0, 1, 2}));
}

TEST_F(Craft, ARecipeAboveTheLevelSaysSoAndStaysShut) {
  OpenLink("Popup_Inventory:2");
  TapOn("Recipes/Recipe~Level 10+");
  EXPECT_EQ(CountShown("Popup_Craft"), 0);
  EXPECT_FALSE(GameManager::Get().ShowPopup("Popup_Craft:x"));
}

TEST_F(Craft, ARecipeWhoseTimeIsOverIsGoneWhenTheBagOpensAgain) {
  OpenLink("Popup_Inventory:2|1");
  Sees("Recipes/Recipe~Ink-dyed Robe");
  CloseScreens();
  auto& untilAt = const_cast<ResourceItem*>(ResourceItem::Get(robeRecipe))->untilAt;
  untilAt = worldClock.ServerDateTime() - std::chrono::days(1);
  OpenLink("Popup_Inventory:2|1");
  SeesNoMore("Recipes/Recipe~Ink-dyed Robe");
  untilAt.reset();
}

TEST_F(Craft, AnOrderNeedsAllPickedPiecesAndTheHeirloom) {
  Stock(coatRecipe);
  Stock(beadsRecipe);
  const int64_t heirloom = Give(MyAccount(), dyedRobe).at(0).id(), first = Give(MyAccount(), gloves).at(0).id(),
                second = Give(MyAccount(), gloves).at(0).id();
  Pass(0.3);
  CraftOrder inheriting(*ResourceItem::Get(coatRecipe));
  inheriting.registeredItemIDs[0] = {heirloom};
  EXPECT_EQ(inheriting.Check(), BlockCraftReason::NOT_ENOUGH_MATERIAL);
  inheriting.registeredItemIDs = {{CraftOrder::REGISTER_INHERIT_OPTION, {heirloom}}};
  EXPECT_EQ(inheriting.Check(), BlockCraftReason::NONE);
  EXPECT_EQ(inheriting.ToRequest().inherit_option_item_id(), heirloom);

  CraftOrder twoPieces(*ResourceItem::Get(beadsRecipe));
  twoPieces.registeredItemIDs[0] = {first};
  EXPECT_EQ(twoPieces.Check(), BlockCraftReason::NOT_ENOUGH_MATERIAL);
  twoPieces.registeredItemIDs = {{0, {first}}, {1, {second}}};
  EXPECT_EQ(twoPieces.Check(), BlockCraftReason::NONE);
  twoPieces.registeredItemIDs = {{0, {first}}, {1, {first}}};
  twoPieces.ForgetUsedUp();
  EXPECT_EQ(twoPieces.AllRegistered(), std::vector{first}) << "there is one of it";
}

TEST_F(Craft, EachRowTakesAnotherPieceAndARefusalKeepsThem) {
  Stock(beadsRecipe);
  Give(gloves, 2);
  OpenLink("Popup_Craft:1500204");
  EXPECT_TRUE(IsSwitchedOff("Popup_Craft/CraftSetMax")) << "each takes pieces of its own";
  for (const char* row : {"Materials/Material#1/Select", "Materials/Material#2/Select"}) {
    TapOn("Popup_Craft/Craft");
    Sees("Popup_Toast/~Choose or get the materials");
    TapOn(row);
    PickPiece();
    TapOn("Popup_RegisterEquipment/Ok");
    SeesNoMore("Popup_RegisterEquipment");
  }
  RefuseNext(network::CreateItem());
  TapOn("Popup_Craft/Craft");
  TapOn("Popup_Alert/OK");
  LoseNextReply(network::CreateItem());
  TapOn("Popup_Craft/Craft");
  Pass(replyTimeOut);
  EXPECT_EQ(std::pair(Owned(gloves), Owned(beads)), (std::pair<int64_t, int64_t>(0, 1)));
  Sees("Materials/Material#1/Select");
}

TEST_F(Craft, TheNewPieceKeepsTheOptionsOfTheOld) {
  Give(dyedRobe, 1);
  auto optionsOf = [](int dataID) {
    std::string all;
    for (auto& one : MyAccount().FindItemByDataID(dataID)->option().weapon_options()) all += one.ShortDebugString();
    return all;
  };
  const std::string options = optionsOf(dyedRobe);
  ASSERT_NE(options, "");
  CraftWithHeirloom(coatRecipe);
  EXPECT_EQ(Owned(dyedRobe) + Owned(robe), 0);
  EXPECT_EQ(optionsOf(coat), options);
}

TEST_F(Craft, OrItsSpecialOnes) {
  constexpr int skill = 1600003;
  network::TItem gift = GiftOf(gauntlets);
  gift.set_level(20);
  gift.mutable_option()->set_weapon_replace_skill_data_id(skill);
  const network::TItemOption old = Give(MyAccount(), gift).at(0).option();
  CraftWithHeirloom(cometRecipe);
  ASSERT_EQ(std::pair(Owned(gauntlets), Owned(cometGauntlets)), (std::pair<int64_t, int64_t>(0, 1)));
  const network::TItemOption& made = MyAccount().FindItemByDataID(cometGauntlets)->option();
  EXPECT_EQ(std::pair(made.weapon_replace_skill_data_id(), made.weapon_element_option().id()),
            std::pair(skill, old.weapon_element_option().id()));
}

TEST_F(Craft, MaxTakesAllThatCanBePaidAndAFullBagSendsTheRestByMail) {
  Stock(robeRecipe, 3);
  const ResourceItem& row = RowOf(dyedRobe);
  while (HasRoom(MyAccount(), row)) Give(MyAccount(), gloves);
  Remove(MyAccount(), *MyAccount().FindItemByDataID(gloves));
  OpenLink("Popup_Craft:1500201");
  TapOn("Popup_Craft/CraftSetMax");
  TapOn("CraftCount/More");
  TapOn("Popup_Craft/Craft");
  Sees("Popup_Toast/~Choose or get the materials");
  TapOn("CraftCount/Less");
  TapOn("Popup_Craft/Craft");
  EXPECT_EQ(std::pair(Owned(dyedRobe), Owned(reed)), (std::pair<int64_t, int64_t>(1, 0)));
  CloseScreens();
  OpenLink("Popup_Mailbox");
  Sees("Cell_Mail/~Ink-dyed Robe x 2");
}

TEST_F(Craft, TheLastCopyOfAnUnraisedWeaponCannotBePicked) {
  Give(star, 1);
  for (network::TItem& item : *MyAccount().Player().mutable_private_bag()->mutable_items()) {
    if (!GetData(item) || GetData(item)->type != ItemType::WEAPON) continue;
    item.set_level(1);
    item.set_count(item.data_id() == star ? 3 : 1);
  }
  Pass(0.3);
  OpenLink("Popup_Craft:" + std::to_string(pinwheelRecipe));
  TapOn("Materials/Material#1/Select");
  for (int i = 0; i < 4; i++) TapOn("Weapons/Weapon#1");
  Sees("Popup_Select_Weapon/~Chosen: 2");
  TapOn("Picks/Pick");
  Sees("Popup_Select_Weapon/~Chosen: 0");
}

TEST_F(Craft, ACandidateIsShownWaitsBeyondItsTimeAndIsThenKept) {
  Stock(apprenticeRecipe);
  network::CreateItem request;
  request.set_item_data_id(apprenticeRecipe);
  const int shown = Ask(request).add_items(0).data_id();
  const int64_t before = Owned(shown);
  SkipTime(4 * oneDay);
  Pass(3);
  CloseScreens();
  ASSERT_EQ(GetItemsUnderReview().size(), 1u);
  EXPECT_EQ(CandidateOf(*GetItemsUnderReview()[0])->id, shown);
  network::BuyCashItem another;
  another.set_item_id(apprenticePiece);
  another.set_param1(int(GetItemsUnderReview()[0]->id()));
  EXPECT_EQ(Ask(another).status(), StatusCode::CANNOT_DO_NOW);
  TapOn("Popup_Alert/OK");
  OpenLink("Popup_Inventory:2|99");
  TapOn("UnderReview/ReceiveAll");
  TapOn("Popup_Alert/Yes");
  WaitFor("the weapon", [&] { return Owned(shown) == before + 1; });
}

TEST_F(Craft, ReceivingAllGoesByTensAndEndsAfterALostReply) {
  Give(apprenticePiece, 25);
  OpenLink("Popup_Inventory:2|99");
  const int before = CountSent(network::UseCashItem());
  LoseNextReply(network::UseCashItem());
  TapOn("UnderReview/ReceiveAll");
  TapOn("Popup_Alert/Yes");
  Pass(1);
  EXPECT_EQ(CountSent(network::UseCashItem()), before + 10);
  Pass(replyTimeOut + 3);
  EXPECT_EQ(CountSent(network::UseCashItem()), before + 25);
  EXPECT_EQ(Owned(apprenticePiece), 0);
  EXPECT_FALSE(GameManager::Get().IsLoading() || MyPlayer::Get()->SkipRefreshEdge());
}

}  // namespace
