// A phone on a train: what the player does counts, shows soon and is done once, however slow the line is.
#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "engine/input/PushInput.h"
#include "game/tour/PetSteps.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "prefs/PetAutoFeedType.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SamplePets;
using namespace SampleWorld;

namespace {

constexpr int steadyHand = 1001, firstLight = 1804101, starSand = 1800001;
const Outset onTheTrain{.line = {.delay = 0.3}};

int LevelOf(int dataID) { return RecordOf(MyAccount(), dataID).level(); }

void TapQuickly(const std::string& path, int times) {
  const Vec2 place = Sees(path).GlobalRect().Center();
  Pass(0.5);
  for (int tap = 0; tap < times; tap++) {
    PushTap(place);
    Pass(0.25);
  }
}

TEST(SlowLine, AButtonIsOffUntilTheReply) {
  Session game(onTheTrain);
  Give(ItemIDs::COIN, 1'000'000);
  Give(starSand, 1000);
  Give(pinwheel, 500);
  const struct {
    int dataID;
    std::string link, button;
  } cases[] = {{steadyHand, "Popup_Stats:0", "Popup_Stats_Cell~Attack/Upgrade"},
               {firstLight, "Popup_Stats:2", "WorldStats/LevelUp"},
               {pinwheel, "Popup_WeaponInfo:" + std::to_string(pinwheel), "Growth/LevelUp"}};
  for (auto& one : cases) {
    RecordOf(MyAccount(), one.dataID).set_level(1);
    MyAccount().Tell();
    Pass(1);
    OpenLink(one.link);
    if (CountShown("WorldStats/LeftArrow") > 0) TapOn("WorldStats/LeftArrow");  // to the first ring
    TapQuickly(one.button, 2);
    Pass(2);
    EXPECT_EQ(LevelOf(one.dataID), 2) << one.link;
    TapOn(one.button);
    EXPECT_EQ(LevelOf(one.dataID), 3) << one.link;
    CloseScreens();
  }
}

TEST(SlowLine, TheClanComesAfterItsGoods) {
  Session game({.as = "veteran+clanMaster", .line = onTheTrain.line});
  Pass(6);  // these are asked for only every five seconds
  GameManager::Get().ShowPopup("Popup_Clan");
  Pass(1.9);  // four ways take 1.6 s at most
  EXPECT_GT(CountShown("Popup_Clan/Attendance"), 0);
  EXPECT_EQ(CountShown("Popup_Loading"), 0);
}

TEST(SlowLine, TheFieldHearsOfWhatWasRaisedOnAClosedScreen) {
  Session game({.as = "veteran+clanMaster", .line = onTheTrain.line});
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Stats");
  TapOn("Tiers/Cell#7");  // the long table
  Pass(2);
  const int before = CountSent(network::LoginEdge());
  TapQuickly("Popup_ClanStatInfo/LevelUp", 1);
  GameManager::Get().GetPopup("Popup_ClanStatInfo")->Hide();
  Pass(2);
  EXPECT_EQ(CountSent(network::LoginEdge()), before + 1);
}

TEST(SlowLine, NobodyEatsTwice) {
  Session game({.line = {.delay = 0.5}});
  gameSettings.petAutoFeedItem.Set(riceBall);
  gameSettings.petAutoFeed.Set(PetAutoFeedType::FEED_AT_80);
  const int fed = CountSent(network::UseCashItem());
  StateOf(pip).set_fullness(79);
  MyAccount().Tell();
  Pass(8);
  EXPECT_EQ(CountSent(network::UseCashItem()) - fed, 1);
}

TEST(SlowLine, ClocksNeverRunBackwards) {
  Session game({.line = {.delay = 0.1, .hole = 6}});
  double before = worldClock.ServerTime();
  for (int frame = 0; frame < 30 * 60; frame++) {
    game.Frame();
    const double now = worldClock.ServerTime();
    ASSERT_GT(now, before) << frame;
    ASSERT_LT(now - before, 0.2) << frame;
    before = now;
  }
}

}  // namespace
