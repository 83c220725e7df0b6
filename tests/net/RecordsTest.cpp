/*
 * Checks the helpers that read and change network records, with no connection involved. A test
 * fills protobuf messages by hand, passes them to the helpers and compares plain values. The
 * helpers change records in place, so later checks in a test build on the steps before them, while
 * the tests share nothing with each other.
 */
#include <gtest/gtest.h>

#include "core/Constants.h"
#include "net/messages/items.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Players.h"
#include "net/records/Rankings.h"
#include "net/records/Rooms.h"
#include "net/records/Servers.h"
#include "net/records/Units.h"

using namespace std::chrono;

TEST(Servers, HaveAddresses) {
  struct Case {
    const char *text, *host;
    int port;
  };
  for (auto [text, host, port] : {Case{"edge.example:24002", "edge.example", 24002}, Case{":24001", "127.0.0.1", 24001},
                                  Case{"edge", "", 0}, Case{"edge:", "", 0}, Case{"edge:99999", "", 0}}) {
    auto address = ParseAddress(text);
    // A refused text has no address and is compared as "" and 0. A missing host falls back to this
    // machine, but a missing port, or one such as 99999 that 16 bits cannot hold, refuses the
    // whole text.
    EXPECT_EQ(address ? address->host : "", host) << text;
    EXPECT_EQ(address ? address->port : 0, port) << text;
  }
  EXPECT_EQ(StateOfServer(0.4f), ServerState::Normal);
  EXPECT_EQ(StateOfServer(0.9f), ServerState::Max);
}

TEST(Players, KeepThePartsThatAreNotSent) {
  network::TPlayer before, player;
  before.mutable_public_()->set_level(7);
  before.mutable_private_()->set_game_money(5);
  before.mutable_details()->set_power(3);
  player.mutable_public_()->set_level(8);
  KeepMissingParts(player, before);
  EXPECT_EQ(player.public_().level(), 8);
  EXPECT_EQ(player.private_().game_money(), 5);
  // The private part was carried over because the new player came without one. The details were in
  // the old record too, but they stay absent.
  EXPECT_FALSE(player.has_details());
  EXPECT_FALSE(player.has_clan());
}

TEST(Units, TakeOverPartUpdates) {
  network::TUnit unit, part;
  unit.set_hp(10);
  unit.set_move_speed(3);
  unit.mutable_buffs()->add_buffs();
  // hp is taken over even if the part leaves it unset, so 10 becomes 0. move_speed and buffs
  // change only when the part has them.
  ApplyPart(unit, part);
  EXPECT_EQ(unit.hp(), 0);
  EXPECT_EQ(unit.move_speed(), 3);
  EXPECT_EQ(unit.buffs().buffs_size(), 1);
  // A speed that is set to 0 and a list that is present but empty both count as news: 3 becomes 0,
  // and the one buff goes away.
  part.set_move_speed(0);
  part.mutable_buffs();
  ApplyPart(unit, part);
  EXPECT_EQ(unit.move_speed(), 0);
  EXPECT_EQ(unit.buffs().buffs_size(), 0);
}

TEST(Units, WearSkinsOverTheirGear) {
  network::TUnitClothes clothes;
  // Slot n wears item 100 + n, so an expected id names its slot: 104 is the cape and 109 its skin.
  for (int slot = 0; slot <= EquipSlot::CAPE_SKIN; slot++) clothes.add_equipments()->set_data_id(100 + slot);
  auto worn = [&](int slot) {
    auto* item = WornItem(clothes, slot);
    return item ? item->data_id() : 0;
  };
  EXPECT_EQ(worn(EquipSlot::CAPE), 104);  // no cape of one's own, so its skin has nothing to cover
  clothes.mutable_equipments(EquipSlot::CAPE)->set_id(1);
  EXPECT_EQ(worn(EquipSlot::CAPE), 109);
  // A skin whose data_id is 0 counts as none, so the cape shows again.
  clothes.mutable_equipments(EquipSlot::CAPE_SKIN)->set_data_id(0);
  EXPECT_EQ(worn(EquipSlot::CAPE), 104);
  EXPECT_EQ(worn(EquipSlot::CAPE_SKIN), 0);
  EXPECT_EQ(worn(EquipSlot::BRACELET), 0);  // beyond the end of the list
}

TEST(Units, FishWithTheSameServantEverywhere) {
  // 1000 - 3 is 997, and with 2147483648 on top it no longer fits a signed 32-bit int. For 2 the
  // answer is plainly 1000 - 2.
  EXPECT_EQ(FishingServantID(1000, 3), 2147484645);
  EXPECT_EQ(FishingServantID(1000, 2), 998);
}

TEST(Rooms, FollowTheirPlayers) {
  network::TRoom room;
  network::TPlayer player;
  player.set_id(5);
  // Updating refuses a player who is not in the room, and adding refuses one who is.
  EXPECT_FALSE(UpdatePlayer(room, player));
  EXPECT_TRUE(AddPlayer(room, player));
  EXPECT_FALSE(AddPlayer(room, player));
  player.mutable_game()->set_damage(60);
  EXPECT_TRUE(UpdatePlayer(room, player));
  room.set_boss_max_hp(100);
  room.set_invalid_damage(15);
  // Both kinds of damage count: 100 - 60 - 15 leaves 25 of 100.
  EXPECT_FLOAT_EQ(BossHealthLeft(room), 0.25f);
  EXPECT_TRUE(RemovePlayer(room, 5));
  EXPECT_FALSE(FindPlayer(room, 5));

  room.set_timer_until_at(100);
  EXPECT_EQ(TimerLeft(room, 90), 10);
  // A paused timer stands still at the time of its pause: 100 - 70 are left, whatever the clock
  // says now.
  room.set_timer_paused_at(70);
  EXPECT_EQ(TimerLeft(room, 90), 30);
}

TEST(Rankings, ShareThePlacesOfEquals) {
  network::GetRankings::Result result;
  for (int score : {100, 90, 90, 80}) {
    auto* row = result.add_rankings();
    row->set_score(score);
    row->set_score_float(float(score) / 100);
  }
  // Equal scores share a place and the next one skips ahead: after two rows in place 2 comes place
  // 4. Both score fields hold the same order, so both ways of comparing must agree.
  EXPECT_EQ(PlacesOf(result, false), (std::vector{1, 2, 2, 4}));
  EXPECT_EQ(PlacesOf(result, true), (std::vector{1, 2, 2, 4}));
  EXPECT_EQ(RankPointOfScore(3 * scoreUnit - 1000, 1000), 2);
}
