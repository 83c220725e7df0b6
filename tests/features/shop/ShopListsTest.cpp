#include "../../shell/ShellTest.h"
#include "core/ItemIDs.h"
#include "features/shop/Catalogue.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/offers/OfferRules.h"
#include "features/shop/passes/PassRules.h"

namespace {

// It is Sunday, the 15th of June 2025.
struct ShopLists : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="1" Tags="CLIENT_SHOP" Group="2" Buyable="true">
          <AddItemGroup ID="2"><AddItem ID="11"/></AddItemGroup> <AddItemGroup ID="1"><AddItem ID="12"/></AddItemGroup>
          <AddItemGroup ID="3" DayOfWeek="1"><AddItem ID="11"/></AddItemGroup>
          <AddItemGroup ID="4" DayOfWeek="0"><AddItem ID="13"/></AddItemGroup>
          <AddItemGroup ID="5"><AddItem ID="14"/></AddItemGroup> <AddItemGroup ID="6"><AddItem ID="15"/></AddItemGroup>
        </Item>
        <Item ID="2" Tags="CLIENT_SHOP" Group="1" Buyable="true"/>
        <Item ID="3" Tags="CLIENT_SHOP,TOP_PACKAGE" Group="3" Buyable="true">
          <AddItemGroup ID="1"><AddItem ID="16"/></AddItemGroup>
          <AddItemGroup ID="2" Enabled="false"><AddItem ID="17"/></AddItemGroup>
        </Item>
        <Item ID="16" Tags="TOP_PACKAGE" Buyable="true"/>
        <Item ID="17" Buyable="true" TopPackageMinLevel="5" TopPackageMaxLevel="15"/>
        <Item ID="11" Buyable="true" StartAt="2025-06-10"/> <Item ID="12" Buyable="true" StartAt="2025-06-01"/>
        <Item ID="13" Buyable="true" MinWorldLevel="3"/> <Item ID="14" Buyable="true" ChainID="9"/>
        <Item ID="15" Buyable="true" AchievementID="20"/>
        <Item ID="21" Tags="SPAWN_SHURIKEN" Buyable="true" CashPrice="10" Order="2"/>
        <Item ID="22" Tags="SPAWN_SHURIKEN" Buyable="true" CashPrice="90" Order="1"/>
        <Item ID="23" Tags="SPAWN_SHURIKEN" Buyable="true" SilkPrice="5"/> <Item ID="160100"/>
        <Item ID="31" MaxLevel="2" Param2="10,20,30">
          <AddItemGroup ID="1"><AddItem ID="11"/><AddItem ID="12"/></AddItemGroup></Item>
        <Item ID="32" Tags="GAME_PASS_WORKS_ONLY_ACH" AchievementIDs="21" Param2="7"/>)"},
                {"Achievements", R"(<Achievement ID="20"/>
        <Achievement ID="21"><AddItem ID="11" MaxLevel="5"/><AddItem ID="12" MinLevel="6"/></Achievement>)"},
                {"GameData", R"(<Int Key="NewShopItemDurationDay">7</Int>)"},
                {"Strings", R"(<String Key="Purchase_MinWorldLevel">World {0}</String>)"}});
  }
  ShopLists() {
    network::LoginResult login;
    network::TAchievement& goal = *login.add_achievements();
    goal.set_id(20);
    goal.set_state(ResourceAchievement::State::GOT_REWARD);
    login.mutable_player()->mutable_public_()->set_level(10);
    auto own = [&](int dataID) -> network::TItem& {
      return *login.mutable_player()->mutable_private_bag()->add_items() = Item(dataID, dataID, 2);
    };
    own(ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET).set_param3(3);
    own(31).set_level(2);
    Login(login);
  }
};

TEST_F(ShopLists, PagesAndRowsStandInTheirOrderWithWhatIsSoldHereToday) {
  const Catalogue catalogue = Catalogue::OfNow();
  ASSERT_EQ(catalogue.groups.size(), 3u);
  EXPECT_EQ(catalogue.groups[0][0]->id, 2);
  std::vector<int> offers;
  for (const ShopRow& row : catalogue.RowsOf(*ResourceItem::Get(1))) offers.push_back(row.offers[0]->id);
  EXPECT_EQ(offers, (std::vector{12, 11, 13}));
}

TEST_F(ShopLists, WhatIsMeantForALevelComesFromClosedRowsToo) {
  std::vector<int> offers;
  for (const ShopRow& row : Catalogue::OfNow().RowsOf(*ResourceItem::Get(3))) offers.push_back(row.offers[0]->id);
  EXPECT_EQ(offers, (std::vector{17, 16}));
}

TEST_F(ShopLists, DrawsAreOfferedForTheChosenCurrencyInTheirOrder) {
  EXPECT_EQ(IDsOf(ListDraws(Tag::SPAWN_SHURIKEN, ItemIDs::RUBY, 4).products), (std::vector{22, 21}));
}

TEST_F(ShopLists, APassSellsStepsUntilItIsDoneAndPaysByLevel) {
  EXPECT_EQ(PassOf(*ResourceItem::Get(31))->GetStepPrice(), 0);
  EXPECT_EQ(PassOf(*ResourceItem::Get(32))->GetStepPrice(), 7) << "also one of deeds";
  EXPECT_EQ(PassOf(*ResourceItem::Get(32))->GetRewardItem(0, 0)->id, 12);
  EXPECT_EQ(GetBonusDraws(), 2 + 3) << "with extra tickets";
}

TEST_F(ShopLists, AnOfferIsNewForAWeekAndSaysWhatItAsksFor) {
  EXPECT_TRUE(IsNewOffer(*ResourceItem::Get(11)));
  EXPECT_FALSE(IsNewOffer(*ResourceItem::Get(12)));
  EXPECT_EQ(GetUnmetRequirementText(*ResourceItem::Get(13)), "World 3");
}

}  // namespace
