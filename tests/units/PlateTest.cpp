// What floats above units, and the ground around those who have fallen.
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <regex>

#include "../net/TestServer.h"
#include "UnitTools.h"
#include "core/Clock.h"
#include "data/ResourceMap.h"
#include "engine/draw/NullRenderer.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "world/Room.h"

namespace {

// Builds units of several kinds and reads the words and bars that float over them. The values of
// Kind are the IDs of the unit rows loaded in SetUp. Add makes a unit from a record that a test
// may alter, Introduce sends news of a player through the client's events, and Seen lets time pass
// and joins the visible labels into one string. Field, Room and network client are shared state
// that TearDown closes again. The last test connects to a server on this machine and counts the
// requests for rescue that arrive there.
enum Kind : int { Avatar = 1, Enemy, Boss, QuietBoss, Townsman, Pet, Bare, Dummy };

class PlateTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows(
        {{"Units",
          "<Unit ID='1' Prefab='Player' Tags='AVATAR' Name='Wick'/><Unit ID='2' Prefab='Blot' Tags='ENEMY' "
          "Name='Blot'/>"
          "<Unit ID='3' Prefab='Blot' Tags='ENEMY,BOSS' Name='Crab'/><Unit ID='4' Prefab='Blot' Tags='BOSS,HIDE_HP' "
          "Name='Fog'/>"
          "<Unit ID='5' Prefab='Blot' Tags='NPC' Name='Host'/><Unit ID='6' Prefab='Blot' Tags='PET' Name='Bird'/>"
          "<Unit ID='7' Prefab='Blot' Tags='BOSS,HIDE_UI'/><Unit ID='8' Prefab='Blot' Tags='ENEMY,SHOW_DAMAGE_STAT' "
          "Name='Blot'/>"},
         {"Items",
          "<Item ID='1' Type='TITLE' Prefab='TitleLabel' Name='Keeper'/><Item ID='2' Name='Tea'/>"
          "<Item ID='3' Type='TITLE' Prefab='TitleLabel' Name='Keeper' Title='The First'/>"},
         {"Buffs", "<Buff ID='1' Tags='INVISIBLE'/>"},
         {"Maps", "<Map ID='1' Tags='RESCUE_PLAYER,NO_RESPAWN'/><Map ID='2'/>"}});
    network::JoinRoom::Result joined;
    // The player here has ID 1, the same ID for which Add makes the player's own unit.
    joined.mutable_me()->set_id(1);
    *joined.mutable_room()->add_players() = joined.me();
    Room::Initialize(joined.room(), joined.me());
  }
  void TearDown() override {
    // The client is one for the whole program, so a connection opened by a test must not last into
    // the next.
    EdgeClient::Get().CloseSilently();
    Room::Destroy();
    UnitTest::TearDown();
  }

  MovableUnit& Add(int64_t id, Kind kind, const std::function<void(network::TUnit&)>& describe = [](auto&) {}) {
    network::TUnit record;
    record.set_id(id);
    record.set_data_id(kind);
    // Bosses and townsmen get the type PET too, so what tells the kinds apart is the tags in their
    // rows.
    record.set_type(kind == Avatar ? MovableUnit::Type::PLAYER : MovableUnit::Type::PET);
    // An avatar's player has the same ID as the unit, which is how Introduce(2, ...) reaches unit
    // 2.
    record.set_player_id(kind == Avatar ? id : 0);
    record.set_name(kind == Avatar ? "Mina" : "");
    record.set_team_tag(1);
    record.set_hp(12'345);
    record.set_max_hp(12'345);
    // This comes last, so a test can override whatever was set above.
    describe(record);
    return *field->CreateUnit(record, id == 1);
  }
  static void Introduce(int64_t id, int title, const std::string& clan) {
    network::RoomPlayerUpdated update;
    update.mutable_player()->set_id(id);
    network::TPlayerPublic& known = *update.mutable_player()->mutable_public_();
    known.set_level(7);
    known.set_title_data_id(title);
    known.set_clan_name(clan);
    // The news takes the way of a packet from the socket, so no connection is needed.
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(update));
  }
  // All words that are seen, from the top and without their colours; and "bar" when there is one.
  static std::string Seen(const MovableUnit& unit, double after = 0.02) {
    // Rounded, because a quotient such as 4.9 / 0.02 may fall just short of 245 and lose a frame.
    for (int i = 0; i < std::lround(after / 0.02); i++) Pass();
    std::vector<std::string> seen;
    for (Label* label : unit.node->AllInChildren<Label>()) {
      if (label->IsActive() && !label->Text().empty())
        seen.push_back(std::regex_replace(label->Text(), std::regex("<.*?>"), ""));
    }
    // The bar is put last wherever it stands on the plate.
    if (unit.starter->bars->IsActive()) seen.push_back("bar");
    return fmt::format("{}", fmt::join(seen, "|"));
  }
};

