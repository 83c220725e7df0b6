#include "items/tooltip/Explanations.h"

#include "../shell/ShellTest.h"
#include "core/NumberTexts.h"

namespace {

struct ExplanationsTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="1" Type="WEAPON" Desc="Unseen"><AddStat Key="ATTACK">10</AddStat>
          <EquipAddStat Key="ATTACK_INTERVAL">0.5</EquipAddStat><EquipAddStat Key="CRITICAL_PERCENT">5</EquipAddStat></Item>
        <Item ID="2"><AwakenAdditionalStatPercentList>0,5,20</AwakenAdditionalStatPercentList></Item>
        <Item ID="3" Desc="Level {0} heals {1}"><SkillParam1List>4,6.5</SkillParam1List></Item>
        <Item ID="4" Tags="ORB" Desc="Unseen"><AddStat Key="HP">1</AddStat></Item>)"},
                {"Strings", R"(<String Key="UnitStat_10">Attack</String><String Key="UnitStat_14">Pace</String>
                               <String Key="UnitStat_20">Critical</String>)"}});
  }
};

std::string Block(std::string_view title, std::string_view lines) {
  return Utility::SFormat("<size=35>[{0}]</size>\n<size=35><color=#FFC528>{1}</color></size>", title, lines);
}

TEST_F(ExplanationsTest, AwakeningRaisesAWeaponsEffects) {
  network::TItem weapon = Item(1, 1);
  weapon.set_level(1);
  EXPECT_EQ(GetTooltipText(weapon),
            Block("PassiveEffect", "Attack +10") + "\n\n" + Block("EquipEffect", "Pace -0.5\nCritical +5%"));
  *weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options()->add_material_items() = Item(0, 2, 2);
  EXPECT_EQ(GetTooltipText(weapon), Block("PassiveEffect", "Attack +12") + "\n\n" +
                                        Block("EquipEffect", "Pace -0.6\nCritical +6%") + "\n\n" +
                                        Block("AwakenEffect", "AwakenAdditionalStatPercent +20%\n"));
}

TEST_F(ExplanationsTest, DescriptionsHaveTheNumbersOfTheLevel) {
  network::TItem item = Item(1, 3);
  EXPECT_TRUE(GetTooltipText(item).starts_with("Level 0"));
  item.set_level(2);
  EXPECT_EQ(GetTooltipText(item), "Level 2 heals 6.5");
  EXPECT_EQ(GetTooltipText(Item(1, 4)), "");
}

}  // namespace
