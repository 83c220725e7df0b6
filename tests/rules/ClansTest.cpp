#include "rules/Clans.h"

#include <gtest/gtest.h>

#include "net/messages/clans.pb.h"

TEST(Clans, AllowWhatTheRoleMay) {
  network::TClan clan;
  clan.set_sub_master_permission(ClanSubMasterPermissionFlag::CHANGE_CLAN_NOTICE);
  auto* player = clan.add_players();
  player->set_id(3);
  player->mutable_clan()->set_role(ClanRole::SUB_MASTER);
  EXPECT_TRUE(IsAllowed(clan, RoleIn(clan, 3), ClanSubMasterPermissionFlag::CHANGE_CLAN_NOTICE));
  EXPECT_FALSE(IsAllowed(clan, RoleIn(clan, 3), ClanSubMasterPermissionFlag::KICK_CLAN_PLAYER));
  EXPECT_FALSE(IsAllowed(clan, RoleIn(clan, 4), ClanSubMasterPermissionFlag::CHANGE_CLAN_NOTICE));
  EXPECT_TRUE(IsAllowed(clan, ClanRole::MASTER, ClanSubMasterPermissionFlag::KICK_CLAN_PLAYER));
}

TEST(Clans, SendNoticesWithoutPairsOfBlanks) { EXPECT_EQ(ToNotice("  one  two   three four "), "onetwo three four"); }
