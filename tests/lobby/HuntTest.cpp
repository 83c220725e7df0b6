// From the first hit to the boss, played with what a new player is given.
#include "core/ItemIDs.h"
#include "game/autoplay/Fighter.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Fight.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Variables.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

using namespace SampleWorld;

namespace {

constexpr int borrowedLamp = 50704;
constexpr double minutes = 60;

struct Hunting : testing::Test, EventListener {
  Hunting() { edgeEvents.AddListener(this); }

  static bool Survives(double seconds, const std::function<bool()>& until) {
    Fight("the end of the hunt", [&] { return until() || IsDead(); }, seconds);
    return !IsDead();
  }
  void HandleEvent(const GameEvent& event) override {
    auto* packet = event.args[0].As<network::Packet>();
    if (!packet || packet->type() != network::Packet::DropItemAdded) return;
    const network::TDropItem drop = Utility::Get<network::DropItemAdded>(*packet).drop_item();
    if (drop.item().data_id() == borrowedLamp) lampDropID = drop.id();
  }
  static bool IsDead() { return MyPlayerUnit::Get()->IsDead(); }
  static MyPlayer& Me() { return *MyPlayer::Get(); }

  int64_t lampDropID = 0;
};

}  // namespace

TEST_F(Hunting, FromTheFirstHitToWhatTheBossLeaves) {
  Session game({.as = "new"});
  GoTo(reedBank);
  const int64_t coins = Me().Private().game_money();
  ASSERT_TRUE(Survives(1.5 * minutes, [] { return Me().Level() >= 2; }));
  EXPECT_GT(Me().Private().game_money(), coins);
  EXPECT_GT(Me().temporaryGotItems.gold, 0) << "of which the edge server tells";

  GrowUpTo(MyAccount(), 12);  // half an hour more of the same
  GoTo(blossomPath);
  ASSERT_TRUE(Survives(10 * minutes, [this] { return lampDropID != 0; }));
  EXPECT_TRUE(GameContainer::Get()->GetDropItemByID(lampDropID));
  WaitFor("the lamp", [] { return Me().GetOrCreateItem(borrowedLamp)->count() == 1; }, 1);
  WaitFor("the end of its drop", [this] { return !GameContainer::Get()->GetDropItemByID(lampDropID); }, 10);
}

TEST(HuntingAlone, FindsAnotherMonsterWhereverTheLastOneFalls) {
  Session game({.map = reedBank});
  EdgeRoom& room = MyServerRoom();
  for (const Inhabitant& nest : room.place.inhabitants) {
    if (!nest.isOfNest) continue;
    room.Players()[0]->unit->position = nest.home;
    for (EdgeUnit* monster : room.Monsters()) room.Remove(*monster);
    TheServers().rooms.Update(0.5);
    EXPECT_FALSE(room.Monsters().empty()) << nest.home.x << ' ' << nest.home.y;
  }
}

TEST(HuntingAlone, GoesForNoMonsterBehindTheWalls) {
  constexpr int firstCloud = 2000311;
  Session game({.map = firstCloud});
  EdgeRoom& room = MyServerRoom();
  EdgeUnit& lost = *room.Monsters()[0];
  for (EdgeUnit* other : room.Monsters())
    if (other != &lost) room.Remove(*other);
  lost.position = lost.goal = {-17.1f, 0};
  lost.preyID = 0;
  std::vector<int64_t> astray;  // in the open, also those whose nest lies close to a wall
  for (const Inhabitant& nest : room.place.inhabitants)
    if (nest.isOfNest) astray.push_back(room.Add(nest, {0, -8}).ID());
  const int64_t id = lost.ID();
  TheServers().rooms.Update(1);
  EXPECT_FALSE(room.Find(id));
  for (int64_t one : astray) EXPECT_TRUE(room.Find(one));
}

