#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "features/shop/draws/Draws.h"
#include "features/social/players/Players.h"
#include "game/autoplay/SocialSteps.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "prefs/GameSettings.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "world/GameContainer.h"
#include "world/Room.h"

using namespace Constants::TeamTag;

namespace {

struct Duel : testing::Test {
  Duel() {
    for (Company* other : {&mina, &noor}) other->GoTo(duelYard);
    StandBesideMe(mina);
  }

  static void Await(int state) {
    WaitFor("the room's state", [=] { return Room::Get()->State() == state; }, 70);
  }
  static int64_t MyID() { return MyPlayer::Get()->ID(); }
  static const network::TUnit& UnitOf(int64_t id) { return GameContainer::Get()->GetUnitByPlayerID(id)->TUnit(); }
  static Vec2 PlaceOf(int64_t id) { return GameContainer::Get()->GetUnitByPlayerID(id)->position; }

  Session game{{.map = duelYard}};
  Company mina{"<b>Mina"}, noor{"Noor"};
};

}  // namespace

TEST_F(Duel, AThirdWatchesUnhurtAndTheHealthierOneWinsInTime) {
  EXPECT_LT(AcceptChallenge(mina, noor.ID()).status(), 0);  // nobody has challenged her
  Challenge(noor, mina.ID());
  AcceptChallenge(mina, noor.ID());
  Await(RoomState::PLAYING);
  EXPECT_EQ(Sees("Duel/PlayerHome").Get<Label>()->Words().LetterCount(), 7);
  TapOn("Duel/Observe");
  Sees("Duel/Observe/~next");
  EXPECT_NE(GameContainer::Get()->observeTargetUnitID, 0);
  Sees("Duel/Exit");
  for (Company* fighter : {&mina, &noor})
    EXPECT_GT(Distance(PlaceOf(MyID()), PlaceOf(fighter->ID())), 5) << "in the ring";

  Strike(mina, MyID());
  Strike(mina, noor.ID());
  EXPECT_EQ(UnitOf(MyID()).hp(), UnitOf(MyID()).max_hp());
  EdgeClient::Get().SendPacket(network::PlayerEndGame());  // the first in the room has no say
  Pass(1);
  SkipTime(60);
  Await(RoomState::ENDED);
  EXPECT_EQ(Room::Get()->TRoom().winner_team_tag(), TEAM_HOME);
  EXPECT_EQ(GameContainer::Get()->observeTargetUnitID, 0);
}

TEST_F(Duel, WhoHasLostTheLineBeforeItIsNoTarget) {
  const int64_t lostID = [] {
    Company ash("Ash");
    ash.GoTo(duelYard);
    return ash.ID();
  }();
  Challenge(noor, mina.ID());
  AcceptChallenge(mina, noor.ID());
  Await(RoomState::PLAYING);
  RoomRun& run = *TheServers().rooms.FindPlayer(MyID())->Room().run;
  run.CharacterOf(*run.Find(lostID))->record->set_hp(1);
  Strike(noor, lostID);
  EXPECT_TRUE(run.IsPlaying());
}

TEST_F(Duel, AFighterSeesOnlyTheTimeAndWinsWhenTheOtherLeaves) {
  gameSettings.autoMode.Set(false);
  OpenLink("Popup_Weapon");
  TapOn("Popup_Weapon/Presets");
  Challenge(mina, MyID());
  TapOn("Popup_GotInvite/Accept");
  Await(RoomState::PLAYING);
  SeesNoMore("Popup_Weapon");
  Sees("Duel/Clock");
  EXPECT_EQ(CountShown("Duel/Exit") + CountShown("Duel/Observe") + CountShown("Duel/Heading"), 0);
  mina.GoTo(MapIDs::LOBBY);
  Await(RoomState::ENDED);
  EXPECT_EQ(Room::Get()->TRoom().winner_team_tag(), TEAM_HOME);
  Await(RoomState::IDLE);
  Sees("Duel/Exit");
}

