// What pets bring home, by a few rows.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "rules/PetNumbers.h"
#include "server/model/Goals.h"

using namespace network;

namespace {

using PetServer = WorldFixture;

TEST_F(PetServer, ADispatchConquersItsMapAndBringsARewardForEachUnitOfWorkBeyond) {
  constexpr int moth = 20, crane = 21, ink = 2, higherConquest = 5, conquest = 6;
  StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="-21" Param1="1"/>
      <Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" Grade="1" ConquerPower="10"/>
      <Item ID="21" Type="PET" Tags="UNSTACKABLE_ITEM" Grade="2" ConquerPower="10" MaxConquerSpeed="9"
          ConquerMinCloseness="5" ConquerClosenessPerMinute="1" ConquerRewardCash="0.5"/>)"},
                   {"Maps", R"(<Map ID="7" ConquerOrder="1" ConquerAchievementID="6" RequiredConquerPower="5"
          ConquerPetMinGrade="2" ConquerPetAchievementParam1PerMinute="2"> <ConquerAddItem ID="2"/> </Map>
      <Map ID="8" ConquerOrder="2" ConquerAchievementID="5" RequiredConquerPower="5"/>)"},
                   {"Achievements", R"(<Achievement ID="5"/> <Achievement ID="6" CompleteParam1="6"/>)"}});
  AchievementOf(Me(), higherConquest).set_state(GoalState::COMPLETED);
  auto join = [&](int64_t petID, int mapID) {
    return Ask<UseCashItem>("item_id: {} param1: {} param3: {}", petID, PetUse::JOIN_DISPATCH, mapID).status();
  };
  const int64_t weak = GivePiece(moth), able = GivePiece(crane);
  EXPECT_EQ(join(weak, 7), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(join(able, 8), StatusCode::CANNOT_DO_NOW) << "it is the highest";
  EXPECT_EQ(join(able, 7), StatusCode::SUCCESS);
  auto& closeness = *Me().FindItem(able)->mutable_option()->mutable_pet_option();
  for (auto [now, may] : {std::pair(4, false), {25, true}}) {
    closeness.set_closeness(now);
    EXPECT_EQ(Ask<StartStopPetConquers>("idx: 0 start: true").status() == StatusCode::SUCCESS, may) << now;
  }
  const int64_t rubies = Count(ItemIDs::RUBY);
  StopClock(wednesday + 10 * 60 + 1);
  Ask<StartStopPetConquers>("idx: 0 stop: true");
  EXPECT_EQ(StateOfGoal(Me(), conquest), GoalState::COMPLETED);
  EXPECT_EQ(std::pair(Count(ink), Count(ItemIDs::RUBY) - rubies), std::pair(10L * 2 - 3, 5L));
}

}  // namespace
