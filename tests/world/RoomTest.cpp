#include "world/Room.h"

#include <gmock/gmock.h>

#include "../shell/ShellTest.h"
#include "core/Constants.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/scenes/RoomScenes.h"

using testing::ElementsAre;

namespace {

struct RoomTest : ShellTest {
  RoomTest() {
    LoadTables({{"Maps", R"(<Map ID="5001" Mode="6"/><Map ID="7"/>)"}});
    Login();
  }
  ~RoomTest() override { Room::Destroy(); }

  // The room as the server tells it, with the player and one more.
  static network::TRoom Record(int state, int wave = 0, int mapID = 7) {
    network::TRoom room;
    room.set_id(3);
    room.set_map_id(mapID);
    room.set_state(state);
    room.set_wave(wave);
    room.add_players()->set_id(1);
    room.add_players()->set_id(2);
    return room;
  }
  void Enter(const network::TRoom& record) {
    network::JoinRoom::Result joined;
    *joined.mutable_room() = record;
    *joined.mutable_me() = record.players(0);
    roomHooks.begin(joined);
    events.clear();
  }
  static void Tell(const google::protobuf::Message& message) {
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(message));
  }
  static void Update(const network::TRoom& record) {
    network::RoomUpdated update;
    *update.mutable_room() = record;
    Tell(update);
  }
  std::vector<int64_t> Told(GameEventType type) const {
    std::vector<int64_t> first;
    for (const GameEvent& event : events) {
      if (event.type == type) first.push_back(event.args[0].Number());
    }
    return first;
  }
};

}  // namespace

TEST_F(RoomTest, ThePlayersOwnEntryKeepsWhatAnUpdateLeavesOut) {
  network::TRoom record = Record(RoomState::IDLE);
  record.mutable_players(0)->mutable_public_()->set_name("Mina");
  Enter(record);
  Update(Record(RoomState::IDLE));
  EXPECT_EQ(Room::Get()->GetRoomPlayer(1)->public_().name(), "Mina");
}

TEST_F(RoomTest, ARunFromStartToEnd) {
  Enter(Record(RoomState::IDLE));
  for (int state : {RoomState::FINAL_READY, RoomState::PLAYING, RoomState::PLAYING, RoomState::WILL_ENDED}) {
    Update(Record(state));
    EXPECT_EQ(Room::Get()->IsStarted(), state >= RoomState::PLAYING);
  }
  network::TRoom other = Record(RoomState::IDLE);
  other.mutable_players()->DeleteSubrange(0, 1);
  Update(other);  // the player is not in it
  Update(Record(RoomState::ENDED));
  Update(Record(RoomState::ENDED));
  EXPECT_FALSE(Room::Get()->IsStarted());
  EXPECT_THAT(Told(GameEventType::ROOM_STATE_UPDATED),
              ElementsAre(RoomState::FINAL_READY, RoomState::WILL_ENDED, RoomState::ENDED));
  EXPECT_EQ(Preferences().GetInt(Constants::Key::PLAY_COUNTER, 0), 1);

  Update(Record(RoomState::PLAYING));  // once more
  Update(Record(RoomState::ENDED));
  EXPECT_EQ(Preferences().GetInt(Constants::Key::PLAY_COUNTER, 0), 2);
}

TEST_F(RoomTest, WavesAreTold) {
  Enter(Record(RoomState::PLAYING, 2));
  Update(Record(RoomState::PLAYING, 3));
  Update(Record(RoomState::PLAYING, 3));
  Update(Record(RoomState::IDLE, 0));
  EXPECT_THAT(Told(GameEventType::ROOM_WAVE_UPDATED), ElementsAre(3));
}

TEST_F(RoomTest, PlayersComeAndGo) {
  Enter(Record(RoomState::IDLE));
  network::PlayerJoined joined;
  joined.mutable_player()->set_id(5);
  Tell(joined);
  EXPECT_EQ(Room::Get()->GetOtherTRoomPlayer(0)->id(), 2);
  EXPECT_EQ(Room::Get()->GetOtherTRoomPlayer(9)->id(), 5);
  network::PlayerLeft left;
  left.set_player_id(2);
  Tell(left);
  EXPECT_EQ(Room::Get()->GetOtherTRoomPlayer(0)->id(), 5);
  network::RoomPlayerUpdated late;
  late.mutable_player()->set_id(2);
  Tell(late);
  EXPECT_EQ(Room::Get()->GetRoomPlayer(2), nullptr);
}

TEST_F(RoomTest, WhatTheServerLeavesOutOfThePlayerStays) {
  network::TRoom record = Record(RoomState::IDLE);
  record.mutable_players(0)->mutable_game()->set_power(40);
  Enter(record);
  Update(Record(RoomState::IDLE));
  EXPECT_EQ(playState.power, 40);
  EXPECT_FALSE(Room::Get()->MyTRoomPlayer().has_clan());
}

// What is tried on there stays there.
TEST_F(RoomTest, TrainingGroundsLendEquipment) {
  network::TRoom record = Record(RoomState::IDLE, 0, 5001);
  network::TItem& own = *record.mutable_players(0)->mutable_game()->add_equip_items();
  own.set_id(8);
  own.set_data_id(40);
  own.set_level(3);
  Enter(record);
  network::TItem better = own;
  better.set_level(30);
  Room::Get()->SetMyPlayerTempEquipItem(std::make_shared<const network::TItem>(better));
  EXPECT_EQ(Room::Get()->GetMyEquipItemLevel(40), 30);
  EXPECT_EQ(Room::Get()->MyTRoomPlayer().game().equip_items(0).level(), 3);
  EXPECT_EQ(Room::Get()->GetMyEquipItemLevel(41), 1);
  Enter(record);
  EXPECT_EQ(Room::Get()->GetMyEquipItemLevel(40), 3);
}
