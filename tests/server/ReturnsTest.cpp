// Who comes back finds everything as it was, also after a new version.
#include <atomic>
#include <future>
#include <thread>

#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/progress.pb.h"
#include "rules/StatGrowth.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "server/model/Scores.h"
#include "server/model/model.pb.h"
#include "server/world/account/Residents.h"
#include "server/world/pets/PetSlots.h"

using namespace network;

namespace {

using Returns = WorldFixture;

TEST_F(Returns, OneFolderIsForOneProgram) {  // two would write over each other's accounts
  Restart();
  EXPECT_THROW(LocalServers(ServerOptions{.folder = folder.path}), std::runtime_error);
}

// As ./play does that is started again at once
TEST_F(Returns, TheNextProgramWaitsForTheLastSave) {
  Restart();
  for (int i = 0; i < 100; i++) servers->accounts.Create(std::to_string(i), 1);  // so that it takes a while
  std::atomic<bool> isWaiting = false;
  auto isStillOpen = std::async(std::launch::async, [&] {
    for (OutputFile lock(folder / "lock", 0); !lock.Lock();) isWaiting = true;
    return std::filesystem::exists(folder / "accounts.db-wal");
  });
  while (!isWaiting) std::this_thread::yield();
  servers.reset();
  EXPECT_FALSE(isStillOpen.get());
}

TEST_F(Returns, ANewDayIsKeptWholeOrNotAtAll) {
  StartWith(R"(<Item ID="2"/> <Item ID="7" Type="RANKING" Tags="DAILY" RankingID="555">
      <AddItemGroup ID="1"> <AddItem ID="2"/> </AddItemGroup> </Item>)");
  Account& winner = servers->accounts.Create("winner", 1);
  AddScore(winner, 555, 1);
  auto pass = [&](double seconds) { world->Next([](auto&) { return false; }, seconds); };
  servers->options.pingSeconds = 1000;  // until then all is saved together
  pass(3);
  StopClock(wednesday + day);
  pass(2);
  ASSERT_EQ(winner.Kept<TMailbox>().mails_size(), 1);
  Ask<Signup>("name: 'Somebody'");  // is stored at once, and then the servers are killed
  Accounts found(folder.path);
  EXPECT_EQ(found.Find(winner.Player().id())->Kept<TMailbox>().mails_size(), 1);
}

TEST_F(Returns, AClientThatRanOnHearsOfNewTables) {
  StartWithTables({{"GameData", R"(<Int Key="Version">2</Int>)"}});
  for (auto [version, isFromTitle, isIn] :
       {std::tuple(2, false, true), {1, false, false}, {1, true, true}}) {  // the title has the newest
    Visitor client(*servers, servers->options.worldPort);
    if (isFromTitle) client.Ask<Hello::Result>(Hello());
    const auto reply = client.Ask<LoginResult>(Make<Login>(fmt::format("sns_id: 'other' asset_version: {}", version)));
    EXPECT_EQ(reply.status() == StatusCode::SUCCESS, isIn) << version << isFromTitle;
  }
}

TEST_F(Returns, APromotionThatHasLostItsLastStepIsDone) {
  constexpr int promotion = 1, done = 2, undone = 3;
  auto startWithSteps = [&](const std::string& steps) {
    StartWith("", R"(<Achievement ID="1" Type="MISSION_PROMOTE" Grade="1" SubIDs=")" + steps + R"("/>
        <Achievement ID="2" Type="MISSION_SUB" MainID="1"/> <Achievement ID="3" Type="MISSION_SUB" MainID="1"/>
        <Achievement ID="4" Type="MISSION_SUB" MainID="1"/>)");
  };
  startWithSteps("2,3,4");
  Ask<StartAchievement>("id: {}", promotion);
  AdvanceGoal(Me(), *ResourceAchievement::Get(done));
  startWithSteps("2,3");
  EXPECT_EQ(StateOfGoal(Me(), promotion), GoalState::DOING);
  startWithSteps("3");
  EXPECT_EQ(StateOfGoal(Me(), promotion), GoalState::DOING) << "its step is not the one that was done";
  AdvanceGoal(Me(), *ResourceAchievement::Get(undone));
  EXPECT_EQ(StateOfGoal(Me(), promotion), GoalState::COMPLETED);
  AchievementOf(Me(), promotion).set_state(GoalState::DOING);
  startWithSteps("2,3");
  EXPECT_EQ(StateOfGoal(Me(), promotion), GoalState::COMPLETED);
}

TEST_F(Returns, ResidentsOfOlderSavesAreTrained) {
  StartWithContent();
  auto training = [&] {
    int levels = 0;
    for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT))
      levels += stat->group == StatFamily::GOLD ? RecordOf(*Residents(*servers).back(), stat->id).level() : 0;
    return levels;
  };
  const int before = training();
  EXPECT_GT(before, 200);
  Restart();
  EXPECT_EQ(training(), before);
  for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT))
    RecordOf(*Residents(*servers).back(), stat->id).clear_level();
  Restart();
  EXPECT_GT(training(), 200);
}

