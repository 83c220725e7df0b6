// Who may wear which look, what a better one costs, and what it is worth.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/edge/Stats.h"

using namespace network;

namespace {

using ClosetServer = WorldFixture;

// A character, a skin of it in two tiers, and another one
const std::string looks = R"(<Item ID="5"/> <Item ID="11" Type="AVATAR" ParentID="11"/>
  <Item ID="12" Type="AVATAR" ParentID="11" SkinParentID="12" RecipeID="20" GradeUpResultItemID="13" GradeUpCashPrice="30">
    <GradeUpMaterialItem ID="5" Count="2"/> </Item>
  <Item ID="13" Type="AVATAR" ParentID="11" SkinParentID="12"/> <Item ID="14" Type="AVATAR" ParentID="11" SkinParentID="14"/>
  <Item ID="20" Type="RECIPE" TargetItemID="12"> <MaterialItem ID="5" Count="4"/> </Item>)";
constexpr int silk = 5, character = 11, skin = 12, better = 13, borrowed = 14;

// Of three equal skins one is kept and the other two become silk, each as much as the recipe
// takes: 2 * 4 = 8. Promotion then costs 2 silk and 30 rubies, which leaves 6 and 70.
TEST_F(ClosetServer, ASecondSkinOfALineComesAsSilkWhichTheNextTierCosts) {
  StartWith(looks);
  Give(Me(), skin, 3);
  EXPECT_EQ(std::pair(Count(skin), Count(silk)), std::pair(1L, 8L));
  // The record is looked up by its item on each call, so the second attempt names the same record,
  // whose count is 0 by then.
  auto promote = [&] { return Ask<GradeUpItem>("target_item_id: {}", RecordOf(Me(), skin).id()).status(); };
  EXPECT_EQ(promote(), StatusCode::SUCCESS);
  EXPECT_EQ(promote(), StatusCode::NOT_FOUND_ITEM) << "only its record is left";
  // Checked after both attempts, so it also shows that the refused one has cost nothing.
  EXPECT_EQ(std::tuple(Count(skin), Count(better), Count(silk), Count(ItemIDs::RUBY)), std::tuple(0, 1, 6, 70));
}

// The skin belongs to character 11 and cannot be worn before that character is owned.
TEST_F(ClosetServer, ASkinIsWornOnItsCharacterWhoIsLeftWhenItEnds) {
  StartWith(looks);
  Give(Me(), Make<TItem>("data_id: 14 count: 1 days: 1"));
  auto wear = [&] { return Ask<UseCashItem>("item_id: {}", RecordOf(Me(), borrowed).id()).status(); };
  EXPECT_EQ(wear(), StatusCode::NOT_FOUND_ITEM);
  Give(Me(), character);
  EXPECT_EQ(wear(), StatusCode::SUCCESS);
  EXPECT_EQ(Me().Player().public_().avatar().data_id(), borrowed);
  // The skin lasts one day, so half a day past its end is enough. After the restart the player
  // wears the character underneath instead of a look that has run out.
  StopClock(wednesday + 1.5 * day);
  Restart();
  EXPECT_EQ(Me().Player().public_().avatar().data_id(), character);
}

// Owning the title adds 10. Wearing it adds its 100 on top and does not replace the first part,
// hence 110 over the start.
TEST_F(ClosetServer, ATitleIsWorthMoreWhileItIsWorn) {
  StartWith(
      R"(<Item ID="1" Type="TITLE"> <AddStat Key="HP">10</AddStat> <EquipAddStat Key="HP">100</EquipAddStat> </Item>)");
  auto health = [&] { return StatsOf(Me())[size_t(UnitStat::HP)]; };
  const float before = health();
  Give(Me(), 1);
  EXPECT_EQ(health(), before + 10);
  Ask<UseCashItem>("item_data_id: 1 param1: 1");
  EXPECT_EQ(health(), before + 110);
}

TEST_F(ClosetServer, AGearSkinIsWorthAsMuchWornAsInTheWardrobe) {
  StartWith(R"(<Item ID="1" Type="GEAR_SKIN"> <AddStat Key="HP">10</AddStat> </Item>)");
  auto health = [&] { return StatsOf(Me())[size_t(UnitStat::HP)]; };
  const float before = health();
  Give(Me(), 1);
  EXPECT_EQ(health(), before + 10);
  *Me().Player().mutable_clothes()->add_equipments() = RecordOf(Me(), 1);
  // The worn record is the same skin that is still owned, so it must count once; counting both
  // places would make it 20.
  EXPECT_EQ(health(), before + 10);
}

}  // namespace
