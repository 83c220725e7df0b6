// The death screen, against the real local servers.
#include "WholeGame.h"
#include "core/ItemIDs.h"
#include "net/messages/units.pb.h"
#include "platform/AdManager.h"
#include "server/Players.h"
#include "server/edge/Respawn.h"

using Dying = WholeGame;

TEST_F(Dying, EveryRoadLeadsBack) {
  constexpr int town = 10000, field = 10101;
  Arrive();
  AdManager::Initialize();
  auto isIn = [&](int map) {
    return Until([=] { return playState.map && playState.map->id == map && !QuickMove::IsLoading(); });
  };
  auto me = [&]() -> EdgePlayer& { return *servers->rooms.FindPlayer(MyPlayer::Get()->ID()); };
  auto tickets = [&] { return me().Me().CountOf(ItemIDs::TICKET_REVIVE); };
  Ref<UIPopup> screen;
  auto die = [&] {
    if (playState.map->id != field) game.JoinField(field, "");
    ASSERT_TRUE(isIn(field));
    me().Unit().record->set_dead(true);
    me().Room().UpdateUnit(me().Unit());
    AwaitRespawn(me());
    ASSERT_TRUE(Until([&] { return bool(screen = game.GetPopup("Popup_PlayerDead")); }));
    Pass(0.1);
  };
  auto press = [&](const char* button) { screen->node->Find<Button>(button)->click(); };
  auto isBack = [&] { return Until([&] { return !game.GetPopup("Popup_PlayerDead"); }); };
  ASSERT_TRUE(isIn(town));

  // A ticket: not at once, and only one however often it is pressed
  ASSERT_NO_FATAL_FAILURE(die());
  press("Ticket");
  Pass(2);
  EXPECT_EQ(tickets(), 3);
  for (int i = 0; i < 2; i++) press("Ticket");
  ASSERT_TRUE(isBack());
  EXPECT_EQ(tickets(), 2);
  EXPECT_EQ(AlertText(), "");

  // By itself, once the player has said yes
  ASSERT_NO_FATAL_FAILURE(die());
  for (bool agrees : {false, true}) {
    screen->node->Find<Toggle>("Toggle")->Set(true);
    Pass(2.5);
    ASSERT_EQ(tickets(), 2);
    agrees ? game.GetPopup<Popup_Alert>()->OnOK() : game.GetPopup<Popup_Alert>()->OnCancel();
    Pass(0.3);
  }
  ASSERT_TRUE(isBack());
  EXPECT_EQ(tickets(), 1);

  // The last one is never used by itself, and costs an advert.
  ASSERT_NO_FATAL_FAILURE(die());
  Pass(2.5);
  EXPECT_TRUE(screen->node->Find("AD")->IsActive());
  press("Ticket");
  Pass(1);
  EXPECT_EQ(tickets(), 1);
  ASSERT_TRUE(isBack());
  Always()->Find("Desktop_Advert")->Destroy();
  EXPECT_EQ(tickets(), 0);
  EXPECT_EQ(MyPlayer::Get()->temporaryGotItems.usedReviveTicket, 2);

  // To town: asked for, or after waiting
  for (bool waits : {false, true}) {
    ASSERT_NO_FATAL_FAILURE(die());
    ASSERT_TRUE(Until([&] { return screen->node->Find("TimeLeft")->IsActive(); }));
    waits ? servers->rooms.Update(31) : press("Leave");
    ASSERT_TRUE(isIn(town));
    EXPECT_TRUE(isBack());
    EXPECT_EQ(tickets(), 1);
  }
}
