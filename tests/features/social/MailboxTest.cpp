#include "features/social/MailRules.h"
#include "net/messages/social.pb.h"
#include "server/model/Items.h"
#include "server/model/Mail.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;

namespace {

struct Mailbox : testing::Test {
  Session game;

  Mailbox() {
    Ask([] {
      network::ReadMail all;
      all.set_mail_id(-1);
      return all;
    }());
    network::TItem gift;
    gift.set_data_id(tea);
    gift.set_count(2);
    SendMail(MyAccount(), {"For you", {gift}});
  }
};

TEST_F(Mailbox, AGiftIsTakenOnceAndShown) {
  int64_t before = Owned(tea);
  OpenLink("Popup_Mailbox");
  Sees("Cell_Mail/~For you");
  EXPECT_TRUE(IsSwitchedOff("DecomposeAll"));
  TapOn("Cell_Mail/Complete");
  TapOn("Popup_GotItems_Simple/OK");
  Sees("Mails/Empty");
  EXPECT_EQ(Owned(tea), before + 2);
}

TEST_F(Mailbox, OnlyWhatWasListedIsTakenApart) {
  const int64_t stones = Owned(polishingStone);
  SendMail(MyAccount(), {"Old", {GiftOf(lamplightersRobe)}});
  OpenLink("Popup_Mailbox");
  TapOn("DecomposeAll");
  SendMail(MyAccount(), {"New", {GiftOf(lamplightersRobe)}});
  TapOn("Popup_Alert/Yes");
  Sees("Cell_Mail/~New");
  EXPECT_EQ(Owned(polishingStone), stones);
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_GotItems_Simple/OK");
  SeesNoMore("Cell_Mail/~New");
  EXPECT_GT(Owned(polishingStone), stones);
}

TEST_F(Mailbox, WhatSeveralMailsBringIsShownAsOne) {
  SendMail(MyAccount(), {"And again", {GiftOf(tea, 3)}});
  network::ReadMail all;
  all.set_mail_id(-1);
  const auto result = Ask(all);
  ASSERT_EQ(result.add_items_size(), 1);
  EXPECT_EQ(result.add_items(0).count(), 5);
}

TEST_F(Mailbox, CanBeUsedAfterARefusalOrALostReply) {
  OpenLink("Popup_Mailbox");
  RefuseNext(network::ReadMail());
  TapOn("ReceiveAll");
  TapOn("Popup_Alert/OK");
  LoseNextReply(network::ReadMail());
  TapOn("Cell_Mail/Complete");
  Pass(replyTimeOut);
  TapOn("ReceiveAll");
  Sees("Mails/Empty");
}

TEST_F(Mailbox, ClosesWhenTheListDoesNotCome) {
  RefuseNext(network::GetMailbox());
  OpenLink("Popup_Mailbox");
  TapOn("Popup_Alert/OK");
  SeesNoMore("Popup_Mailbox");
}

TEST_F(Mailbox, SaysSoWhenNothingWasTakenApart) {
  SendMail(MyAccount(), {"Old", {GiftOf(lamplightersRobe)}});
  OpenLink("Popup_Mailbox");
  TapOn("DecomposeAll");
  LoseNextReply(network::GetMailbox());
  TapOn("Popup_Alert/Yes");
  Sees("Popup_Toast");
}

}  // namespace
