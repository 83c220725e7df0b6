#include "server/Subjects.h"

#include <gmock/gmock.h>

#include <optional>

#include "../engine/TestTools.h"
#include "Visitor.h"
#include "net/messages/account.pb.h"
#include "net/messages/players.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

namespace {

using testing::ElementsAre;

constexpr double day = 86'400, sundayNoon = 1'748'779'200;  // 1 June 2025

std::vector<std::string> heard;

const OnNewAccount onNewAccount{[](Account&) { heard.push_back("new"); }};
const OnSignIn onSignIn{[](Account&) { heard.push_back("in"); }};
const OnSignOut onSignOut{[](Account&) { heard.push_back("out"); }};
const OnNewDay onNewDay{[](Account&, const NewDay& one) {
  heard.push_back(std::to_string(one.date) + " +" + std::to_string(one.daysSince) + (one.isNewWeek ? " week" : "") +
                  (one.isNewMonth ? " month" : ""));
}};

struct Subjects : testing::Test {
  Subjects() {
    StopClock(sundayNoon);
    Restart();
  }
  void Restart() {
    servers.reset();
    servers.emplace(ServerOptions{.folder = folder.path});
    heard.clear();
  }
  Account& SignIn() {
    network::Login request;
    request.set_sns_id("somebody");
    Visitor& visitor = visitors.emplace_back(*servers, servers->options.worldPort);
    return *servers->accounts.Find(visitor.Ask<network::LoginResult>(request).player().id());
  }

  TempFolder folder;
  std::optional<LocalServers> servers;
  std::list<Visitor> visitors;
};

TEST_F(Subjects, HearOfEachDayOnce) {
  SignIn();
  SignIn();
  StopClock(sundayNoon + day);
  for (int second = 0; second < 4; second++) {
    StopClock(sundayNoon + day + second);
    servers->Turn();
  }
  EXPECT_THAT(heard, ElementsAre("new", "20250601 +0 week month", "in", "out", "in", "20250602 +1 week"));

  Restart();
  SignIn();
  EXPECT_THAT(heard, ElementsAre("in"));

  Restart();
  StopClock(sundayNoon + 4 * day);
  SignIn();
  EXPECT_THAT(heard, ElementsAre("20250605 +3", "in"));
}

TEST_F(Subjects, FindWhatTheyKeptAfterRestarts) {
  constexpr int64_t large = (int64_t(1) << 60) + 1;
  Account& account = SignIn();
  int64_t id = account.Player().id();
  account.Kept<network::TItem>().set_id(large);
  account.Kept<network::TItem>().set_count(2'000'000'000);
  servers->accounts.Shared<network::TItem>().set_id(7);
  Restart();
  servers->accounts.Find(id)->Kept<network::TAchievement>().set_id(3);  // while it is away, and the rest lies unread
  Restart();
  Account& again = *servers->accounts.Find(id);
  EXPECT_EQ(again.Kept<network::TItem>().id(), large);
  EXPECT_EQ(again.Kept<network::TItem>().count(), 2'000'000'000);
  EXPECT_EQ(again.Kept<network::TAchievement>().id(), 3);
  EXPECT_EQ(servers->accounts.Shared<network::TItem>().id(), 7);
}

void GreetAgain(WorldPlayer&, const network::Hello&) {}

TEST(Handlers, ASecondOneStopsTheProgram) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(Handlers{GreetAgain}, testing::ExitedWithCode(1), "Hello: .*SignIn.cpp:.* and .*SubjectsTest.cpp:");
}

}  // namespace
