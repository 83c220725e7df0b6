#pragma once
// A play container, and an edge server that says what the test wants. The tables are the test's, all else is the
// game's.
#include <gmock/gmock.h>

#include "../net/TestServer.h"
#include "../shell/ShellTest.h"
#include "engine/figures/Pool.h"
#include "engine/template/Template.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

struct FieldTest : ShellTest {
  explicit FieldTest(std::map<std::string, std::string> tables) {
    tables["Units"] += R"(<Unit ID="1" Prefab="Blot"/>)";
    LoadTables(std::move(tables));
    SetContentFolder("build/content");
    Login();
    EdgeClient::Get().Connect("127.0.0.1", server.port);
    server.Accept();
    field = Scene()->Add("Field")->Add<GameContainer>();
    EXPECT_TRUE(Passes([] { return EdgeClient::Get().IsConnected(); }));
  }
  ~FieldTest() override {
    EdgeClient::Get().CloseSilently();
    EdgeClient::Get().ProcessGatheredPackets();  // as the next scene does
    QuickMove::HandleArrival();
    Room::Destroy();
    ResetScene();
    EmptyPools();
    ForgetTemplates();
    RunFrame();
    SetContentFolder("build/content");
  }

  void Frame() {
    AdvanceClock(0.02);
    RunFrame();
    EdgeClient::Get().Update();
    EdgeClient::Get().LateUpdate();
  }
  void Pass(double seconds) {
    for (int i = 0; i < int(seconds / 0.02 + 0.5); i++) Frame();
  }
  bool Passes(std::function<bool()> condition) {
    return Eventually([&] { return Frame(), condition(); });
  }

  // The player's unit has the id 1.
  void Welcome(int mapID, int64_t otherID, Vec2 place = {}) {
    network::WelcomeField welcome;
    welcome.mutable_field()->set_data_id(mapID);
    *welcome.mutable_me() = Unit(1, 1, place);
    *welcome.add_units() = Unit(1);
    *welcome.add_units() = Unit(otherID);
    server.Send(welcome);
  }
  void Enter(int mapID, Vec2 place = {}) {
    size_t before = Count(GameEventType::MAP_LOADED);
    Welcome(mapID, 5, place);
    ASSERT_TRUE(Passes([&] { return Count(GameEventType::MAP_LOADED) > before && !field->IsLoadingMap(); }));
  }
  // Tells the container of the room, as the game does when the player enters one.
  static void SetRoom(int state, int wave = 0) {
    network::JoinRoom::Result joined;
    joined.mutable_room()->set_state(state);
    joined.mutable_room()->set_wave(wave);
    Room::Initialize(joined.room(), joined.me());
    gameEvents.DispatchEvent(GameEventType::MY_ROOM_UPDATED);
  }
  static network::TUnit Unit(int64_t id, int dataID = 1, Vec2 place = {}) {
    network::TUnit unit;
    unit.set_id(id);
    unit.set_data_id(dataID);
    unit.set_type(MovableUnit::Type::PET);
    unit.set_pos_x(place.x);
    unit.set_pos_y(place.y);
    return unit;
  }

  // All of that kind that the client has sent since the last look.
  template <class Message>
  std::vector<Message> Heard() {
    EdgeClient::Get().SendPacket(network::LeaveRoom());  // marks the end
    std::vector<Message> found;
    for (network::Packet packet; (packet = server.Receive()).type() != network::Packet::LeaveRoom && packet.type();) {
      if (packet.type() == Utility::TypeOf(Message())) found.push_back(Utility::Get<Message>(packet));
    }
    return found;
  }

  TestServer server;
  GameContainer* field;
};
