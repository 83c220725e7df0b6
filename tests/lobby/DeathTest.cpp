// The death screen, against the real local servers.
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "engine/controls/CustomToggle.h"
#include "game/autoplay/SignInAtOnce.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "server/Accounts.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/Respawn.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/Popup_PlayerDead.h"

TEST(Dying, EveryRoadLeadsBack) {
  Session session({.as = "beginner"});
  GameManager& game = GameManager::Get();
  auto me = [&]() -> EdgePlayer& { return *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID()); };
  auto tickets = [] { return Owned(ItemIDs::TICKET_REVIVE); };
  Ref<UIPopup> screen;
  auto die = [&] {
    if (playState.map->id != reedBank) GoTo(reedBank);
    me().Unit().record->set_dead(true);
    me().Room().UpdateUnit(me().Unit());
    AwaitRespawn(me());
    screen = Sees("Popup_PlayerDead").Get<UIPopup>();
    Pass(0.1);
  };
  auto press = [&](const char* button) { screen->node->Find<Button>(button)->onClick(); };

  // A ticket: not at once, and only one however often it is pressed
  die();
  press("Ticket");
  Pass(2);
  EXPECT_EQ(tickets(), 3);
  for (int i = 0; i < 2; i++) press("Ticket");
  SeesNoMore("Popup_PlayerDead");
  EXPECT_EQ(tickets(), 2);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);

  // By itself, once the player has said yes
  die();
  for (bool agrees : {false, true}) {
    screen->node->Find<CustomToggle>("Toggle")->Set(true);
    Pass(2.5);
    ASSERT_EQ(tickets(), 2);
    agrees ? game.GetPopup<Popup_Alert>()->OnOK() : game.GetPopup<Popup_Alert>()->OnCancel();
    Pass(0.3);
  }
  SeesNoMore("Popup_PlayerDead");
  EXPECT_EQ(tickets(), 1);

  // Somebody may help in that very moment: it is refused without a word.
  Give(ItemIDs::TICKET_REVIVE, 1);
  RefuseNext(network::RespawnNow());
  die();
  Pass(2.5);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
  press("Ticket");
  SeesNoMore("Popup_PlayerDead");
  EXPECT_EQ(tickets(), 1);

  // The last one is never used by itself, and costs an advert.
  die();
  Pass(2.5);
  EXPECT_TRUE(screen->node->Find("AD")->IsActive());
  press("Ticket");
  Sees("Desktop_Advert/~Thank you!");
  EXPECT_EQ(tickets(), 1);
  TapOn("Desktop_Advert/CloseButton");
  SeesNoMore("Popup_PlayerDead");
  EXPECT_EQ(tickets(), 0);
  EXPECT_EQ(MyPlayer::Get()->temporaryGotItems.usedReviveTicket, 3);

  // One that lasts longer than the wait counts all the same, wherever on the way to town it ends.
  for (int frames = 10; frames < 30; frames += 3) {
    Give(ItemIDs::TICKET_REVIVE, 1);
    die();
    Pass(2.5);
    press("Ticket");
    auto* close = Sees("Desktop_Advert/CloseButton").Get<Button>();
    Sees("Desktop_Advert/~Thank you!");
    TheServers().rooms.Update(31);
    for (int i = 0; i < frames; i++) session.Frame();
    close->onClick();
    WaitFor("the way back", [&] { return tickets() == 0; });
    ArrivesIn(reedBank);
    Pass(1);
    EXPECT_EQ(CountShown("Popup_Alert"), 0) << frames;
  }

  // So does one behind which somebody helps him up, and he falls again.
  Give(ItemIDs::TICKET_REVIVE, 1);
  die();
  Pass(2.5);
  press("Ticket");
  Sees("Desktop_Advert/~Thank you!");
  me().Unit().record->set_dead(false);
  me().Room().UpdateUnit(me().Unit(), true);
  Pass(1);
  die();
  TapOn("Desktop_Advert/CloseButton");
  SeesNoMore("Popup_PlayerDead");
  EXPECT_EQ(tickets(), 0);

  // To town: asked for, or after waiting
  for (bool waits : {false, true}) {
    die();
    Sees("Popup_PlayerDead/TimeLeft");
    waits ? TheServers().rooms.Update(31) : press("Leave");
    ArrivesIn(MapIDs::LOBBY);
    SeesNoMore("Popup_PlayerDead");
    EXPECT_EQ(tickets(), 1);
    if (waits) Sees("Popup_Alert/~You woke up in town");
  }
}

TEST(Dying, WhoWakesUpInAWorldWithoutATownReadsOfNone) {
  constexpr int firstCloud = 2000311;
  Session session({.map = firstCloud});
  EdgePlayer& me = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
  me.Unit().record->set_dead(true);
  AwaitRespawn(me);
  Pass(32);
  EXPECT_FALSE(me.Unit().record->dead());
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
}

TEST(Dying, WithoutAConnectionAlsoLeadsToTown) {
  Session session({.as = "beginner", .map = reedBank});
  EdgePlayer& me = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
  me.Unit().record->set_dead(true);
  me.Room().UpdateUnit(me.Unit());
  AwaitRespawn(me);
  Sees("Popup_PlayerDead/Toggle").Get<CustomToggle>()->Set(true);
  EdgeClient::Get().Close();
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_Alert/~You woke up in town");
  EXPECT_EQ(CountShown("Popup_PlayerDead"), 0);
  EXPECT_FALSE(Popup_PlayerDead::autoUseReviveTicket.Get()) << "nobody has said yes";
}

static void LoseTheLineBehindTheAdvert() {
  EdgePlayer& me = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
  Give(ItemIDs::TICKET_REVIVE, 1 - int(Owned(ItemIDs::TICKET_REVIVE)));
  me.Unit().record->set_dead(true);
  me.Room().UpdateUnit(me.Unit());
  AwaitRespawn(me);
  Pass(2.5);
  Sees("Popup_PlayerDead/Ticket").Get<Button>()->onClick();
  Sees("Desktop_Advert/~Thank you!");
  WorldClient::Get().Close();
  Sees("Desktop_Advert/CloseButton").Get<Button>()->onClick();
}

TEST(Dying, AnAdvertLeadsBackThoughItHasCostTheLine) {
  Session session({.as = "beginner", .map = reedBank});
  LoseTheLineBehindTheAdvert();
  WaitFor("the way back", [] { return Owned(ItemIDs::TICKET_REVIVE) == 0; });
  ArrivesIn(reedBank);
}

TEST(Dying, AnAdvertIsNotForWhoSignsInNext) {
  Session session({.as = "beginner", .map = reedBank});
  LoseTheLineBehindTheAdvert();
  SignOutAtOnce();
  const std::string login = "GUEST_" + MakeSecret();
  AddPlayer(TheServers(), "Mina", "beginner", login);
  SignInAtOnce(login);
  ArrivesIn(MapIDs::LOBBY);
  Pass(1);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
}
