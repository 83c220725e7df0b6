/*
 * Runs the client's Greeter against LocalServers in one process and judges the connection by the
 * lines it says. Each Frame turns the servers, moves the clock on and then runs the client, and
 * Hears repeats that until a text turns up. The test leads one client through signing in, servers
 * that fall silent, servers that stop and return, and finally a TestServer that answers with
 * nonsense.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "../engine/TestTools.h"
#include "../net/TestServer.h"
#include "core/Clock.h"
#include "engine/frame/Time.h"
#include "engine/storage/UserFolder.h"
#include "net/messages/units.pb.h"
#include "server/LocalServers.h"
#include "server/greet/Greeter.h"

namespace {

struct GreetTest : testing::Test {
  GreetTest() {
    ChooseUserFolder("test", user.path);
    StopClock(Utility::GetSystemTime());
  }

  void Greet(int port) {
    greeter.reset();
    greeter.emplace("127.0.0.1:" + std::to_string(port), [this](auto& line) { said.push_back(line); });
  }

  void Frame() {
    if (servers && !isStalled) servers->Turn();
    AdvanceClock(0.05);  // the client's seconds pass quickly
    greeter->Frame();
  }
  bool Hears(const std::string& text) {
    // Only lines said from here on count. Without this, a second wait for the same text would be
    // met by the old line.
    said.clear();
    return Eventually([&] {
      Frame();
      return std::ranges::any_of(said, [&](auto& line) { return line.find(text) != line.npos; });
    });
  }

  TempFolder user, folder;
  // This reads folder.path, so folder has to be declared above it.
  ServerOptions options{.folder = folder.path, .pingSeconds = 0.02};
  std::optional<LocalServers> servers;
  bool isStalled = false;
  std::optional<Greeter> greeter;
  std::vector<std::string> said;
};

}  // namespace

// The game's own client, through all that can become of its servers.
TEST_F(GreetTest, TheWholeWay) {
  servers.emplace(options);
  // Keeps the options the servers really run with, so that the later restart uses the port the
  // client knows.
  options = servers->options;
  Greet(options.worldPort);
  ASSERT_TRUE(Hears("Signed in as player 1 "));
  ASSERT_TRUE(Hears("There is unit"));
  ASSERT_GE(greeter->Units().size(), 3u);
  auto places = [&] {
    std::vector<float> all;
    for (auto& [id, unit] : greeter->Units()) all.push_back(unit.pos_x());
    return all;
  };
  std::vector<float> before = places();
  EXPECT_TRUE(Eventually([&] {
    Frame();
    return places() != before;
  }));

  isStalled = true;
  EXPECT_TRUE(Hears("DISCONNECTED"));
  isStalled = false;
  EXPECT_TRUE(Hears("There is unit"));

  servers.reset();
  EXPECT_TRUE(Hears("DISCONNECTED"));
  EXPECT_TRUE(Hears("CONNECT_FAILED"));
  servers.emplace(options);
  EXPECT_TRUE(Hears("Signed in as player 1 "));
  EXPECT_TRUE(Hears("There is unit"));

  TestServer mad;
  Greet(mad.port);
  mad.Accept();
  ASSERT_TRUE(Eventually([&] {
    // Frame is not used here, so the clock is not pushed on while the Hello is awaited.
    greeter->Frame();
    return mad.Receive(0).type() == network::Packet::Hello;
  }));
  network::Packet nonsense;
  nonsense.set_id(1);
  nonsense.set_type(network::Packet::HelloResult);
  nonsense.mutable_unknown_fields()->AddLengthDelimited(nonsense.type(), "\x08");
  for (int id = 1; id < 10; id++) {  // one of them is the request's
    nonsense.set_id(uint64_t(id));
    mad.Send(nonsense);
  }
  EXPECT_TRUE(Hears("DISCONNECTED"));
}
