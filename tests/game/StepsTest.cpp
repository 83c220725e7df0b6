// What all roads and tests of features rely on.
#include <gmock/gmock.h>

#include <csignal>

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "engine/base/Log.h"
#include "game/autoplay/Copies.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/units.pb.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

const Prepared thirsty("thirsty", [](Account& account) { account.Player().mutable_public_()->set_honor(7); });

network::BuyCashItem BuyTea() {
  network::BuyCashItem request;
  request.set_item_id(tea);
  request.set_cnt(1);
  return request;
}

}  // namespace

TEST(Steps, PlayersArePrepared) {
  struct Case {
    const char *as, *name;
    int level, honor;
  };
  for (auto [as, name, level, honor] : {Case{"new", "", 1, 0}, {"beginner+thirsty", "Wick", 3, 7}}) {
    Session game({.as = as});
    EXPECT_EQ(MyPlayer::Get()->Name(), name);
    EXPECT_EQ(MyPlayer::Get()->Level(), level);
    EXPECT_EQ(MyPlayer::Get()->Public().honor(), honor);
  }
  EXPECT_THAT([] { Session({.as = "vetran"}); }, ThrowsMessage<std::exception>(HasSubstr("veteran")));
}

TEST(Steps, ACopyGoesOnWhileTheServersSave) {
  Session game;
  for (int i = 0; i < 5; i++) {
    Give(ItemIDs::COIN, 1);
    TheServers().accounts.Save();
    EXPECT_THAT(InACopy(60, [] { return std::vector{std::to_string(TheServers().accounts.SaveNow())}; }),
                testing::ElementsAre("1"));
  }
}

TEST(Steps, ACopyThatCrashesIsNoSuccess) {
  Session game;
  auto crash = [] { return std::vector{std::to_string(raise(SIGKILL))}; };
  EXPECT_THAT(InACopy(60, crash), testing::ElementsAre(crashed));
}

TEST(Steps, TheDateIsSetAndSkipped) {
  using namespace std::chrono;
  Session game({.at = "2027-02-28 23:00"});
  EXPECT_EQ(floor<hours>(worldClock.ServerDateTime()), sys_days(2027y / 2 / 28) + 23h);
  SkipTime(oneDay);
  Pass(5);
  EXPECT_EQ(floor<hours>(worldClock.ServerDateTime()), sys_days(2027y / 3 / 1) + 23h);
  EXPECT_TRUE(WorldClient::Get().logined);
}

TEST(Steps, EnglishWordsFindWhatStandsThereInAnotherLanguage) {
  Session game({.language = "Korean"});
  OpenLink("Popup_AutoPotionSettings:0");
  Sees("Popup_AutoPotionSettings/~At 50% health or less");
  EXPECT_EQ(CountShown("Popup_AutoPotionSettings/~At 51% health or less"), 0);
}

// Where everybody stands after a while on a hunting field, and what it has brought.
static std::vector<std::string> Hunt(int seed) {
  Session game({.map = reedBank, .seed = seed});
  for (int i = 0; i < 20; i++) HoldOn("Hud/Attack", 0.5);
  std::vector<std::string> outcome{std::to_string(Owned(ItemIDs::COIN))};
  for (EdgeUnit* monster : TheServers().rooms.FindPlayer(MyPlayer::Get()->ID())->Room().Monsters())
    outcome.push_back(fmt::format("{} with {} at {:.1f} {:.1f}", monster->record->data_id(), monster->record->hp(),
                                  monster->position.x, monster->position.y));
  return outcome;
}

TEST(Steps, TheSameHappensWithTheSameSeed) {
  const auto first = Hunt(1);
  EXPECT_EQ(first, Hunt(1));
  EXPECT_NE(first, Hunt(2));
}

TEST(Steps, RepliesAreRefusedAndLostOnce) {
  Session game;
  const int64_t before = Owned(tea);
  RefuseNext(BuyTea(), StatusCode::NOT_ENOUGH_ITEM);
  EXPECT_EQ(Ask(BuyTea()).status(), StatusCode::NOT_ENOUGH_ITEM);
  EXPECT_EQ(Owned(tea), before);

  LoseNextReply(BuyTea());
  auto reply = WorldClient::Get().Ask<network::BuyCashItem::Result>(BuyTea());
  Pass(replyTimeOut - 1);
  EXPECT_FALSE(reply());
  Pass(1);
  EXPECT_TRUE(reply() && !reply);
  EXPECT_EQ(MyPlayer::Get()->GetItemCount(tea), before + 1);

  EXPECT_TRUE(StatusCode::IsSuccess(Ask(BuyTea()).status()));
  EXPECT_EQ(CountSent(BuyTea()), 3);
}

TEST(Steps, TapsGoThroughTheHitTest) {
  Session game;
  int answer = -1;
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_NO, "More tea?", [&](int given) { answer = given; });
  EXPECT_THAT([] { TapOn("Hud/Menu"); }, ThrowsMessage<std::exception>(HasSubstr("a finger meets")));
  EXPECT_THAT([] { TapOn("Popup_Alert~coffee/Yes"); }, ThrowsMessage<std::exception>(HasSubstr("StepsTest.cpp")));
  TapOn("Popup_Alert~tea/~" + TextOf("Popup_Alert/Yes"));
  EXPECT_EQ(answer, UIPopup::OK);
}

TEST(Steps, APriceIsKeptAlsoWhenAHuntBringsCoinsMeanwhile) {
  Session game({.as = "veteran", .map = reedBank});
  OpenLink("Popup_Stats:0");
  std::function<void()> hunt = [&] {
    Give(MyAccount(), ItemIDs::COIN, 5);
    TheServers().rooms.FindPlayer(MyPlayer::Get()->ID())->Room().After(0.01, hunt);
  };
  hunt();
  const int64_t coins = Owned(ItemIDs::COIN);
  TapOn("Popup_Stats_Cell~Attack/Upgrade");  // it fails when another price is taken than was said
  EXPECT_NE(Owned(ItemIDs::COIN), coins);
}

TEST(Steps, ALoggedErrorIsAFailure) {
  Session game;
  AllowError("spilt");
  LogError("The tea is spilt");
  Pass(0.1);
  LogError("The pot is broken");
  EXPECT_THAT([] { Pass(0.1); }, ThrowsMessage<std::exception>(HasSubstr("broken")));
}

TEST(Steps, CompanyHasAnAccountOfItsOwn) {
  Session game;
  const int64_t mine = Owned(tea);
  Company mina("Mina");
  EXPECT_TRUE(StatusCode::IsSuccess(mina.world.Ask(BuyTea()).status()));
  EXPECT_FALSE(mina.world.Heard<network::CashItemUpdated>().empty());
  EXPECT_EQ(Owned(tea), mine);
}

TEST(Steps, FingersHoldDragAndScroll) {
  Session game({.begin = Begin::InGallery});
  TapOn("Gallery/Presses");
  HoldOn("Gallery_Presses/More", 2);
  EXPECT_GT(std::stoi(TextOf("Gallery_Presses/Sheet/Count#1")), 3);
  const int things = CountShown("Things/ItemCell");
  DragTo("Things/ItemCell#2", "Gallery_Presses/Drop");
  EXPECT_EQ(CountShown("Things/ItemCell"), things - 1);
  TapOn("Gallery_Presses/Close");

  TapOn("Gallery/Lists");
  TapOn("Mail/ListRow~Letter 777");
  Sees("Toast~Letter 777");
}
