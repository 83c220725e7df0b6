#include "net/messages/social.pb.h"
#include "tests/Playing.h"

TEST(Letters, CanBeTakenAfterALostReply) {
  Session game({.as = "beginner"});
  OpenLink("Popup_Mailbox");
  LoseNextReply(network::ReadMail());          // or RefuseNext
  TapOn("Popup_Mailbox/ReceiveAll");
  Sees("Popup_Toast");
  TapOn("Popup_Mailbox/ReceiveAll");
  Sees("Mails/Empty");
  EXPECT_EQ(CountSent(network::ReadMail()), 2);
}
