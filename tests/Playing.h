#pragma once
// For tests that play the whole game against the real local servers, with the steps of the tour's roads.
//
//   TEST(Letters, CanBeTakenAfterARefusal) {
//     Session game;  // the veteran, in town; or game({.as = "beginner", .at = "2026-12-24"})
//     OpenLink("Popup_Mailbox");
//     RefuseNext(network::ReadMail());
//     TapOn("Popup_Mailbox/ReceiveAll");
//     TapOn("Popup_Alert/OK");
//     TapOn("Popup_Mailbox/ReceiveAll");
//     Sees("Mails/Empty");
//   }
#include <gtest/gtest.h>

#include "game/autoplay/Company.h"
#include "game/autoplay/Steps.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
