#include "../net/TestServer.h"
#include "ShellTest.h"
#include "core/ItemIDs.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/Ask.h"

namespace {

struct RequestTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(<Item ID="1"><Type>UTILITY</Type></Item><Item ID="2"><Type>TICKET</Type></Item>)"}});
  }
  ~RequestTest() override {
    WorldClient::Get().CloseSilently();
    EdgeClient::Get().CloseSilently();
    Until([] { return true; });  // they notice the end
  }

  bool Until(const std::function<bool()>& condition) {
    return Eventually([&] {
      WorldClient::Get().LateUpdate();
      EdgeClient::Get().LateUpdate();
      return condition();
    });
  }
  void Connect(Client& client) {
    client.Connect("127.0.0.1", server.port);
    server.Accept();
    ASSERT_TRUE(Until([&] { return client.IsConnected(); }));
  }

  TestServer server;
};

}  // namespace

TEST_F(RequestTest, UsesItems) {
  Connect(WorldClient::Get());
  network::LoginResult login;
  *login.mutable_player()->mutable_private_bag()->add_items() = Item(7, 1);
  MyPlayer& player = Login(login);

  bool isUsed = false;
  UseCashItemByDataID(nullptr, 2);  // which the player does not have
  UseCashItemByDataID(nullptr, 1, {.param1 = 4}, [&] { isUsed = true; });
  network::Packet packet = server.Receive();
  auto request = Utility::Get<network::UseCashItem>(packet);
  EXPECT_EQ(request.item_id(), 7);
  EXPECT_EQ(request.param1(), 4);

  // The field hears of a utility's many changes once, when all are there.
  network::CashItemUpdated change;
  *change.add_items() = Item(7, 1, 0);
  *change.add_items() = Item(8, 2);
  Push(change);
  server.Send(network::UseCashItem::Result(), packet.id());
  EXPECT_TRUE(Until([&] { return isUsed; }));
  EXPECT_TRUE(player.HasItem(2));
  EXPECT_EQ(host.edgeLogins, 1);
}

TEST_F(RequestTest, TakesStats) {
  MyPlayer& player = Login();
  std::string heard;
  auto done = [&](bool worked) { heard += worked ? "yes " : "no "; };
  player.UpdateStats(nullptr, false, done);  // without a unit
  playState.unitID = 3;
  player.UpdateStats(nullptr, false, done);  // without a connection
  EXPECT_EQ(heard, "no no ");

  Connect(EdgeClient::Get());
  player.UpdateStats(nullptr, false, done);
  for (int i = 0; i < 2; i++) {
    network::Packet packet = server.Receive();
    auto request = Utility::Get<network::GetStats>(packet);
    network::GetStats::Result result;
    result.add_stats(request.raw() ? 5 : 50);
    server.Send(result, packet.id());
  }
  EXPECT_TRUE(Until([&] { return player.stats.rawData[0] > 0; }));
  EXPECT_EQ(heard, "no no yes ");
  EXPECT_EQ(player.stats[UnitStat::HP], 50);
  EXPECT_EQ(player.stats.AdaptiveForce(), 0);  // which the list is too short for
}
