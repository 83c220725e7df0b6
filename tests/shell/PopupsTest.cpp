#include <gmock/gmock.h>

#include "../engine/TestTools.h"
#include "../net/TestServer.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "shell/GameManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<std::string>;
Texts said;
Texts Said() { return std::exchange(said, {}); }

// Writes down what happens to it.
class Sample : public UIPopup {
  FIELDS(UIPopup)
 public:
  void Initialize() { said.push_back("Initialize"); }
  void InitializeUsingToken(const Texts& tokens) override {
    for (auto& token : tokens) said.push_back("token " + token);
  }
  void Created() override {
    UIPopup::Created();
    said.push_back("Created");
  }
  void Activated() override {
    said.push_back("Activated");
    UIPopup::Activated();
  }
  void Refresh() override { said.push_back("Refresh"); }
  void HandleEvent(const GameEvent& event) override {
    said.push_back(std::string(NameOf(event.type)) + " " + std::to_string(event.args[0].Number()));
  }
  void OnCancel() override {
    said.push_back("cancel " + node->name);
    UIPopup::OnCancel();
  }
  void Destroyed() override { said.push_back("Destroyed"); }
};
REGISTER(Sample)

class Shy : public UIPopup {
  FIELDS(UIPopup)
 public:
  void Initialize() { said.push_back("Initialize"); }
  void Created() override {
    UIPopup::Created();
    Hide();
  }
};
REGISTER(Shy)

class Popups : public testing::Test {
 protected:
  Popups() {
    WriteTestFile(files / "screens/Plain.xml", "<Sample cancelable='true'/>");
    WriteTestFile(files / "screens/Stubborn.xml", "<Sample/>");
    WriteTestFile(files / "screens/Low.xml", "<Sample cancelable='true' priority='-5'/>");
    WriteTestFile(files / "screens/Kept.xml", "<Sample pooled='true'/>");
    WriteTestFile(files / "screens/Shy.xml", "<Shy/>");
    WriteTestFile(files / "screens/NoScreen.xml", "<Node/>");
    SetContentFolder(files.path);
    StopClock(1000);
    Said();
  }
  ~Popups() override {
    ResetScene();
    Frame();
    ForgetTemplates();
    FreeDestroyed();
    SetContentFolder("build/content");
  }

  static void Frame(double seconds = 0.1) {
    AdvanceClock(seconds);
    RunFrame();
  }
  static Texts Drawn() {
    Texts names;
    for (Node* node : SceneCanvas()->Find("Popups")->Children()) names.push_back(node->name);
    return names;
  }

  TempFolder files;
  GameManager& game = GameManager::Get();
};

}  // namespace

TEST_F(Popups, LiveInOrder) {
  game.ShowPopup<Sample>();  // there is no Sample.xml
  EXPECT_THAT(Said(), IsEmpty());

  auto popup = game.ShowPopup("Plain");
  static_cast<Sample&>(*popup).Initialize();
  EXPECT_THAT(Said(), ElementsAre("Created", "Activated", "POPUP_SHOWN 0", "Initialize"));
  Frame();
  EXPECT_THAT(Said(), ElementsAre("Refresh"));

  popup->onHide.Add(popup.Get(), [&] {
    said.push_back(game.GetPopup("Plain") ? "open" : "closed");
    popup->Hide();  // once is enough
  });
  popup->Hide();
  EXPECT_THAT(Said(), ElementsAre("open", "Destroyed"));
  EXPECT_FALSE(popup);
  EXPECT_THAT(game.Popups(), IsEmpty());
}

TEST_F(Popups, MayCloseAtOnce) {
  auto popup = game.ShowPopup<Shy>();
  EXPECT_FALSE(popup);
  popup->Initialize();  // whoever opened it need not know
  EXPECT_THAT(Said(), ElementsAre("Initialize"));
  EXPECT_THAT(Drawn(), IsEmpty());
}

