/*
 * Checks the texts for a player's level and for when they were last online.
 */
#include "ui/texts/GameTexts.h"

#include <gtest/gtest.h>

#include "core/Clock.h"
#include "net/messages/players.pb.h"

namespace {

TEST(GameTexts, TheHighestKindOfLevelCounts) {
  network::TPlayerPublic player;
  player.set_level(35);
  EXPECT_EQ(Utility::GetPlayerLevelText(player), "<color=#ffffff>Lv.35</color>");
  // Each higher kind replaces the lower one whatever the numbers: world level 50 hides 35, and
  // realm level 1 hides both.
  player.set_world_level(50);
  EXPECT_EQ(Utility::GetPlayerLevelText(player, ""), "<color=#ffa913>50</color>");
  player.set_realm_level(1);
  EXPECT_EQ(Utility::GetPlayerLevelText(player, "Lv.{0}", {}, {}, {}, true), "<color=#ef69ff>Lv.1</color> (MAX)");
}

TEST(GameTexts, WhoIsAwaySaysSinceWhen) {
  constexpr double year = 365 * 86'400;  // by which the device's clock is wrong
  StopClock(5'000'000 + year);
  worldClock.ahead = -year;
  network::TPlayerPublic player;
  EXPECT_EQ(Utility::GetPlayerOnlineText(player, "#96F90E"), "-");
  // 2,592,000 seconds are 30 days. Exactly that long ago is still within the limit, and one second
  // more is not.
  player.set_last_connected_at(5'000'000 - 2'592'000);
  EXPECT_NE(Utility::GetPlayerOnlineText(player), "OfflineAgo");
  player.set_last_connected_at(5'000'000 - 2'592'001);
  EXPECT_EQ(Utility::GetPlayerOnlineText(player), "OfflineAgo");
  player.set_online(true);
  EXPECT_EQ(Utility::GetPlayerOnlineText(player, "#96F90E"), "<color=#96F90E>Online</color>");
  // This clock is shared, so other tests would otherwise run a year off.
  worldClock = {};
}

}  // namespace