TEST(HuntingTogether, IsLeftInPeaceByTheBossThatHasWonUntilOneChallengesIt) {
  Session game({.as = "beginner", .map = blossomPath});
  Company mina("Mina");
  mina.GoTo(blossomPath);
  Give(ItemIDs::TICKET_REVIVE, 2);
  gameSettings.autoMode.Set(false);
  EdgeRoom& room = MyServerRoom();
  const Ref<MovableUnit> seen = GameContainer::Get()->GetUnitByDataID(lampback);
  EdgeUnit &boss = *room.Find(seen->ID()), &me = room.Players()[0]->Unit(), &her = room.Players()[1]->Unit();
  auto isTarget = [&] { return MyPlayerUnit::Get()->IsValidTarget(seen.Get()); };
  for (const char* again : {"", " also the second time"}) {
    ASSERT_TRUE(isTarget());
    her.position = boss.position;
    Strike(room, her, boss, 1001);
    StrikeDown(room, boss, me);
    Sees("Popup_PlayerDead");
    EXPECT_LT(boss.record->hp(), boss.record->max_hp()) << "Mina fights on" << again;
    EXPECT_EQ(boss.preyID, her.ID());
    me.position = boss.position;
    TapOn("Popup_PlayerDead/Ticket");
    SeesNoMore("Popup_PlayerDead");
    EXPECT_FALSE(isTarget()) << "Auto goes for others" << again;
    TapOn("Sign");
    WaitFor("another fight", isTarget);
    EXPECT_EQ(boss.preyID, me.ID());
    SeesNoMore("Sign");
  }
  // Also when the advert that pays for the way back lasts longer than the wait
  Give(ItemIDs::TICKET_REVIVE, 1 - Owned(ItemIDs::TICKET_REVIVE));
  StrikeDown(room, boss, me);
  TapOn("Popup_PlayerDead/Ticket");
  Sees("Desktop_Advert/~Thank you!");
  TheServers().rooms.Update(31);
  TapOn("Desktop_Advert/CloseButton");
  ArrivesIn(blossomPath);
  auto isAtPeace = [] { return !MyPlayerUnit::Get()->IsValidTarget(GameContainer::Get()->GetUnitByDataID(lampback)); };
  EXPECT_TRUE(isAtPeace());
  EdgeClient::Get().Close();
  Pass(5);
  EXPECT_TRUE(isAtPeace()) << "after a lost line";
  for (int map : {MapIDs::LOBBY, blossomPath}) GoTo(map);
  EXPECT_TRUE(isAtPeace()) << "back from town, too";
  GrowUpTo(MyAccount(), 20);
  EdgeClient::Get().Close();
  Pass(5);
  EXPECT_TRUE(isAtPeace()) << "a lost line wakes nobody up, however much he has grown in the night";
  game.StopServers();
  game.StartServers();
  Pass(5);
  EXPECT_TRUE(isAtPeace()) << "nor do new servers";
  for (int map : {MapIDs::LOBBY, blossomPath}) GoTo(map);
  EXPECT_FALSE(isAtPeace()) << "who comes back stronger tries again";
  EdgeClient::Get().Close();
  Pass(5);
  EXPECT_FALSE(isAtPeace()) << "and goes on after a lost line";
}

TEST(HuntingAlone, SaysWhatOfABossFindsNoRoomInTheBag) {
  constexpr int plainRobe = 1600001, defeats = 40;  // one in eight leaves a piece of gear
  Session game({.as = "beginner", .map = blossomPath});
  while (HasRoom(MyAccount(), RowOf(plainRobe))) Give(MyAccount(), plainRobe);
  EdgeRoom& room = MyServerRoom();
  const auto monsters = room.Monsters();
  EdgeUnit& boss = **std::ranges::find(monsters, lampback, [](EdgeUnit* unit) { return unit->record->data_id(); });
  for (int i = 0; i < defeats; i++) {
    boss.record->set_dead(false);
    boss.record->set_hp(boss.record->max_hp());
    StrikeDown(room, *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID())->unit, boss);
  }
  Sees("Popup_Toast/~You leave behind");
}

TEST(HuntingTogether, RewardsAllWhoHaveHitItWhoeverHitsLast) {
  constexpr int defeatsOfAll = 1900602;
  Session game({.as = "beginner", .map = blossomPath});
  Company mina("Mina");
  mina.GoTo(blossomPath);
  EdgeRoom& room = MyServerRoom();
  const auto monsters = room.Monsters();
  EdgeUnit& boss = **std::ranges::find(monsters, lampback, [](EdgeUnit* unit) { return unit->record->data_id(); });
  auto unitOf = [&](int64_t playerID) { return TheServers().rooms.FindPlayer(playerID)->unit; };
  const int64_t coins = CountOf(mina.account, ItemIDs::COIN), experience = mina.account.Player().private_().exp();
  auto defeats = [] { return GetVariable(MyAccount().accounts, ofAllPlayers, defeatsOfAll); };
  const int64_t before = defeats();
  Strike(room, *unitOf(mina.ID()), boss, 1001, nullptr);
  StrikeDown(room, *unitOf(MyPlayer::Get()->ID()), boss);
  EXPECT_GT(CountOf(mina.account, ItemIDs::COIN), coins);
  EXPECT_NE(mina.account.Player().private_().exp(), experience);
  for (Account* account : {&mina.account, &MyAccount()}) EXPECT_TRUE(HasAchieved(*account, blossomPathLit));
  EXPECT_EQ(defeats(), before + 1) << "one death is one for the town, however many have won it";
}