TEST_F(PlateTest, NothingFloatsOverABodyThatIsNotThereYet) {
  struct : NullRenderer {
    // Until the flag turns, each texture is reported as missing, as if the pictures were still
    // loading. The plate exists all the while and is hidden by its opacity.
    bool IsThere(TextureId) const override { return isThere; }
    bool isThere = false;
  } renderer;
  MovableUnit& blot = Add(2, Enemy);
  Pass();
  EXPECT_EQ(blot.starter->canvasUI->opacity, 0);
  renderer.isThere = true;
  Pass();
  EXPECT_GT(blot.starter->canvasUI->opacity, 0);
}

// Each takes over the node of the one before it.
TEST_F(PlateTest, EachKindHasItsOwn) {
  // The health is 12345 throughout. With 2 extra bars the boss shows it short, as 12K, and counts
  // the current bar too: x 3. Without them there is room for 12K 345.
  const struct {
    Kind kind;
    std::function<void(network::TUnit&)> describe;
    // A townsman keeps the name of its row, Host, against the record's Other, while a pet takes
    // the record's Pip over its Bird. An avatar of the away team goes by its row's Wick, not by
    // Mina. The plain avatar at the end shows that neither the buff nor the countdown before it
    // has stayed.
    const char* seen;
  } cases[] = {
      {Boss, [](auto& unit) { unit.set_extra_hp(2); }, "Crab|12K|x 3|bar"},
      {Boss, [](auto&) {}, "Crab|12K 345|bar"},
      {QuietBoss, [](auto&) {}, "Fog"},
      {Enemy, [](auto&) {}, "Blot|bar"},
      {Townsman, [](auto& unit) { unit.set_name("Other"); }, "Host"},
      {Pet, [](auto& unit) { unit.set_name("Pip"); }, "Pip|bar"},
      {Bare, [](auto&) {}, ""},
      {Avatar, [](auto& unit) { unit.set_team_tag(Constants::TeamTag::TEAM_AWAY); }, "Wick|bar"},
      {Avatar, [](auto& unit) { unit.mutable_buffs()->add_buffs()->set_data_id(1); }, ""},
      {Avatar, [](auto& unit) { unit.set_dead(true), unit.set_respawn_at(uint32_t(edgeClock.ServerTime()) + 9); },
       "00:09"},
      {Avatar, [](auto&) {}, "  Mina"},
  };
  for (auto& one : cases) {
    MovableUnit& unit = Add(2, one.kind, one.describe);
    EXPECT_EQ(Seen(unit), one.seen);
    field->DestroyUnit(unit);
  }
}

TEST_F(PlateTest, FollowsWhatTheRoomKnowsOfThePlayer) {
  MovableUnit& mina = Add(2, Avatar);
  // The unit was made while the room did not know her, so her plate has to be renewed when this
  // arrives.
  network::PlayerJoined joined;  // after her unit
  joined.mutable_player()->set_id(2);
  edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(joined));
  EXPECT_EQ(Seen(mina), "Lv.0  Mina");
  EXPECT_EQ(Seen(Add(3, Pet, [](auto& unit) { unit.set_parent_player_id(2); })), "Bird|bar") << "who has no name yet";
  Introduce(2, 1, "Ferry");
  EXPECT_EQ(Seen(mina), "Keeper|Ferry|Lv.7  Mina");
  // Item 3 has a Title, which is shown before its Name; item 1 has none and showed its Name,
  // Keeper. An empty clan leaves no gap.
  Introduce(2, 3, "");
  EXPECT_EQ(Seen(mina), "The First|Lv.7  Mina");
  // Item 2 exists but is not of Type TITLE.
  Introduce(2, 2, "");
  EXPECT_EQ(Seen(mina), "Lv.7  Mina") << "that is no title";
}

TEST_F(PlateTest, OtherPlayersShowTheirHealthForAWhileAfterAHit) {
  MovableUnit &me = Add(1, Avatar), &mina = Add(2, Avatar);
  for (MovableUnit* unit : {&me, &mina}) Change(*unit, [](auto& record) { record.set_hp(5); });
  // 4.9 s after the loss of health the bar is there, and 0.2 s later it is gone, so it lasts about
  // 5 s. The player's own bar stays.
  EXPECT_EQ(Seen(mina, 4.9), "  Mina|bar");
  EXPECT_EQ(Seen(mina, 0.2), "  Mina");
  EXPECT_THAT(Seen(me), testing::EndsWith("bar"));
}

