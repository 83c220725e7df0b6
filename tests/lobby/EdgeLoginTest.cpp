#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/players.pb.h"
#include "server/Players.h"
#include "server/edge/Stats.h"
#include "shell/GameManager.h"
#include "shell/scenes/Connections.h"
#include "tests/Playing.h"

TEST(EdgeLogin, WithoutAReplyThePlayerStaysInTheField) {
  Session game({.as = "beginner"});
  std::string heard;
  LoseNextReply(network::LoginEdge());
  Connections::Get().LoginEdgeServer({nullptr, [&](bool worked) { heard += worked ? "yes" : "no"; }});
  Pass(replyTimeOut);
  EXPECT_EQ(heard, "no");
  EXPECT_TRUE(EdgeClient::Get().IsConnected());
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
}

TEST(EdgeLogin, TheOthersSeeAtOnceWhatThePlayerHasBecome) {
  Session game;
  Account& me = MyAccount();
  auto seen = [&] {
    network::TPlayer player;
    player.ParseFromString(TheServers().rooms.FindPlayer(me.Player().id())->shown);
    return player;
  };
  me.Player().mutable_public_()->clear_support_pets();  // with one, every change of the player's record is told
  Pass(1);
  const float before = seen().game().power();
  OpenLink("Popup_Relic");
  TapOn("RelicCell~Vase/Awaken");
  Pass(1);
  EXPECT_GT(seen().game().power(), before);
  EXPECT_EQ(seen().game().power(), PowerOf(me));
}
