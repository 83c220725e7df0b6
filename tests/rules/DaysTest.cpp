// What depends on the day and on how often something was done: missions, attendance, tickets.
#include "../data/Rows.h"
#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "rules/Attendance.h"
#include "rules/Maps.h"
#include "rules/Missions.h"

namespace {

constexpr DateTime wednesday = std::chrono::sys_days(std::chrono::year(2026) / 6 / 17);
using State = ResourceAchievement::State;

TEST(Attendance, IsForOneGiftADayWhileTheSheetRuns) {
  const std::string gifts = "><AddItemGroup ID='1'/><AddItemGroup ID='2'/></Item>";
  const struct {
    const char* sheet;
    int taken, lastOn;
    bool may;
  } cases[] = {{"<Item ID='5' InitialOpen='true'", 1, 20260616, true},
               {"<Item ID='5' InitialOpen='true'", 1, 20260617, false},
               {"<Item ID='5' InitialOpen='true'", 2, 20260616, false},
               {"<Item ID='5' InitialOpen='false'", 0, 0, false},
               {"<Item ID='5' InitialOpen='true' StartAt='2026-06-18'", 0, 0, false},
               {"<Item ID='5' InitialOpen='true' UntilAt='2026-06-16'", 0, 0, false}};
  for (auto& [sheet, taken, lastOn, may] : cases) {
    Someone me;
    me.Own(5).set_param1(taken);
    me.Own(5).set_param2(lastOn);
    EXPECT_EQ(bool(MayAttend(me, *Row<ResourceItem>(sheet + gifts), wednesday)), may) << sheet << taken << lastOn;
  }
}

TEST(Missions, RunOneADay) {
  LoadTables({{"Items", R"(<Item ID="10" Tags="WEAPON_MASTER" Grade="1"/>
                  <Item ID="11" Tags="BONUS_MISSION_DAILY_LIMIT" BonusMissionCount="2"/>)"},
              {"Achievements", R"(<Achievement ID="1" Type="MISSION_DAILY"/> <Achievement ID="2" Type="MISSION_DAILY"/>
                  <Achievement ID="3" Type="MISSION_PROMOTE"/>)"},
              {"GameData", R"(<IntArray Key="MissionDailyLimit">3,5</IntArray>)"}});
  const struct {
    int mission, otherDaily, mastery;
    uint32_t waitsUntil;
    std::string reason;
  } cases[] = {{1, State::READY, 0, 0, ""},
               {1, State::DOING, 0, 0, "Refusal_MissionRuns"},
               {1, State::COMPLETED, 0, 0, "Refusal_MissionRuns"},
               {1, State::READY, 0, 4'000'000'000, "Refusal_MissionWait"},
               {3, State::DOING, 1, 4'000'000'000, ""}};
  for (auto& [mission, otherDaily, mastery, waitsUntil, reason] : cases) {
    Someone me;
    for (int id : {1, 3}) me.goals[id].set_state(State::READY);
    me.goals[2].set_state(otherDaily);
    me.Own(10).set_level(mastery);
    me.Own(ItemIDs::MISSION_DAILY_LIMIT).set_until_at(waitsUntil);
    const Verdict may = MayStart(me, *ResourceAchievement::Get(mission), wednesday);
    EXPECT_EQ(may.textKey, reason) << mission << otherDaily;
    EXPECT_EQ(bool(may), reason.empty());
    EXPECT_EQ(DailyMissionsADay(me), 3);
    me.Own(11).set_count(1);
    EXPECT_EQ(DailyMissionsADay(me), 5);
  }
}

TEST(Tickets, ComeBackUpToTheirLimit) {
  const auto ticket = Row<ResourceItem>("<Item RegenPeriod='60'/>");
  for (auto [held, more] : {std::pair(0, 3), {4, 2}, {6, 0}, {9, 0}})
    EXPECT_EQ(GetRegenerated(*ticket, 200, held, 6), more) << held;
}

TEST(Maps, CostLessTowardsTheEndOfTheWeekAndPayMoreOnTheirDay) {
  const auto world = Row<ResourceMap>("<Map RequiredTicketCnt='2' RequiredTicketCntPerSecond='0.001'/>");
  EXPECT_EQ(GetRequireTicketCount(*world, wednesday), 2 + 432);
  EXPECT_EQ(GetRequireTicketCount(*world, wednesday + std::chrono::days(4)), 2 + 86);
  LoadTables({{"GameData", R"(<IntArray Key="BonusMapRewardEventIDs">0,0,5,0,0,0,0</IntArray>
                              <IntArray Key="BonusMapRewardMultipliers">1,1,3,1,1,1,1</IntArray>)"}});
  EXPECT_EQ(GetRewardMultiplier(*Row<ResourceMap>("<Map EventID='4,5'/>"), wednesday), 3);
  EXPECT_EQ(GetRewardMultiplier(*Row<ResourceMap>("<Map EventID='4,5'/>"), wednesday + std::chrono::days(1)), 1);
  EXPECT_EQ(GetRewardMultiplier(*Row<ResourceMap>("<Map EventID='4'/>"), wednesday), 1);
}

}  // namespace
