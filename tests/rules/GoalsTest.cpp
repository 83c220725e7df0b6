#include "rules/Goals.h"

#include "Someone.h"
#include "data/ResourceAchievement.h"
#include "rules/Periods.h"

namespace {

using State = ResourceAchievement::State;

TEST(Goals, PayOnceTheyAreDoneAndShowOnceThoseBeforeThemArePaid) {
  const struct {
    const char* attributes;
    int state, before;
    bool mayClaim, isOnShow;
  } cases[] = {{"", State::DOING, State::DOING, false, false},
               {"", State::COMPLETED, State::DOING, true, true},
               {"", State::GOT_REWARD, State::DOING, false, false},
               {"ParentID='1'", State::COMPLETED, State::COMPLETED, true, false},
               {"ParentID='1'", State::COMPLETED, State::GOT_REWARD, true, true},
               {"ClientParentID='1'", State::COMPLETED, State::COMPLETED, true, false}};
  for (auto& [attributes, state, before, mayClaim, isOnShow] : cases) {
    Someone me;
    me.goals[1].set_state(before);
    me.goals[2].set_state(state);
    auto goal = Row<ResourceAchievement>("<Achievement ID='2' " + std::string(attributes) + "/>");
    EXPECT_EQ(bool(MayClaim(me, *goal)), mayClaim) << attributes << " " << state;
    EXPECT_EQ(CanNotice(me, *goal), isOnShow) << attributes << " " << state;
  }
}

TEST(Goals, AreForWhoIsWithinAllTheirLevels) {
  Someone me;
  me.player.mutable_public_()->set_level(20);
  me.player.mutable_public_()->set_world_level(2);
  me.player.mutable_public_()->set_realm_level(5);
  for (auto [attributes, isForMe] : {std::pair("", true),
                                     {"MinLevel='20' MaxWorldLevel='2' MinRealmLevel='5'", true},
                                     {"MaxLevel='19'", false},
                                     {"MinWorldLevel='3'", false},
                                     {"MaxWorldLevel='1'", false},
                                     {"MinRealmLevel='6'", false}}) {
    auto goal = Row<ResourceAchievement>("<Achievement ID='2' " + std::string(attributes) + "/>");
    EXPECT_EQ(IsForLevelOf(me, *goal), isForMe) << attributes;
  }
}

TEST(Periods, BeginAnewByTheirNumber) {
  const DateTime sunday = std::chrono::sys_days(std::chrono::year(2025) / 3 / 30);
  Someone me;
  me.Own(7).set_param2(3);
  for (auto [period, isSameTheNextDay] :
       {std::pair(Period::EVER, true), {Period::DAY, false}, {Period::WEEK, false}, {Period::MONTH, true}}) {
    me.Own(7).set_param1(NumberOf(period, sunday));
    EXPECT_EQ(CountedIn(period, me, 7, sunday), 3);
    EXPECT_EQ(CountedIn(period, me, 7, sunday + std::chrono::days(1)), isSameTheNextDay ? 3 : 0) << int(period);
  }
  EXPECT_EQ(CountedIn(Period::DAY, me, 8, sunday), 0);
}

}  // namespace
