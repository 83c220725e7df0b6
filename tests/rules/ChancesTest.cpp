#include "../data/Rows.h"
#include "Someone.h"
#include "data/ResourceSkill.h"
#include "rules/Dice.h"
#include "rules/DrawKinds.h"
#include "rules/FishingDraws.h"
#include "rules/Shots.h"

namespace {

TEST(Fishing, DrawsGradesAndHoldsByTheChancesOfTheRod) {
  const auto rod = Row<ResourceItem>("<Item InitGrade='1,2,3' InitGradeWeight='1,0,3' UpgradeProbPercent='100,25,0'/>");
  std::map<int, int> grades, raised;
  for (int seed = 1; seed <= 4000; seed++) {
    grades[DrawFishGrade(*rod, seed * 7919)]++;
    for (int grade : {1, 2, 3}) raised[grade] += DrawHoldRaises(*rod, grade, seed * 7919);
  }
  EXPECT_NEAR(grades[1], 1000, 100);
  EXPECT_NEAR(grades[3], 3000, 100);
  EXPECT_EQ(std::pair(raised[1], raised[3]), std::pair(4000, 0));
  EXPECT_NEAR(raised[2], 1000, 100);
}

TEST(Amounts, KeepTheirFractionInTheLongRun) {
  for (auto [amount, sum] : {std::pair(1.2, 1200), {5.5, 5500}, {3.0, 3000}, {0.0, 0}}) {
    int64_t total = 0;
    for (int i = 0; i < 1000; i++) total += Dice::Whole(amount);
    EXPECT_NEAR(total, sum, sum % 1000 == 0 ? 0 : 70) << amount;
  }
}

TEST(Draws, GoByTheBestRowOfTheirLevel) {
  LoadTables({{"Items", R"(<Item ID="1" Tags="SPAWN_PET_INFO" ClientMinLevel="1"/>
    <Item ID="3" Tags="SPAWN_PET_INFO" ClientMinLevel="5"/> <Item ID="2" Tags="SPAWN_PET_INFO" ClientMinLevel="3"/>)"}});
  for (auto [level, row] : {std::pair(0, 1), {2, 1}, {3, 2}, {4, 2}, {5, 3}, {9, 3}})
    EXPECT_EQ(DrawKind::Of(Tag::SPAWN_PET)->RatesAt(level)->id, row) << level;
}

TEST(Shots, AddUpFromUnitWeaponAndOptions) {
  LoadTables({{"Items", R"(<Item ID="1" Type="WEAPON"> <UltimateShurikenOption> <MultiShotCnt Max="2" Value="1,3"/>
                           </UltimateShurikenOption> </Item>)"}});
  const auto skill = Row<ResourceSkill>("<Skill DefaultItemID='1' Tags='APPLY_MULTI_SHOT'/>");
  network::TItemShurikenOption option;
  option.set_multi_shot_cnt(2);
  network::TItemUltimateShurikenOption ultimate;
  ultimate.set_multi_shot_cnt(2);
  EXPECT_EQ(CountShots(*skill, 1, 0, nullptr, nullptr), 1);
  EXPECT_EQ(CountShots(*skill, 1, 4, &option, nullptr), 1 + 4 + 2);
  EXPECT_EQ(CountShots(*skill, 1, 4, &option, &ultimate), 1 + 4 + 2 + 3);
  EXPECT_EQ(CountShots(*Row<ResourceSkill>("<Skill DefaultItemID='1'/>"), 1, 4, &option, &ultimate), 1);
}

}  // namespace
