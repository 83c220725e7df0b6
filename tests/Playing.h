#pragma once
// For tests that play the whole game against the real local servers, with the steps of the tour's roads.
//
//   TEST(Shop, CanBeUsedAgainAfterARefusal) {
//     Session game;  // the veteran, in town; or game({.as = "beginner", .at = "2026-12-24"})
//     OpenLink("Popup_Shop:3");
//     RefuseNext(network::BuyCashItem());
//     TapOn("Goods/Cell~Tea/Buy");
//     TapOn("Popup_Alert/OK");
//     EXPECT_EQ(Owned(tea), 0);
//   }
#include <gtest/gtest.h>

#include "game/autoplay/Company.h"
#include "game/autoplay/Steps.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