// All stand at one place. What is seen clearly never runs through each other, and the boss keeps its place.
TEST_F(PlateTest, InACrowdNamesGiveWay) {
  std::vector<UnitStarter*> plates;
  for (Kind kind : {Enemy, Pet, Avatar, Boss, Enemy, Townsman, Avatar})
    plates.push_back(Add(std::ssize(plates) + 2, kind).starter.Get());
  auto placeOf = [](UnitStarter* plate) { return plate->canvasUI->GlobalRect(); };
  Pass();
  // Kept as a copy, to be compared with the boss's place after the others have moved.
  const Rect boss = placeOf(plates[3]);
  // If nothing overlapped to begin with, the rest would prove nothing.
  EXPECT_TRUE(placeOf(plates[0]).Overlaps(boss)) << "at first";
  for (int i = 0; i < 100; i++) Pass();
  // Names that have faded below half may lie across others, so they are left out of the
  // comparison.
  std::erase_if(plates, [](UnitStarter* plate) { return plate->txtName->node->opacity < 0.5f; });
  // Hiding almost all of them would also end the overlaps; this rules it out.
  EXPECT_GE(plates.size(), 3);
  EXPECT_THAT(plates, testing::Contains(testing::Truly([&](auto* plate) { return placeOf(plate) == boss; })));
  for (UnitStarter* one : plates) {
    for (UnitStarter* other : plates) {
      // A common strip less than 0.02 high still counts as apart.
      const Vec2 common = placeOf(one).CommonPart(placeOf(other)).Size();
      EXPECT_TRUE(one == other || common.y < 0.02f) << one->txtName->Text() << " and " << other->txtName->Text();
    }
  }
}

TEST_F(PlateTest, ADummyCountsAndForgets) {
  MovableUnit& dummy = Add(2, Dummy);
  dummy.starter->UpdateDamageStatistics(500);
  EXPECT_EQ(Seen(dummy, 2.5), "Blot|DPS : 500|DPM : 500|bar");
  dummy.starter->UpdateDamageStatistics(40);
  // These are the figures of the second blow alone: 40 / 2 = 20 a second, and 40 * 60 / 3 = 800 a
  // minute. With the first 500 counted in, it would be 270 a second.
  EXPECT_EQ(Seen(dummy), "Blot|DPS : 20|DPM : 800|bar") << "in 2 whole seconds, and in 3 at least";
  EXPECT_EQ(Seen(dummy, 5.1), "Blot|DPS : 0|DPM : 0|bar");
  // A count is left running when the unit goes. The 5.1 s below are long enough for it to run out,
  // and it must not write on the next unit's plate.
  dummy.starter->UpdateDamageStatistics(1);
  field->DestroyUnit(dummy);
  EXPECT_EQ(Seen(Add(3, Enemy), 5.1), "Blot|bar") << "the next one has nothing of it";
}

TEST_F(PlateTest, WhoStandsByAFallenAllyAsksForRescueEachSecond) {
  TestServer server;
  EdgeClient::Get().Connect("127.0.0.1", server.port);
  server.Accept();
  // The client gets on with connecting in LateUpdate, so each look at the state calls it first.
  ASSERT_TRUE(Eventually([] { return EdgeClient::Get().LateUpdate(), EdgeClient::Get().IsConnected(); }));
  auto requests = [&] {  // up to a last word
    EdgeClient::Get().SendPacket(network::LeaveRoom());
    int count = 0;
    // Packets arrive in the order sent, so all requests made so far come before LeaveRoom, and
    // none is left over for the next case. A packet of type 0 ends the loop too.
    for (network::Packet packet; (packet = server.Receive()).type() && packet.type() != network::Packet::LeaveRoom;) {
      if (packet.type() != network::Packet::RescueUnit) continue;
      count += Utility::Get<network::RescueUnit>(packet).target_unit_id() == 2;
    }
    return count;
  };
  // Each later row differs from the first in one thing: distance, team, the helper's own death or
  // the map. Map 1 has the tag RESCUE_PLAYER, map 2 has no tags.
  const struct {
    const char* what;
    int mapID;
    float distance;
    uint32_t team;
    bool isHelperDead;
    int requests;
  } cases[] = {{"an ally", 1, 1, 1, false, 2},
               {"from too far", 1, 3, 1, false, 0},
               {"an enemy", 1, 1, 2, false, 0},
               {"both have fallen", 1, 1, 1, true, 0},
               {"on another map", 2, 1, 1, false, 0}};
  for (auto& one : cases) {
    field->resMap = ResourceMap::Get(one.mapID);
    Add(1, Avatar, [&](auto& me) { me.set_dead(one.isHelperDead); });
    MovableUnit& mina = Add(2, Avatar, [&](auto& unit) { unit.set_pos_x(one.distance), unit.set_team_tag(one.team); });
    Change(mina, [](auto& record) { record.set_dead(true); });
    // 125 frames of 0.02 s are 2.5 s, which makes 2 requests at one a second, with half a second
    // to spare on either side.
    for (int i = 0; i < 125; i++) Pass();
    EXPECT_EQ(requests(), one.requests) << one.what;
  }
}

}  // namespace
