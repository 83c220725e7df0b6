// What a weapon's growth costs, and how much stronger it gets by that.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "data/ResourceSkill.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/edge/Stats.h"
#include "server/edge/Weapons.h"
#include "server/model/Goals.h"
#include "server/world/weapons/Weapons.h"

using namespace network;

namespace {

constexpr int plume = 1, incense = 2, whetstone = 3;

// A weapon that awakens twice, and is ultimate from then on
struct Weapons : WorldFixture {
  Weapons() {
    StartWithTables(
        {{"Items", R"(
  <Item ID="1" Type="WEAPON" Grade="7" MaxLevel="9" LevelUpPrice="1" DefaultSkillID="1" ShurikenOptionEnabled="true"
      UltimateShurikenOptionEnabled="true" AwakenMinLevel="1,2" AwakenMaxLevel="1,2,9" RequiredAwakenEXP="30,10"
      AwakenCashPrice="20" LevelUpUltimateItemID="3" LevelUpUltimateCount="2,3"
      ResetUltimateCashPrice="30">
    <AddStat Key="DEFENSE">100</AddStat> <EquipAddStat Key="ATTACK">100</EquipAddStat>
    <UltimateShurikenOption> <Damage Max="1" Cost="1" Value="50"/> </UltimateShurikenOption> </Item>
  <Item ID="2" Tags="APPLY_AWAKEN_OPTION" AwakenEXP="10,20" AwakenAdditionalDamagePercent="0,5,15"
      AwakenAdditionalStatPercent="0,10,40" AwakenMaxHPPercentHeal="0,1,2" AwakenPartiallyFixedDamagePercent="0,10,25"/>
  <Item ID="3"/>)"},
         {"Skills", R"(<Skill ID="1" DefaultItemID="1" Tags="ATTACK" Param1="100"/>)"},
         {"Achievements", R"(<Achievement ID="1" Tags="ACH_LEVEL_UP_ITEM" CompleteParam1="9"/>)"},
         {"GameData",
          R"(<Int Key="Popup_Awaken_MaxAwakenStep">2</Int> <Int Key="UltimateLevel_OptionPoints">2</Int>)"}});
    Give(Me(), incense, 9);
    Give(Me(), whetstone, 9);
  }
  int Awaken(int step, int sticks) {
    return Ask<AwakenItem>("item_data_id: 1 awaken_level: {} selected_material_items {{ data_id: 2 count: {} }}", step,
                           sticks)
        .status();
  }
  int Raise() { return Ask<LevelUpItem>("item_data_id: 1").status(); }
  WeaponForce Force() { return ForceOf(&OwnedWeapon(Me(), plume), ResourceSkill::Get(1)); }
};

TEST_F(Weapons, AnAwakenedOneIsStrongerByWhatWasOffered) {
  const float bare = PowerOf(Me());
  Give(Me(), plume);
  Ask<UseCashItem>("item_data_id: 1");
  const float armed = PowerOf(Me()) - bare;
  EXPECT_GT(armed, 0);
  EXPECT_EQ(Awaken(1, 1), StatusCode::NOT_ENOUGH_ITEM);
  EXPECT_EQ(Awaken(1, 2), StatusCode::SUCCESS);
  EXPECT_EQ(std::pair(Count(ItemIDs::RUBY), Count(incense)), std::pair(80L, 7L));
  EXPECT_GT(PowerOf(Me()) - bare, armed * 1.4f) << "each hit is stronger, too";
  const WeaponForce force = Force();
  EXPECT_FLOAT_EQ(force.damage, 1.15f);
  EXPECT_FLOAT_EQ(force.defense, 0.75f);
  EXPECT_FLOAT_EQ(force.heal, 0.02f);
}

TEST_F(Weapons, LevelsAndAwakeningsTakeTurnsUntilItIsUltimate) {
  Give(Me(), plume);
  EXPECT_NE(Raise(), StatusCode::SUCCESS);
  EXPECT_EQ(Awaken(1, 2), StatusCode::SUCCESS);
  EXPECT_EQ(Awaken(2, 1), StatusCode::CANNOT_DO_NOW) << "it wants the next level first";
  EXPECT_EQ(Raise(), StatusCode::SUCCESS);
  EXPECT_NE(Raise(), StatusCode::SUCCESS);
  EXPECT_EQ(Awaken(2, 1), StatusCode::SUCCESS);
  EXPECT_FLOAT_EQ(Force().damage, 1.2f) << "both steps count";

  const TItem& weapon = OwnedWeapon(Me(), plume);
  const TItemUltimateShurikenOption& ultimate = weapon.option().ultimate_shuriken_option();
  EXPECT_EQ(std::pair(ultimate.level(), ultimate.option_point()), std::pair(1, 2 + 2))
      << "with those that were unspent";
  for (bool isHigher : {true, true, false})
    EXPECT_EQ(Ask<UltimateLevelUpItem>("item_id: {}", weapon.id()).status() == StatusCode::SUCCESS, isHigher);
  EXPECT_EQ(std::tuple(ultimate.level(), ultimate.option_point(), Count(whetstone)), std::tuple(3, 8, 9 - 2 - 3));
  EXPECT_EQ(AchievementOf(Me(), 1).param1(), 3) << "an ultimate level is one, too";
  Ask<SetShurikenOption>("item_data_id: 1 ultimate_option {{ option_point: 7 damage: 1 }}");
  EXPECT_FLOAT_EQ(Force().damage, 1.2f * 1.5f);

  auto spend = [&](int unspent, int onDamage) {
    return Ask<SetShurikenOption>("item_data_id: 1 ultimate_option {{ option_point: {} damage: {} }}", unspent,
                                  onDamage)
        .status();
  };
  EXPECT_EQ(spend(6, 2), StatusCode::BAD_REQUEST) << "it has one level";
  const int64_t rubies = Count(ItemIDs::RUBY);
  EXPECT_EQ(spend(8, 0), StatusCode::SUCCESS);
  EXPECT_EQ(Count(ItemIDs::RUBY), rubies - 30);
}

using WeaponTrade = WorldFixture;

TEST_F(WeaponTrade, CopiesBecomeWeaponsOfTheNextGradeWhileThereAreEnough) {
  constexpr int sling = 1, fan = 2, kite = 3;
  StartWith(R"(<Item ID="1" Type="WEAPON" Grade="1" MaxLevel="1" UpgradeCount="3"/>
    <Item ID="2" Type="WEAPON" Grade="2" MaxLevel="1" UpgradeCount="2"/> <Item ID="3" Type="WEAPON" Grade="3" MaxLevel="9"/>)");
  Give(Me(), sling, 16);
  const auto result = Ask<UpgradeItem>("item_data_id: -1 max_grade: 3");
  EXPECT_EQ(result.status(), StatusCode::SUCCESS);
  EXPECT_EQ(std::tuple(Count(sling), Count(fan), Count(kite)), std::tuple(1, 1, 2)) << "of five fans four went on";
  ASSERT_EQ(result.add_items_size(), 2) << "a line for each, with what is left of it";
  EXPECT_EQ(std::pair(result.add_items(0).count(), result.add_items(1).count()), std::pair(1, 2));
  Give(Me(), sling, 6);
  Give(Me(), fan, 4);
  Ask<UpgradeItem>("item_data_id: -1 max_grade: 2");
  EXPECT_EQ(std::tuple(Count(fan), Count(kite)), std::tuple(7, 2)) << "those of this grade were to stay";
}

TEST_F(WeaponTrade, ACandidateIsDrawnAnewForRubiesAndThenChosen) {
  StartWith(R"(<Item ID="1" Tags="REROLL_GACHA,UNSTACKABLE_ITEM,INVENTORY_ITEM" RerollLimit="2" Param2="10">
    <AddItemGroup ID="1" Percent="99"/> <AddItemGroup ID="2" Percent="1"/> </Item> <Item ID="-6" Param1="9" Param2="9"/>)");
  const int64_t id = GivePiece(1);
  auto change = [&](const char* wish) { return Ask<BuyCashItem>("item_id: 1 param1: {} {}", id, wish).status(); };
  for (int draw = 1; draw <= 2; draw++) {
    const int before = Me().FindItem(id)->param1();
    EXPECT_EQ(change("param2: 1"), StatusCode::BAD_REQUEST) << "there are draws left";
    EXPECT_EQ(change(""), StatusCode::SUCCESS);
    EXPECT_NE(Me().FindItem(id)->param1(), before);
    EXPECT_EQ(Count(ItemIDs::RUBY), 100 - 10 * draw);
  }
  EXPECT_EQ(change(""), StatusCode::BAD_REQUEST);
  const int other = 3 - Me().FindItem(id)->param1();
  EXPECT_EQ(change(other == 1 ? "param2: 1" : "param2: 2"), StatusCode::SUCCESS);
  EXPECT_EQ(Me().FindItem(id)->param1(), other);
}

}  // namespace