TEST_F(Returns, PetsGrowFondOfShortVisits) {
  constexpr int moth = 20;
  StartWithTables({{"Items", R"(<Item ID="20" Type="PET" Tags="UNSTACKABLE_ITEM" MaxFullness="9" MaxCloseness="20"/>)"},
                   {"GameData", R"(<Int Key="PetHungerSeconds">60</Int>)"}});
  const int64_t id = GivePiece(moth);
  CallOut(Me(), *Me().FindItem(id), -1);
  double now = wednesday;
  for (int closeness : {10, 10, 11}) {
    StopClock(now += 25);
    world->Next([](auto&) { return false; }, 1.1);  // seconds
    EXPECT_EQ(Me().FindItem(id)->option().pet_option().closeness(), closeness);
    world.reset();
    servers->Turn();
    StopClock(now += 3600);
    Restart();
  }
}

TEST_F(Returns, TheBookHearsAtOnceOfPiecesAndOfLevelsThatWereHandedDown) {
  constexpr int owned = 5, levelThree = 6;
  StartWith(R"(<Item ID="2"/> <Item ID="1" Type="GEAR" Tags="UNSTACKABLE_ITEM" MaxLevel="9" InheritOptionItemID="2"
      InheritOptionCount="1"/> <Item ID="3" Type="GEAR" Tags="UNSTACKABLE_ITEM" MaxLevel="9" InheritOptionItemID="2"
      InheritOptionCount="1" Wiki="true" AchievementIDs="5,6"/>)",
            R"(<Achievement ID="5"/> <Achievement ID="6" Tags="ACH_LEVEL_UP_ITEM_CONDITION" Param1="3"
      CompleteParam1="3"/>)");
  const int64_t source = GivePiece(1), target = GivePiece(3);
  EXPECT_EQ(StateOfGoal(Me(), owned), GoalState::COMPLETED);
  Me().FindItem(source)->set_level(3);
  Give(Me(), 2);
  Ask<InheritOptionItem>("source_item_id: {} target_item_id: {}", source, target);
  EXPECT_EQ(StateOfGoal(Me(), levelThree), GoalState::COMPLETED);
}

TEST_F(Returns, WhoWasAwayHasNotRested) {
  constexpr int square = 10000, reward = 2;
  StartWithTables(
      {{"Items", R"(<Item ID="2"/>)"},
       {"Maps", R"(<Map ID="10000" Mode="1" Type="LOBBY" Tags="AFK_REWARD" ConquerAchievementID="5" ConquerOrder="2">
                        <AfkAddItem ID="2" Count="10"/> </Map>)"},
       {"Achievements", R"(<Achievement ID="5"/>)"}});
  auto pass = [&](double seconds) { world->Next([](auto&) { return false; }, seconds); };
  AchievementOf(Me(), 5).set_state(GoalState::COMPLETED);
  Me().Player().mutable_public_()->set_current_map_id(square);
  pass(2);
  StopClock(wednesday + 7200);
  Restart();
  pass(2);
  EXPECT_EQ(Count(reward), 0);
}

TEST_F(Returns, TheFirstDayHasItsGiftWithoutANewSignIn) {
  constexpr int sheet = 1;
  StartWithTables(
      {{"Items", R"(<Item ID="1" Type="ATTENDANCE" MinLevel="2"> <AddItemGroup ID="1" Level="1"/> </Item>)"},
       {"GameData", R"(<LongArray Key="EXPs">10,10,10</LongArray>)"}});
  Give(Me(), ItemIDs::EXP, 10);
  EXPECT_EQ(Count(sheet), 0) << "where it would cover a hunt";
  const auto edge = EnterTown();
  edge->Await<WelcomeField>();
  Ask<GetNotices>("");  // as on every arrival
  EXPECT_EQ(Count(sheet), 1);
}

}  // namespace
