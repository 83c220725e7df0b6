#include "net/Client.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>

#include "TestServer.h"
#include "engine/frame/Time.h"
#include "net/Link.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"

using network::Packet;

namespace {

// The game around the connections: it writes down what they say.
class ClientTest : public testing::Test, public EventListener {
 protected:
  ClientTest() {
    StopClock(1'750'000'000);
    worldClock = edgeClock = {};
    worldEvents.AddListener(this);
    edgeEvents.AddListener(this);
    clientHooks.showLoading = [this] { said.push_back("loading"); };
    clientHooks.hideLoading = [this] { said.push_back("loaded"); };
    clientHooks.skipRefreshEdge = [this](bool skip) { said.push_back(skip ? "skip" : "refresh"); };
    clientHooks.showFailure = [this](int status) { said.push_back("notice " + std::to_string(status)); };
    clientHooks.isLoginScene = [] { return false; };
  }
  ~ClientTest() override {
    world.CloseSilently();
    edge.CloseSilently();
    Frame();
    clientHooks = {};
  }

  void HandleEvent(const GameEvent& event) override {
    if (auto* packet = event.args[0].As<Packet>()) {
      said.push_back("packet " + std::to_string(packet->type()));
    } else {
      said.push_back(std::string(NameOf(event.type)));
    }
    if (onEvent) onEvent(event);
  }

  void Frame(double seconds = 0) {
    AdvanceClock(seconds);
    SampleClock();
    for (Client* client : {static_cast<Client*>(&world), static_cast<Client*>(&edge)}) {
      client->Update();
      client->LateUpdate();
    }
  }
  void Wait(double seconds) {
    for (; seconds > 0; seconds -= 0.5) Frame(0.5);
  }
  // Runs frames until `text` was said.
  bool Hears(const std::string& text) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (std::ranges::find(said, text) == said.end()) {
      if (std::chrono::steady_clock::now() > end) return false;
      usleep(500);
      Frame();
    }
    return true;
  }
  std::vector<std::string> Said() { return std::exchange(said, {}); }

  void Connect(Client& client) {
    client.Connect("127.0.0.1", server.port);
    server.Accept();
    ASSERT_TRUE(Hears(&client == &world ? "SOCKET_CONNECTED" : "EDGE_SOCKET_CONNECTED"));
    Said();
  }

  using Texts = std::vector<std::string>;
  TestServer server;
  WorldClient& world = WorldClient::Get();
  EdgeClient& edge = EdgeClient::Get();
  std::vector<std::string> said;
  std::function<void(const GameEvent&)> onEvent;
};

}  // namespace

