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