TEST_F(Duel, BeginsWithNothingBeforeIt) {
  gameSettings.autoMode.Set(false);
  std::vector<network::TItem> eggs(2);  // which wait to be opened
  for (network::TItem& egg : eggs) egg.set_data_id(ItemIDs::COIN);
  ShowGachaResult(*ResourceItem::Get(1900211), ToPointers(eggs), false);
  Sees("Popup_GachaResult/OpenAll");
  Challenge(mina, MyID());
  TapOn("Popup_GotInvite/Accept");
  Await(RoomState::FINAL_READY);  // an altar that is closed now can't be at work when it begins
  SeesNoMore("Popup_GachaResult");
  EXPECT_EQ(Room::Get()->State(), RoomState::FINAL_READY);
}

TEST_F(Duel, TheLoserGetsUpAgain) {
  gameSettings.autoMode.Set(false);
  Challenge(mina, MyID());
  TapOn("Popup_GotInvite/Accept");
  Await(RoomState::PLAYING);
  TheServers().rooms.FindPlayer(MyID())->Unit().record->set_hp(1);
  Strike(mina, MyID());
  Await(RoomState::ENDED);
  EXPECT_EQ(Room::Get()->TRoom().winner_team_tag(), TEAM_AWAY);
  Await(RoomState::IDLE);
  Pass(1);
  EXPECT_FALSE(UnitOf(MyID()).dead() || GameManager::Get().IsPopupOpening());
  EXPECT_EQ(UnitOf(MyID()).team_tag(), PLAYER);
}

TEST_F(Duel, AChallengeCostsALetterAndIsDeclinedByWaiting) {
  Give(ItemIDs::TICKET_MAKGORA, -Owned(ItemIDs::TICKET_MAKGORA));
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapOnPlayer(mina.ID());
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert/YesBuy");
  Pass(1);
  EXPECT_EQ(mina.edge.Heard<network::InviteMakgora>().size(), 1);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies - 20);
  EXPECT_EQ(Owned(ItemIDs::TICKET_MAKGORA), 1) << "until the duel begins";
  TapOnPlayer(mina.ID());
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert~Wait a little/OK");

  Challenge(noor, MyID());
  Pass(10.5);
  EXPECT_EQ(CountShown("Popup_GotInvite"), 0);
  EXPECT_EQ(CountSent(network::AcceptInviteMakgora()), 1);
  EXPECT_EQ(Room::Get()->State(), RoomState::IDLE);
}

TEST_F(Duel, ARefusedChallengeLeavesItsLetterForTheNext) {
  Give(ItemIDs::TICKET_MAKGORA, -Owned(ItemIDs::TICKET_MAKGORA));
  const int64_t rubies = Owned(ItemIDs::RUBY);
  mina.account.Player().mutable_public_()->set_allow_invite(false);
  TapOnPlayer(mina.ID());
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_Alert/OK");
  EXPECT_EQ(Owned(ItemIDs::TICKET_MAKGORA), 1);
  mina.account.Player().mutable_public_()->set_allow_invite(true);
  Pass(30);
  TapOnPlayer(mina.ID());
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert~Use your letter/Yes");
  Pass(1);
  EXPECT_EQ(mina.edge.Heard<network::InviteMakgora>().size(), 1);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies - 20);
}

TEST(DuelAlone, AResidentComesAcceptsAndFightsBack) {
  Session game{{.map = duelYard}};
  gameSettings.autoMode.Set(false);
  WaitFor("company", [] { return Room::Get()->TRoom().players_size() == 2; }, 10);
  const int64_t partnerID = Room::Get()->TRoom().players(1).id();
  ShowPlayerMenu(PlayerMenuType::FIELD, *Room::Get()->GetRoomPlayer(partnerID));
  TapOn("Popup_PlayerMenu/InviteMakgora");
  TapOn("Popup_Alert/Yes");
  WaitFor("the duel", [] { return Room::Get()->State() == RoomState::PLAYING; }, 10);
  const network::TUnit& me = GameContainer::Get()->GetUnitByPlayerID(MyPlayer::Get()->ID())->TUnit();
  WaitFor("a hit", [&] { return me.hp() < me.max_hp(); }, 20);

  Company mina("Mina");
  mina.GoTo(duelYard);
  SkipTime(60);
  WaitFor("the end", [] { return Room::Get()->State() == RoomState::IDLE; }, 20);
  WaitFor("farewell", [=] { return !Room::Get()->GetRoomPlayer(partnerID); }, 10);
}