// Whatever becomes of a request, it ends in one call, and what it has set is free again before that.
TEST_F(ClientTest, RequestsEndOnce) {
  struct Case {
    const char* name;
    std::function<void(uint64_t id)> end;
    std::string call;
  };
  const Case cases[] = {
      {"a reply",
       [&](uint64_t id) {
         network::Signup::Result result;
         result.set_status(3);
         server.Send(result, id);
       },
       "reply 3"},
      {"a damaged reply",
       [&](uint64_t id) {
         Packet packet;
         packet.set_id(id);
         packet.set_type(Packet::SignupResult);
         packet.mutable_unknown_fields()->AddLengthDelimited(Packet::SignupResult, "\x08");
         server.Send(packet);
       },
       "failed -1"},
      {"no reply", [&](uint64_t) { Wait(15.5); }, "failed -1"},
      {"the server goes", [&](uint64_t) { server.Drop(); }, "failed -1"},
      {"the client closes", [&](uint64_t) { world.CloseSilently(); }, "failed -1"},
      {"the client connects again", [&](uint64_t) { world.Reconnect(); }, "failed -1"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    Connect(world);
    world.SendPacket(
        nullptr, network::Signup(),
        [&](const network::Signup::Result& result) { said.push_back("reply " + std::to_string(result.status())); },
        {.failed = [&](int status) { said.push_back("failed " + std::to_string(status)); },
         .withLoading = true,
         .skipRefreshEdge = true});
    EXPECT_EQ(Said(), (Texts{"loading", "skip"}));
    one.end(server.Receive().id());
    ASSERT_TRUE(Hears(one.call));
    Wait(20);
    std::erase_if(said, [](auto& text) { return text.starts_with("packet") || text.starts_with("SOCKET"); });
    EXPECT_EQ(Said(), (Texts{"loaded", "refresh", one.call}));
    world.CloseSilently();
    server.Drop();
  }
}

TEST_F(ClientTest, RequestsWithoutConnectionFailAtOnce) {
  world.SendPacket(nullptr, network::Signup(), nullptr, {.failed = [&](int) { said.push_back("failed"); }});
  world.SendPacket(nullptr, network::Signup(), [](const Packet&) {}, {.withLoading = true});
  world.SendPacket(network::Signup());
  EXPECT_EQ(Said(), (Texts{"failed", "notice -1"}));
}

TEST_F(ClientTest, RoutinesCanWaitForReplies) {
  auto failed = world.Ask<network::Signup::Result>(network::Signup());
  EXPECT_TRUE(failed() && !failed);
  EXPECT_THROW(failed->status(), std::bad_optional_access);

  Connect(world);
  auto reply = world.Ask<network::Signup::Result>(network::Signup());
  EXPECT_FALSE(reply());
  network::Signup::Result result;
  result.set_status(2);
  server.Send(result, server.Receive().id());
  ASSERT_TRUE(Hears("packet 293"));
  EXPECT_TRUE(reply());
  EXPECT_EQ(reply->status(), 2);
}

TEST_F(ClientTest, ASlowServerGetsEverything) {
  Connect(world);
  network::JoinRoom request;
  request.set_spawner(std::string(10000, 'x'));
  constexpr int count = 2000;  // more than the socket holds
  for (int i = 0; i < count; i++) world.SendPacket(request);
  usleep(20000);
  for (int i = 0; i < count; i++) ASSERT_EQ(server.Receive().type(), Packet::JoinRoom) << i;
  world.SendPacket(network::Hello());
  EXPECT_EQ(server.Receive().type(), Packet::Hello);
}

TEST_F(ClientTest, TheLastWordsAreHeardBeforeTheEnd) {
  Connect(world);
  for (int i = 0; i < 100; i++) server.Send(network::PlayerLeft());
  server.Drop();
  ASSERT_TRUE(Hears("SOCKET_DISCONNECTED"));
  EXPECT_EQ(said.size(), 101u);
  EXPECT_EQ(said.back(), "SOCKET_DISCONNECTED");
}

TEST_F(ClientTest, TheLastWordsAreHeardByWhoCanSendNoMore) {
  int sockets[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
  Link::connectWithin = [&](int) { return sockets[1]; };
  world.Connect("127.0.0.1", server.port);
  Link::connectWithin = nullptr;
  Frame();
  const std::string frame = MakeFrame(Utility::MakePacket(network::Disconnected()));
  ASSERT_EQ(write(sockets[0], frame.data(), frame.size()), ssize_t(frame.size()));
  close(sockets[0]);
  world.SendPacket(network::Hello());
  Link::ExchangeAll();
  EXPECT_TRUE(world.IsDisconnected());
}

TEST_F(ClientTest, WhoeverMissesAReplyKnowsWhetherTheServerHasEndedIt) {
  Connect(world);
  world.SendPacket(nullptr, network::Login(), nullptr,
                   {.failed = [&](int) { said.push_back(world.IsDisconnected() ? "ended" : "lost"); }});
  server.Send(network::Disconnected());
  server.Drop();
  ASSERT_TRUE(Hears("ended"));
  EXPECT_EQ(Said(), (Texts{"ended", "SOCKET_DISCONNECTED"}));
}

TEST_F(ClientTest, IdsAreNeverUsedAgain) {
  uint64_t last = 0;
  for (int i = 0; i < 2; i++) {
    Connect(edge);
    for (int j = 0; j < 2; j++) {
      edge.SendPacket(network::StartGame());
      uint64_t id = server.Receive().id();
      EXPECT_GT(id, last);
      last = id;
    }
  }
}

TEST_F(ClientTest, QueuedPacketsWaitForTheLogin) {
  world.QueuePacket(nullptr, network::Signup(), [&](const Packet&) { said.push_back("reply"); }, {.withLoading = true});
  Connect(world);
  Wait(30);
  Connect(world);
  EXPECT_EQ(Said(), Texts{});
  world.logined = true;
  Frame();
  EXPECT_TRUE(world.HasQueuedPackets());
  server.Send(network::PlayerUpdated());
  ASSERT_TRUE(Hears("packet 154"));
  server.Send(network::Signup::Result(), server.Receive().id());
  ASSERT_TRUE(Hears("reply"));
  Wait(16);
  EXPECT_EQ(std::ranges::count(said, "reply"), 1);
}

TEST_F(ClientTest, PingsAreAnsweredAndSetTheClock) {
  Connect(world);
  auto ping = [&](double ahead) {
    network::Ping message;
    message.set_time(Utility::GetSystemTime() + ahead);
    server.Send(message, 77);
    Packet answer = server.Receive();
    EXPECT_EQ(answer.id(), 77u);
    EXPECT_EQ(Utility::Get<network::Ping>(answer).time(), message.time());
    Frame();
    return worldClock.ahead;
  };
  EXPECT_NEAR(ping(1000), 1000, 0.1);  // far off: taken as it is
  EXPECT_NEAR(ping(1002), 1002, 0.1);  // quicker than all before
  EXPECT_NEAR(ping(992), 1002, 0.1);   // late
  server.Send(network::Ping());
  EXPECT_EQ(server.Receive().type(), Packet::Ping);
  Frame();
  EXPECT_NEAR(worldClock.ahead, 1002, 0.1);
  for (double senseless : {double(NAN), double(INFINITY), -3e38, 1e9}) {
    network::Ping message;
    message.set_time(senseless);
    server.Send(message);
    server.Receive();
    Frame();
    EXPECT_NEAR(worldClock.ahead, 1002, 0.1) << senseless;
  }
  for (int i = 0; i < 8; i++) ping(900);
  EXPECT_NEAR(worldClock.ahead, 900, 0.1) << "the server's clock was set";

  Connect(edge);
  network::Ping message;
  message.set_time(Utility::GetSystemTime() - 4);
  server.Send(message);
  server.Receive();
  Frame();
  EXPECT_NEAR(edgeClock.ahead, -4, 0.1) << "the first one of all counts as it is";

  Client::SetPaused(true);
  server.Send(network::Ping());
  EXPECT_EQ(server.Receive(50).type(), 0);
  Client::SetPaused(false);
}

TEST_F(ClientTest, SilenceEndsAConnection) {
  Connect(world);
  Wait(15);
  server.Send(network::Ping());
  server.Receive();
  Wait(19);
  EXPECT_EQ(Said(), Texts{});
  Frame(60);  // one long frame, as after a time in the background
  EXPECT_EQ(Said(), Texts{});
  Wait(2);
  EXPECT_EQ(Said(), Texts{"SOCKET_DISCONNECTED"});

  Connect(world);
  clientHooks.isLoginScene = [] { return true; };
  Wait(60);
  EXPECT_TRUE(world.IsConnected());
}

TEST_F(ClientTest, ConnectionsThatFailAreReported) {
  int port = server.port;
  for (const char* host : {"127.0.0.1", "no.such.host.invalid"}) {
    edge.Connect(host, host[0] == 'n' ? port : 1);
    EXPECT_FALSE(edge.IsConnected());
    EXPECT_TRUE(Hears("EDGE_SOCKET_CONNECT_FAILED")) << host;
    EXPECT_EQ(Said(), Texts{"EDGE_SOCKET_CONNECT_FAILED"});
  }
}

TEST_F(ClientTest, ListenersMayConnectAgainAtOnce) {
  Connect(world);
  onEvent = [&](const GameEvent& event) {
    if (event.type == GameEventType::SOCKET_DISCONNECTED) world.Reconnect();
  };
  server.Drop();
  ASSERT_TRUE(Hears("SOCKET_DISCONNECTED"));
  server.Accept();
  ASSERT_TRUE(Hears("SOCKET_CONNECTED"));
  Said();
  world.Reconnect();  // closes, and both the listener and this call connect
  server.Accept();
  ASSERT_TRUE(Hears("SOCKET_CONNECTED"));
  world.SendPacket(network::Hello());
  EXPECT_EQ(server.Receive().type(), Packet::Hello);
  EXPECT_FALSE(world.IsDisconnected());

  onEvent = nullptr;
  Said();
  server.Send(network::Disconnected());
  ASSERT_TRUE(Hears("SOCKET_DISCONNECTED"));
  EXPECT_TRUE(world.IsDisconnected());
}

TEST_F(ClientTest, PacketsWaitWhileAMapLoads) {
  Connect(edge);
  onEvent = [&](const GameEvent& event) {
    auto* packet = event.args[0].As<Packet>();
    if (packet && packet->type() == Packet::WelcomeField) edge.GatherPackets();
  };
  server.Send(network::WelcomeField());
  server.Send(network::UnitJoined());
  server.Send(network::UnitMove());
  server.Send(network::Ping());
  server.Receive();  // pings are answered all the time, and what came before this one is here
  Frame();
  EXPECT_EQ(Said(), Texts{"packet 114"});
  EXPECT_TRUE(edge.TakeUnitPackets().batches.empty());
  edge.ProcessGatheredPackets();
  EXPECT_EQ(Said(), Texts{"packet 115"});
  EXPECT_EQ(edge.TakeUnitPackets().batches.size(), 1u);
}

TEST_F(ClientTest, UnitsComeInTheOrderOfTheirUse) {
  Connect(edge);
  network::UnitMove move;
  move.set_unit_id(1);
  server.Send(move);
  network::UnitKnockbacked push;
  push.set_unit_id(4);
  server.Send(push);
  network::PackedUnitPackets batch;
  batch.add_unit_moves()->set_unit_id(2);
  server.Send(batch);
  network::CompressedPackedUnitPackets compressed;
  compressed.set_packet("damaged");
  server.Send(compressed);
  batch.mutable_unit_moves(0)->set_unit_id(3);
  compressed.set_packet(Utility::Compress(batch.SerializeAsString()));
  server.Send(compressed);
  server.Send(network::Ping());
  server.Receive();
  Frame();

  UnitPackets units = edge.TakeUnitPackets();
  std::vector<int64_t> moved;
  for (auto& one : units.batches) moved.push_back(one.unit_moves(0).unit_id());
  EXPECT_EQ(moved, (std::vector<int64_t>{2, 3, 1}));
  ASSERT_EQ(units.knockbacks.size(), 1u);
  EXPECT_EQ(units.knockbacks[0].unit_id(), 4);
  EXPECT_EQ(Said(), Texts{});

  server.Send(move);
  server.Send(network::Ping());
  server.Receive();
  Frame();
  Connect(edge);
  EXPECT_TRUE(edge.TakeUnitPackets().batches.empty());
}

TEST_F(ClientTest, NumbersArriveFiniteAndBounded) {
  Connect(edge);
  network::PackedUnitPackets batch;
  auto& move = *batch.add_unit_moves();
  move.set_pos_x(NAN);
  move.set_pos_y(-12.5f);
  move.set_vel_x(-3e38f);
  move.set_timestamp(INFINITY);
  batch.add_unit_part_updates()->mutable_unit()->set_move_speed(NAN);
  server.Send(batch);
  network::CompressedPackedUnitPackets compressed;
  compressed.set_packet(Utility::Compress(batch.SerializeAsString()));
  server.Send(compressed);
  server.Send(network::Ping());
  server.Receive();
  Frame();

  UnitPackets units = edge.TakeUnitPackets();
  for (auto& arrived : {units.batches.at(0), units.batches.at(1)}) {
    EXPECT_EQ(arrived.unit_moves(0).pos_x(), 0);
    EXPECT_EQ(arrived.unit_moves(0).pos_y(), -12.5f);
    EXPECT_EQ(arrived.unit_moves(0).vel_x(), -1e4f);
    EXPECT_EQ(arrived.unit_moves(0).timestamp(), UINT32_MAX);
    EXPECT_FALSE(arrived.unit_part_updates(0).unit().has_move_speed()) << "so the unit keeps its speed";
  }

  network::GetStats::Result sheet;  // stats may be huge
  for (float stat : {NAN, 5e20f, INFINITY}) sheet.add_stats(stat);
  auto stats = Utility::Get<network::GetStats::Result>(Utility::MakePacket(sheet)).stats();
  EXPECT_EQ(std::vector(stats.begin(), stats.end()), (std::vector{0.0f, 5e20f, 1e30f}));
}

TEST_F(ClientTest, TooLongABatchEndsTheConnection) {
  Connect(edge);
  network::CompressedPackedUnitPackets compressed;
  compressed.set_packet(Utility::Compress(std::string(maxMessageSize + 1, '\0')));
  server.Send(compressed);
  EXPECT_TRUE(Hears("EDGE_SOCKET_DISCONNECTED"));
}
