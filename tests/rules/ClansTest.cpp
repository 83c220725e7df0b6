#include "rules/Clans.h"

#include "Someone.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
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

TEST(Clans, LearnAndConquerInTheirOrder) {
  auto stat = Row<ResourceItem>("<Item ParentStats='1,2' AvailableParentStatLevel='3'/>");
  for (auto [level, isOpen] : {std::pair(2, false), {3, true}})  // of one of them; at level 1 nothing is learnt
    EXPECT_EQ(HasEnoughParentLevels(*stat, [&](int id) { return id == 1 ? level : 2; }), isOpen);
  auto map = Row<ResourceMap>("<Map ClanvarID='4' ClanvarClearAmount='10'><ClientClanvar>4,10</ClientClanvar></Map>");
  for (auto [value, isDone] : {std::pair(9, false), {10, true}}) {
    const ClanVariables valueOf = [&](int id) { return id == 4 ? value : 0; };
    EXPECT_EQ(IsConquered(*map, valueOf), isDone);
    EXPECT_EQ(HasRequiredClanvars(*map, valueOf), isDone);
  }
}
