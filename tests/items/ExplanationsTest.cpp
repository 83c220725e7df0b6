#include "items/tooltip/Explanations.h"

#include "../shell/ShellTest.h"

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

  static std::string Explain(const network::TItem& item) {
    std::string text = GetTooltipDesc(item);
    for (const EffectBlock& block : GetEffectBlocks(item)) {
      text += "[" + block.title + "]";
      for (auto& [name, value] : block.lines) text += " " + name + " " + value;
    }
    return text;
  }
};

TEST_F(ExplanationsTest, AwakeningRaisesAWeaponsEffects) {
  network::TItem weapon = Item(1, 1);
  EXPECT_EQ(Explain(weapon), "[PassiveEffect] Attack +10[EquipEffect] Pace -0.5 Critical +5%");
  *weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options()->add_material_items() = Item(0, 2, 2);
  EXPECT_EQ(Explain(weapon),
            "[PassiveEffect] Attack +12[EquipEffect] Pace -0.6 Critical +6%"
            "[AwakenEffect] AwakenAdditionalStatPercent +20%");
}

TEST_F(ExplanationsTest, DescriptionsHaveTheNumbersOfTheLevel) {
  network::TItem item = Item(1, 3);
  EXPECT_EQ(Explain(item), "Level 1 heals 4");
  item.set_level(2);
  EXPECT_EQ(Explain(item), "Level 2 heals 6.5");
  EXPECT_EQ(Explain(Item(1, 4)), "");
}

}  // namespace
