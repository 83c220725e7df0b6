// What pets bring home, by a few rows.
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "rules/PetNumbers.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/world/pets/PetSlots.h"

using namespace network;

namespace {

using PetServer = WorldFixture;

// Plays short stories of one player, Me(), and the pets in the bag. Each test fills the tables
// with just the rows it needs, gives the pieces, sends requests written as protobuf text, and then
// compares item counts, goal states or the pet's own record. Where a story needs a certain
// fullness, closeness or level, the test writes it straight into the record. Time moves only by
// StopClock, and where the servers must notice it by themselves, the test also waits a little in
// real time.
TEST_F(PetServer, ADispatchConquersItsMapAndBringsARewardForEachUnitOfWorkBeyond) {
  constexpr int moth = 20, crane = 21, ink = 2, higherConquest = 5, conquest = 6;
  // The moth fails map 7 by its grade, 1 against the required 2, though both pets have the same
  // power. Map 8 stands higher than map 7 by its ConquerOrder.
  StartWithTables({{"Items", R"(<Item ID="2"/> <Item ID="-21" Param1="1"/>
      <Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" Grade="1" ConquerPower="10"/>
      <Item ID="21" Type="PET" Tags="UNSTACKABLE_ITEM" Grade="2" ConquerPower="10" MaxConquerSpeed="9"
          ConquerMinCloseness="5" ConquerClosenessPerMinute="1" ConquerRewardCash="0.5"/>)"},
                   {"Maps", R"(<Map ID="7" ConquerOrder="1" ConquerAchievementID="6" RequiredConquerPower="5"
          ConquerPetMinGrade="2" ConquerPetAchievementParam1PerMinute="2"> <ConquerAddItem ID="2"/> </Map>
      <Map ID="8" ConquerOrder="2" ConquerAchievementID="5" RequiredConquerPower="5"/>)"},
                   {"Achievements", R"(<Achievement ID="5"/> <Achievement ID="6" CompleteParam1="6"/>)"}});
  // Map 8 counts as conquered from the start. That makes it the highest, where no dispatch may go,
  // and leaves map 7 below it open.
  AchievementOf(Me(), higherConquest).set_state(GoalState::COMPLETED);
  auto join = [&](int64_t petID, int mapID) {
    return Ask<UseCashItem>("item_id: {} param1: {} param3: {}", petID, PetUse::JOIN_DISPATCH, mapID).status();
  };
  const int64_t weak = GivePiece(moth), able = GivePiece(crane);
  EXPECT_EQ(join(weak, 7), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(join(able, 8), StatusCode::CANNOT_DO_NOW) << "it is the highest";
  EXPECT_EQ(join(able, 7), StatusCode::SUCCESS);
  // Refers to the pet's whole option inside the player's record, so a change here is what the next
  // request finds.
  auto& closeness = *Me().FindItem(able)->mutable_option()->mutable_pet_option();
  // ConquerMinCloseness is 5, so a closeness of 4 keeps the pet at home and 25 lets it go.
  for (auto [now, may] : {std::pair(4, false), {25, true}}) {
    closeness.set_closeness(now);
    EXPECT_EQ(Ask<StartStopPetConquers>("idx: 0 start: true").status() == StatusCode::SUCCESS, may) << now;
  }
  const int64_t rubies = Count(ItemIDs::RUBY);
  // One second more than ten minutes, so that ten whole minutes have passed beyond doubt.
  StopClock(wednesday + 10 * 60 + 1);
  Ask<StartStopPetConquers>("idx: 0 stop: true");
  EXPECT_EQ(StateOfGoal(Me(), conquest), GoalState::COMPLETED);
  // Power 10 against the required 5 does 2 units of work a minute, under the highest speed of 9,
  // so ten minutes make 20. The conquest needs 6 points at 2 each and takes 3 units; the other 17
  // bring one ink each. The rubies go by time: 10 minutes at 0.5 make 5.
  EXPECT_EQ(std::pair(Count(ink), Count(ItemIDs::RUBY) - rubies), std::pair(10L * 2 - 3, 5L));
}

TEST_F(PetServer, OneThatIsCalledOutGetsHungryAndAsLongAsItIsNotFond) {
  constexpr int moth = 20;
  StartWithTables({{"Items", R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" MaxFullness="3" MaxCloseness="20"/>)"},
                   {"GameData", R"(<Int Key="PetHungerSeconds">60</Int>)"}});
  const int64_t id = GivePiece(moth);
  CallOut(Me(), *Me().FindItem(id), -1);
  auto& state = *Me().FindItem(id)->mutable_option()->mutable_pet_option();
  EXPECT_EQ(std::pair(state.fullness(), state.closeness()), std::pair(3, 10)) << "new to its owner";
  double now = wednesday;
  // Each 60 seconds eat one fullness and add one closeness while there is any. After one minute 3
  // becomes 2 and 10 becomes 11. The next five minutes find only 2 left, so closeness ends at 13,
  // and an empty pet then stays as it is.
  for (auto [minutes, fullness, closeness] : {std::tuple(1, 2, 11), {5, 0, 13}, {5, 0, 13}}) {
    StopClock(now += minutes * 60);
    // Nobody asks for anything here: the servers must notice the new time themselves, and get a
    // good second of real time for it.
    world->Next([](auto&) { return false; }, 1.1);  // seconds
    EXPECT_EQ(std::pair(state.fullness(), state.closeness()), std::pair(fullness, closeness));
  }
  // Filled again, the pet has something to eat, so only MaxCloseness can be what holds the
  // closeness at 20.
  state.set_fullness(3);
  state.set_closeness(20);
  StopClock(now + 60);
  world->Next([](auto&) { return false; }, 1.1);
  EXPECT_EQ(state.closeness(), 20) << "it cannot be fonder";
}

TEST_F(PetServer, FoodThatDoesNoGoodIsKept) {
  constexpr int moth = 20, dumpling = 30, book = 31;
  // The moth names item 40 as the source of its experience. The book is item 31, so it does not
  // count although it has AddPetEXP.
  StartWith(R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" MaxLevel="9" MaxFullness="3" AddEXPSourceItemID="40"/>
    <Item ID="30" Type="POTION" Tags="PET_ITEM" AddPetFullness="2"/> <Item ID="31" Type="POTION" Tags="PET_ITEM" AddPetEXP="5"/>)");
  const int64_t id = GivePiece(moth);
  // Gives one more piece of the food on each call, so what is left at the end tells how many were
  // eaten.
  auto eats = [&](int food) {
    Give(Me(), food);
    return Ask<UseCashItem>("item_id: {} target_item_id: {}", RecordOf(Me(), food).id(), id).status() ==
           StatusCode::SUCCESS;
  };
  EXPECT_FALSE(eats(dumpling)) << "it is full";
  EXPECT_FALSE(eats(book)) << "it learns only from others of its kind";
  Me().FindItem(id)->mutable_option()->mutable_pet_option()->set_fullness(0);
  EXPECT_TRUE(eats(dumpling));
  // Two dumplings were given and one eaten; the only book was refused. A refusal must not use up
  // the food.
  EXPECT_EQ(std::pair(Count(dumpling), Count(book)), std::pair(1L, 1L));
}

TEST_F(PetServer, SoManyKindsOfAGradeBringItsBonus) {
  constexpr int bonus = 2, ofFirstGrade = 11, ofSecondGrade = 12;
  StartWith(
      R"(<Item ID="2" Tags="STAT_PET_COLLECTION"/> <Item ID="20" Type="PET" Grade="1"/>
      <Item ID="21" Type="PET" Grade="1"/> <Item ID="22" Type="PET" Grade="2"/>)",
      R"(<Achievement ID="1" Tags="ACH_GOT_ITEM" Param1="20"/> <Achievement ID="2" Tags="ACH_GOT_ITEM" Param1="21"/>
      <Achievement ID="3" Tags="ACH_GOT_ITEM" Param1="22"/>
      <Achievement ID="11" Tags="ACH_GOT_NEW_PET" Param1="1" CompleteParam1="2"> <AddItem ID="2"/> </Achievement>
      <Achievement ID="12" Tags="ACH_GOT_NEW_PET" Param1="2" CompleteParam1="2"> <AddItem ID="2"/> </Achievement>)");
  // Pet 20 is the first kind of grade 1, and 22 is of grade 2 and counts for the other goal. Pet
  // 21 is the second kind of grade 1 and completes that goal. Its bonus comes at once, without a
  // request for the reward.
  for (auto [pet, bonuses] : {std::pair(20, 0), {22, 0}, {21, 1}}) {
    Give(Me(), pet);
    EXPECT_EQ(Count(bonus), bonuses) << pet;
  }
  EXPECT_EQ(StateOfGoal(Me(), ofFirstGrade), GoalState::GOT_REWARD);
  EXPECT_EQ(StateOfGoal(Me(), ofSecondGrade), GoalState::DOING);
}

TEST_F(PetServer, GrowsOnItsKinToItsHighestLevelAndIsThenPromoted) {
  constexpr int moth = 20, stranger = 21, silkMoth = 22, promotion = 50;
  // Kinship goes by ParentID: 20 and 22 belong together, 21 stands alone. One spare moth brings 10
  // experience, just what a level requires, and level 2 is the highest.
  StartWith(
      R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" ParentID="20" MaxLevel="2" RequiredEXP="10" MergeEXP="10"
      RecipeID="50"/> <Item ID="21" Type="PET" Tags="UNSTACKABLE_ITEM" ParentID="21" MergeEXP="10"/>
    <Item ID="22" Type="PET" Tags="UNSTACKABLE_ITEM" ParentID="20"/>
    <Item ID="50" Type="RECIPE"> <MaterialItem ID="20" Primary="true"/> <AddItem ID="22"/> </Item>)");
  const int64_t own = GivePiece(moth);
  auto growsOn = [&](int kind) {
    const int64_t spare = GivePiece(kind);
    return Ask<LevelUpItem>("item_id: {} selected_item_ids: {}", own, spare).status() == StatusCode::SUCCESS;
  };
  auto isPromoted = [&] {
    return Ask<CreateItem>("item_data_id: {} cnt: 1 selected_item_ids: {}", promotion, own).status() ==
           StatusCode::SUCCESS;
  };
  EXPECT_FALSE(growsOn(stranger));
  // Still at level 1, the pet is not ready for its promotion.
  EXPECT_FALSE(isPromoted());
  EXPECT_TRUE(growsOn(moth));
  EXPECT_FALSE(growsOn(moth)) << "it has its highest level";
  EXPECT_TRUE(isPromoted());
  // Of three moths one was eaten and one was promoted. The third and the stranger are still there
  // because refused requests take nothing.
  EXPECT_EQ(std::tuple(Count(moth), Count(stranger), Count(silkMoth)), std::tuple(1, 1, 1));
}

TEST_F(PetServer, HoldsAWeaponThatNobodyElseHasInHandAndIsNotTooGoodForIt) {
  constexpr int fox = 20, sling = 30, star = 31, inHand = 0;
  // The fox may hold weapons up to grade 1, which allows the sling and rules out the star.
  StartWith(R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM,COMBAT" MaxEquipGrade="1"/>
    <Item ID="30" Type="WEAPON" Grade="1"/> <Item ID="31" Type="WEAPON" Grade="2"/>)");
  const int64_t pet = GivePiece(fox);
  for (int weapon : {sling, star}) Give(Me(), weapon);
  auto give = [&](int weapon) {
    return Ask<UseCashItem>("item_id: {} param1: {} param2: {}", pet, PetUse::WEAPON, weapon).status();
  };
  auto take = [&] { return Ask<UseCashItem>("item_id: {}", RecordOf(Me(), sling).id()).status(); };
  EXPECT_EQ(give(star), StatusCode::BAD_REQUEST);
  EXPECT_EQ(give(sling), StatusCode::SUCCESS);
  // While the pet holds the sling, its owner cannot take it.
  EXPECT_EQ(take(), StatusCode::CANNOT_DO_NOW);
  // A weapon of 0 empties the pet's hands, which the owner's success on the next line proves.
  give(inHand);
  EXPECT_EQ(take(), StatusCode::SUCCESS);
  // The rule holds in the other direction too: what the owner has in hand cannot go to the pet.
  EXPECT_EQ(give(sling), StatusCode::FAILED_EQUIPPED);
}

TEST_F(PetServer, LearnsOnlyWhatIsMeantForItAndSupportsMoreWithItsLevel) {
  constexpr int moth = 20, scroll = 60, otherScroll = 61;
  StartWith(
      R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" MaxFullness="9"> <EquipAddStat Key="HP">10,50</EquipAddStat>
    </Item> <Item ID="60" Type="RECIPE" Tags="ADD_PET_SKILL" DefaultSkillID="7" TargetItemID="20"/>
    <Item ID="61" Type="RECIPE" Tags="ADD_PET_SKILL" DefaultSkillID="8" TargetItemID="21"/>)");
  const int64_t id = GivePiece(moth);
  // The scroll's TargetItemID is the moth, while the other scroll is meant for item 21 and must be
  // refused.
  for (auto [recipe, status] : {std::pair(scroll, StatusCode::SUCCESS), {otherScroll, StatusCode::BAD_REQUEST}})
    EXPECT_EQ(Ask<CreateItem>("item_data_id: {} cnt: 1 target_item_id: {}", recipe, id).status(), status);
  // Taken before the pet is called out, as the measure for what it adds.
  const float alone = StatsOf(Me())[size_t(UnitStat::HP)];
  // The stat's list is read by level: 10 at level 1 and 50 at level 2. The second replaces the
  // first, so the total is 50 above the owner's own and not 60.
  for (auto [level, more] : {std::pair(1, 10), {2, 50}}) {
    Me().FindItem(id)->set_level(level);
    CallOut(Me(), *Me().FindItem(id), -1);
    EXPECT_EQ(StatsOf(Me())[size_t(UnitStat::HP)], alone + float(more));
  }
}

}  // namespace