TEST_F(Popups, MissWhatHappensWhileHidden) {
  auto popup = game.ShowPopup("Kept");
  Frame();
  popup->Hide();
  popup->Hide();  // it is closed already
  Said();
  for (auto type : {GameEventType::MY_PLAYER_ITEM_UPDATED, GameEventType::MY_PLAYER_ITEM_UPDATED,
                    GameEventType::SOCKET_GOT_PACKET, GameEventType::MY_PLAYER_UPDATED}) {
    gameEvents.DispatchEvent(type, 7);
  }
  EXPECT_THAT(Said(), IsEmpty());

  auto again = game.ShowPopup("Kept");
  static_cast<Sample&>(*again).Initialize();
  EXPECT_EQ(again, popup);
  EXPECT_THAT(Said(), ElementsAre("Activated", "MY_PLAYER_ITEM_UPDATED 0", "MY_PLAYER_UPDATED 0", "POPUP_SHOWN 0",
                                  "Initialize"));
  Frame();
  EXPECT_THAT(Said(), ElementsAre("Refresh"));
  EXPECT_NE(game.ShowPopup("Kept"), popup);  // while the first is open
  EXPECT_THAT(game.Popups(), testing::SizeIs(2));
}

TEST_F(Popups, TakeTheirArgumentsFromLinks) {
  for (auto [link, tokens] : {std::pair<const char*, Texts>{"Plain", {}},
                              {"Plain:", {"token "}},
                              {"Plain:3:7", {"token 3", "token 7"}},
                              {"Plain::7:", {"token ", "token 7", "token "}}}) {
    EXPECT_TRUE(game.ShowPopup(link)) << link;
    std::erase_if(said, [](auto& text) { return !text.starts_with("token"); });
    EXPECT_EQ(Said(), tokens) << link;
  }
  for (const char* link : {"", ":3", "NoScreen", "Missing:1", "../screens/Plain"})
    EXPECT_FALSE(game.ShowPopup(link)) << link;
}

TEST_F(Popups, LieByPriorityAndCloseByAge) {
  game.ShowPopup("Plain");
  game.ShowPopup("Low");
  EXPECT_THAT(Drawn(), ElementsAre("Low", "Plain"));
  game.ShowPopup("Stubborn");
  EXPECT_THAT(Drawn(), ElementsAre("Low", "Plain", "Stubborn"));
  Said();

  EXPECT_TRUE(game.BackPopup());  // the latest one keeps the key to itself
  EXPECT_THAT(Said(), IsEmpty());
  game.GetPopup("Stubborn")->Hide();
  Said();
  EXPECT_TRUE(game.BackPopup());
  EXPECT_THAT(Said(), ElementsAre("cancel Low", "Destroyed"));
  EXPECT_TRUE(game.BackPopup());
  EXPECT_THAT(Said(), ElementsAre("cancel Plain", "Destroyed"));
  EXPECT_FALSE(game.BackPopup());
}

TEST_F(Popups, HearRepliesAfterTheirEndUnlessTheyRefuse) {
  TestServer server;
  WorldClient& world = WorldClient::Get();
  world.Connect("127.0.0.1", server.port);
  server.Accept();
  auto turn = [&] {
    world.LateUpdate();
    return world.IsConnected();
  };
  ASSERT_TRUE(Eventually(turn));

  auto popup = game.ShowPopup("Plain");
  auto ask = [&](const char* name, bool checkPopupDestroyed) {
    popup->SendPacket(network::GetServers(),
                      [name](const network::Packet&) { said.push_back(std::string("reply ") + name); },
                      {.failed = [name](int) { said.push_back(std::string("failure ") + name); },
                       .checkPopupDestroyed = checkPopupDestroyed});
    return server.Receive().id();
  };
  uint64_t answered[] = {ask("1", false), ask("2", true)};
  ask("3", false);
  ask("4", true);
  popup->Hide();
  Frame();
  Said();
  for (uint64_t id : answered) server.Send(network::GetServers::Result(), id);
  EXPECT_TRUE(Eventually([&] { return turn(), !said.empty(); }));
  server.Drop();
  EXPECT_TRUE(Eventually([&] { return !turn() && said.size() >= 2; }));
  EXPECT_THAT(Said(), ElementsAre("reply 1", "failure 3"));
}
