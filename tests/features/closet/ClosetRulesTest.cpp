#include "../../shell/ShellTest.h"
#include "data/ResourceAchievement.h"
#include "features/closet/SkinRules.h"
#include "features/closet/TitleRules.h"

namespace {

// The player owns the character 2, of its looks the plain one and 4, two titles, and three pieces.
struct ClosetRules : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="1" Type="AVATAR" ParentID="1" SkinParentID="1" Order="1"/>
        <Item ID="2" Type="AVATAR" ParentID="2" SkinParentID="2" Order="2"/>
        <Item ID="3" Type="AVATAR" ParentID="2" SkinParentID="3" Grade="4"/>
        <Item ID="4" Type="AVATAR" ParentID="2" SkinParentID="4" Grade="2" GradeUpResultItemID="5">
          <GradeUpMaterialItem ID="9" Count="3"/></Item>
        <Item ID="5" Type="AVATAR" ParentID="2" SkinParentID="4" Grade="2" Tier="1"/>
        <Item ID="6" Type="AVATAR" ParentID="2" SkinParentID="6" Grade="3"/>
        <Item ID="7" Type="AVATAR" ParentID="1" SkinParentID="7" GradeUpResultItemID="5"/>
        <Item ID="9" Type="MATERIAL"/>
        <Item ID="11" Type="TITLE" Order="2"/> <Item ID="12" Type="TITLE" Order="1"/> <Item ID="13" Type="TITLE"/>)"},
                {"Achievements", R"(<Achievement ID="20" CompleteParam1="4"/>)"}});
  }
  ClosetRules() {
    network::LoginResult login;
    for (int owned : {2, 4, 9, 11, 12})
      *login.mutable_player()->mutable_private_bag()->add_items() = Item(owned, owned, owned == 9 ? 3 : 1);
    network::TAchievement& goal = *login.add_achievements();
    goal.set_id(20);
    goal.set_param1(1);
    Login(login);
  }
};

TEST_F(ClosetRules, WhatIsOwnedStandsFirstAndThenTheRarest) {
  const SkinData data;
  EXPECT_EQ(IDsOf(data.characters), (std::vector{2, 1}));
  EXPECT_EQ(IDsOf(data.Of(2, false, 0)), (std::vector{4, 2, 3, 6}));
  EXPECT_EQ(IDsOf(TitleData().others), (std::vector{12, 11})) << "in their order";
}

TEST_F(ClosetRules, ThePageOpensAtTheWornLookOrElseAtAnOwnedOne) {
  const ItemRows skins{ResourceItem::Get(6), ResourceItem::Get(3), ResourceItem::Get(4)};
  for (auto [worn, shown] : {std::pair(3, 3), {0, 4}, {99, 4}}) EXPECT_EQ(PickSkin(skins, worn)->id, shown) << worn;
}

TEST_F(ClosetRules, ADotNeedsAnOwnedLookAndAllOfItsPieces) {
  EXPECT_TRUE(HasUpgradableSkin(2));
  EXPECT_FALSE(HasUpgradableSkin(1)) << "that one is not owned";
  EXPECT_EQ(GetGoalShare(*ResourceAchievement::Get(20)), 0.25f);
}

}  // namespace
