#include "core/TownMap.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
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

TEST(EdgeLogin, AChangeDuringALostLineWaitsForItsReturn) {
  Session game({.as = "beginner"});
  std::string heard;
  EdgeClient::Get().Close();
  Connections::Get().LoginEdgeServer({nullptr, [&](bool worked) { heard += worked ? "yes" : "no"; }});
  EXPECT_EQ(heard, "no");
  EXPECT_TRUE(Connections::Get().Awaits() == Awaited::EdgeLine);
  WaitFor("the line", [] { return Connections::Get().Awaits() == Awaited::Nothing; });
  Pass(2);  // the field comes anew
  ArrivesIn(MapIDs::LOBBY);
}
