// What a hit takes, and what a defeat gives.
#include "RunFixture.h"
#include "net/messages/units.pb.h"

using namespace network;

namespace {

using Fights = RunFixture;

TEST_F(Fights, AHitGoesByCriticalsDefenceAndAdaptiveForce) {
  StartWithMaps(R"(<Map ID="20" Type="MISSION" FieldAdaptiveForce="100" MonsterID="1"/>)",
                {{"Items", R"(<Item ID="-29" Param1="100,1,3" Param2="100,1,0.5" Param3="1"/>)"}});
  Play(20);
  constexpr float attack = 1000;
  const struct {
    float criticalPercent, criticalDamage, defense, adaptiveForce, share;
  } cases[] = {{0, 200, 0, 100, 1}, {100, 200, 0, 100, 3}, {0, 0, 300, 100, 0.25f}, {0, 0, 0, 0, 0.5f}};
  for (auto [criticalPercent, criticalDamage, defense, adaptiveForce, share] : cases) {
    EdgeUnit &me = Player().Unit(), &monster = *Room().Monsters()[0];
    me.stats[size_t(UnitStat::ATTACK)] = attack;
    me.stats[size_t(UnitStat::CRITICAL_PERCENT)] = criticalPercent;
    me.stats[size_t(UnitStat::CRITICAL_DAMAGE_PERCENT)] = criticalDamage;
    me.stats[size_t(UnitStat::ADAPTIVE_FORCE)] = adaptiveForce;
    monster.stats[size_t(UnitStat::DEFENSE)] = defense;
    monster.record->set_hp(10'000);
    Strike(Room(), me, monster, 0, nullptr);
    EXPECT_NEAR(10'000 - monster.record->hp(), attack * share, 0.11f * attack * share) << share;
  }
}

TEST_F(Fights, ASkillCostsItsMana) {
  StartWithMaps("", {{"Skills", R"(<Skill ID="5" MPCost="50"/>)"}});
  const int64_t before = Player().Unit().record->mp();
  edge->Send(Make<PackedUnitPackets>("unit_shot_skills { data_skill_id: 5 }"));
  edge->Next([](auto&) { return false; }, 0.1);
  EXPECT_NEAR(Player().Unit().record->mp(), before - 50, 8) << "some of it comes back each second";
}

TEST_F(Fights, ADefeatPaysMoreWithEachBonus) {
  constexpr int drop = 4, ofFocus = 5;
  StartWithMaps(R"(<Map ID="20" Type="MISSION" MonsterID="7"/>)",
                {{"Units", R"(<Unit ID="7" Bounty="1000" RewardEXP="10"> <DropAddItem ID="4" ProbPercent="25"/>
          <DropAddItem ID="5" Focus="true"/> </Unit>)"},
                 {"Items", R"(<Item ID="4"/> <Item ID="5"/>)"}});
  const struct {
    UnitStat bonus;
    int64_t leastCoins, mostCoins, exp;
  } cases[] = {{UnitStat::HP, 800, 1200, 10},
               {UnitStat::GOLD_PERCENT, 3200, 4800, 10},
               {UnitStat::EXP_PERCENT, 800, 1200, 40},
               {UnitStat::ITEM_DROP_PERCENT, 800, 1200, 10}};
  for (auto [bonus, leastCoins, mostCoins, exp] : cases) {
    SCOPED_TRACE(int(bonus));
    Play(20);
    const int64_t coins = Count(ItemIDs::COIN), experience = Me().Player().private_().exp(), drops = Count(drop);
    for (int i = 0; i < 6; i++) {
      Player().Unit().stats[size_t(bonus)] += 300;
      Defeat(1);
    }
    const int64_t earned = (Count(ItemIDs::COIN) - coins) / 6;
    EXPECT_TRUE(earned >= leastCoins && earned <= mostCoins) << earned;
    EXPECT_EQ(Me().Player().private_().exp() - experience, 6 * exp);
    EXPECT_EQ(Count(drop) - drops == 6, bonus == UnitStat::ITEM_DROP_PERCENT);
  }
  EXPECT_EQ(Count(ofFocus), 0);
  Play(20);
  Me().Player().mutable_game()->set_focus_hunt_timer_started_at(uint32_t(wednesday));
  Defeat(1);
  EXPECT_EQ(Count(ofFocus), 1);
}

}  // namespace
