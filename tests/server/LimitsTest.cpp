// What the servers promise whatever a client sends, and whenever they are ended.
#include "../engine/TestTools.h"
#include "Visitor.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/rooms.pb.h"

namespace {

struct LimitsTest : testing::Test {
  LimitsTest() { StopClock(1'750'000'000); }

  struct Guest {
    explicit Guest(LocalServers& servers)
        : world(servers, servers.options.worldPort), edge(servers, servers.options.edgePort) {
      network::LoginEdge request;
      request.set_sns_id(world.Ask<network::LoginResult>(network::Login()).sns_id());
      request.set_chain_id(1);
      edge.Send(request);
      edge.Await<network::WelcomeField>();
    }
    int SignUp(std::string_view name) {
      network::Signup request;
      request.set_name(std::string(name));
      return world.Ask<network::Signup::Result>(request).status();
    }
    Visitor world, edge;
  };

  TempFolder folder;
};

TEST_F(LimitsTest, ANameIsOneThatCanBeStoredAndIsStoredBeforeItIsConfirmed) {
  using namespace std::literals;
  LocalServers servers({.folder = folder.path});
  Guest guest(servers);
  for (std::string_view name : {"a\nb\0c"sv, "\xff\xfe!!"sv, "\xed\xa0\x80"sv}) {
    EXPECT_EQ(guest.SignUp(name), StatusCode::WRONG_NAME);
  }
  EXPECT_EQ(guest.SignUp("등불지기"), StatusCode::SUCCESS);
  EXPECT_NE(ReadTestFile(folder / "accounts.json").find("등불지기"), std::string::npos);
}

TEST_F(LimitsTest, AFloodOfSkillsDoesNotReachTheOthers) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers), rude(servers);
  network::PackedUnitPackets flood;
  for (int i = 0; i < 3000; i++) flood.add_unit_shot_skills()->set_data_skill_id(1001);
  rude.edge.Send(flood);
  rude.edge.Send(network::LeaveRoom());
  int uses = 0;
  calm.edge.Next([&](const network::Packet& packet) {
    uses += packet.type() == network::Packet::UnitShotSkill;
    return packet.type() == network::Packet::PlayerLeft;
  });
  EXPECT_GT(uses, 100);
  EXPECT_LT(uses, 500);
}

}  // namespace
