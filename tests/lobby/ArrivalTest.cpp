// From the start of the program to the lobby, against the real local servers.
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <optional>

#include "../engine/TestTools.h"
#include "core/Constants.h"
#include "core/EventBus.h"
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/controls/TextInput.h"
#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/units.pb.h"
#include "platform/AdManager.h"
#include "platform/SignIn.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Tables.h"
#include "server/edge/Respawn.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"
#include "shell/QuickMove.h"
#include "shell/SceneLoader.h"
#include "shell/login/LoginTexts.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Scene_Login.h"
#include "ui/lists/UITableView.h"

using testing::ElementsAre;
using testing::IsEmpty;
namespace fs = std::filesystem;

namespace {

// The device with its configuration, and the place of the servers. They stay the same from test to test.
struct World {
  World() {
    int port = 20000 + getpid() % 20000;
    options = {.folder = folder / "server",
               .packs = folder / "packs",
               .worldPort = port,
               .edgePort = port + 1,
               .packsPort = port + 2,
               .pingSeconds = 0.2};
    std::string packsAddress = "http://127.0.0.1:" + std::to_string(options.packsPort) + "/";
    WriteTestFile(folder / "Config.xml", "<Config><ServerHost>127.0.0.1:" + std::to_string(port) +
                                             "</ServerHost><UpdateUrlPrefix>" + packsAddress +
                                             "</UpdateUrlPrefix><UpdateOriginUrlPrefix>" + packsAddress +
                                             "</UpdateOriginUrlPrefix></Config>");
    setenv("CONFIG", (folder / "Config.xml").c_str(), 1);
    ChooseUserFolder("test", folder / "player");
    fs::create_directories(options.folder);
    fs::copy("build/packs/server", options.packs, fs::copy_options::recursive);
    SetContentFolder("build/content");
    LoadTables();
    SetContentFolder("build/packs/start");  // the rest has to be downloaded
    for (const std::string& name : ListContent("art")) LoadAtlas(name);
  }

  TempFolder folder;
  ServerOptions options;
};
World& TheWorld() {
  static World world;
  return world;
}

struct Arriving : testing::Test, EventListener {
  static void SetUpTestSuite() { TheWorld(); }
  static void TearDownTestSuite() {
    ForgetTemplates();
    FreeDestroyed();
  }

  Arriving() {
    StopClock(1'750'000'000);
    Preferences().DeleteAll();
    for (const char* secret : {Constants::Key::SNS_ID, Constants::Key::GUEST_SNS_ID}) Secrets().Delete(secret);
    selectedChainID.Set(-1);
    options = TheWorld().options;
    Restart();
    gameEvents.AddListener(this);
    edgeEvents.AddListener(this);
    SceneLoader::Get().GoScene(SceneLoader::login, true);
  }
  ~Arriving() override {
    WorldClient::Get().CloseSilently();
    EdgeClient::Get().CloseSilently();
    ResetScene();
    Pass(0.1);
  }

  void Restart() {
    servers.reset();
    servers.emplace(options);
  }

  void HandleEvent(const GameEvent& event) override {
    auto* screen = event.type == GameEventType::POPUP_SHOWN ? event.args[0].As<std::string>() : nullptr;
    if (screen && *screen != "Popup_Toast") shown.push_back(*screen);
    auto* packet = event.args[0].As<network::Packet>();
    edgeLogins += packet && packet->type() == network::Packet::LoginEdgeResult;
  }

  // The game's clock runs four times as fast as that of the servers.
  void Frame() {
    static auto last = std::chrono::steady_clock::now();
    auto now = std::chrono::steady_clock::now();
    AdvanceClock(std::min(std::chrono::duration<double>(now - last).count() * 4, 0.1));
    last = now;
    servers->Turn(1);
    RunPosted();
    RunFrame();
  }
  void Pass(double seconds) {
    for (double end = Time().real + seconds; Time().real < end;) Frame();
  }
  template <class Condition>
  bool Until(Condition condition) {
    return Eventually([&] { return Frame(), condition(); });
  }

  template <class Condition>
  bool PlayUntil(Condition condition) {
    return Until([&] { return condition() || (GoAlong(), false); });
  }
  // Does what the game asks a new player for.
  void GoAlong() {
    if (auto alert = game.GetPopup<Popup_Alert>()) return alert->OnOK();
    if (auto policy = game.GetPopup<Popup_Policy>()) {
      for (const char* toggle : {"Terms", "Privacy"}) policy->node->Find<Toggle>(toggle)->Set(true);
      if (!game.IsLoading()) policy->node->Find<Button>("Confirm")->click();
      return;
    }
    if (auto choice = game.GetPopup("Popup_SelectEdgeServer")) {
      for (Button* server : choice->node->Find("Servers")->AllInChildren<Button>()) {
        if (server->IsActive()) return server->click();
      }
      return;
    }
    Node* signIn = game.scene ? game.scene->node->Find("Guest") : nullptr;
    if (signIn && signIn->IsActive()) dynamic_cast<Scene_Login&>(*game.scene).LoginAsGuest();
  }

  static bool IsInLobby() {
    return SceneLoader::Get().SceneName() == SceneLoader::lobby && !SceneLoader::Get().IsLoading() &&
           EdgeClient::Get().logined;
  }
  void Arrive() {
    ASSERT_TRUE(PlayUntil(IsInLobby));
    Pass(0.1);
    game.HideAllPopups();
    shown.clear();
  }
  std::string AlertText() {
    std::string text;
    auto alert = game.GetPopup<Popup_Alert>();
    if (!alert) return text;
    for (Label* label : alert->node->Find("panelDesc")->AllInChildren<Label>()) {
      if (label->node->IsActive()) text += label->Text();
    }
    return text;
  }

  GameManager& game = GameManager::Get();
  ServerOptions options;
  std::optional<LocalServers> servers;
  std::vector<std::string> shown;  // screens
  int edgeLogins = 0;
};

}  // namespace

TEST_F(Arriving, ANewPlayerIsAskedForEverythingOnce) {
  ASSERT_TRUE(PlayUntil(IsInLobby));
  Pass(0.1);
  for (const char* notice : {"Popup_Loading", "Popup_Toast"}) std::erase(shown, notice);
  EXPECT_THAT(shown, ElementsAre("Popup_Alert", "Popup_Alert", "Popup_Policy", "Popup_SelectEdgeServer",
                                 "Popup_SelectCharacter"));
  int64_t player = MyPlayer::Get()->ID();

  shown.clear();
  MyPlayer::Destroy();
  SceneLoader::Get().GoScene(SceneLoader::login);
  ASSERT_TRUE(Until(IsInLobby));
  EXPECT_EQ(MyPlayer::Get()->ID(), player);
  std::erase(shown, "Popup_Loading");
  EXPECT_THAT(shown, testing::Each("Popup_SelectCharacter"));
}

TEST_F(Arriving, LostConnectionsComeBack) {
  Arrive();
  int64_t player = MyPlayer::Get()->ID();
  struct Loss {
    const char* what;
    std::function<void()> happen;
  } losses[] = {{"that to the world server", [] { WorldClient::Get().Close(); }},
                {"that to the edge server", [] { EdgeClient::Get().Close(); }},
                {"both, with their servers", [this] { Restart(); }}};
  for (auto& [what, happen] : losses) {
    edgeLogins = 0;
    happen();
    ASSERT_TRUE(Until([&] { return game.IsLoading(); })) << what;
    ASSERT_TRUE(Until([&] { return edgeLogins > 0 && IsInLobby() && WorldClient::Get().logined; })) << what;
    Pass(0.1);
    EXPECT_FALSE(game.IsLoading()) << what;
    EXPECT_EQ(MyPlayer::Get()->ID(), player) << what;
    EXPECT_EQ(AlertText(), "") << what;
  }
}

TEST_F(Arriving, ARefusalIsToldAndMayEnd) {
  servers->options.refusal = "Closed for the festival.";
  ASSERT_TRUE(PlayUntil([&] { return AlertText() == "Closed for the festival."; }));
  servers->options.refusal = "";
  Arrive();
}

TEST_F(Arriving, AnOldClientGetsNoFurther) {
  servers->options.minClientVersion = 1'000'000'000;
  ASSERT_TRUE(Until([&] { return bool(game.GetPopup("Popup_UpdateRequired")); }));
  Pass(2);
  game.BackPopup();
  EXPECT_TRUE(game.GetPopup("Popup_UpdateRequired"));
  EXPECT_FALSE(game.scene->node->Find("Guest")->IsActive());
}

TEST_F(Arriving, AMissingPackIsToldAndGoneOnWith) {
  fs::path pack = options.packs / "veraveda_android/Units.assetpack", aside = options.folder / "aside";
  AssetBundleManager::Get().Clear();
  fs::rename(pack, aside);
  ASSERT_TRUE(PlayUntil([&] { return AlertText() == LoginTexts::DownloadFailed(); }));
  fs::rename(aside, pack);
  Arrive();
}

TEST_F(Arriving, TheFieldHearsOfManyChangesOnce) {
  Arrive();
  edgeLogins = 0;
  for (int i = 0; i < 3; i++) game.LoginEdgeQuick(), Pass(0.2);
  EXPECT_EQ(edgeLogins, 0);
  Pass(1);
  EXPECT_EQ(edgeLogins, 1);

  std::string heard;
  game.scene->LoginEdgeServer({.done = [&](bool worked) { heard += worked ? "yes" : "no"; }});
  EXPECT_TRUE(Until([&] { return heard == "yes"; }));
  EXPECT_EQ(edgeLogins, 2);
  EXPECT_THAT(shown, IsEmpty());  // and the player stays where they are
}

TEST_F(Arriving, ADeletedAccountIsGone) {
  Arrive();
  int64_t player = MyPlayer::Get()->ID();
  network::Signup signup;
  signup.set_name("Wick");
  WorldClient::Get().SendPacket(
      nullptr, signup, [](const network::Signup::Result& result) { MyPlayer::Get()->SetPlayer(result.player()); });
  ASSERT_TRUE(Until([] { return MyPlayer::Get()->Name() == "Wick"; }));
  game.fxVolume.Set(0.25f);

  auto farewell = game.ShowPopup("Popup_DeleteAccount");
  Pass(0.1);
  auto* input = farewell->node->Find<TextInput>("Input");
  for (auto [name, isAsked] : {std::pair("wick", true), {"Wick", false}}) {
    input->Set(name);
    farewell->OnOK();
    EXPECT_EQ(input->node->IsActive(), isAsked) << name;
  }
  EXPECT_EQ(MyPlayer::Get()->ID(), player);
  farewell->OnOK();
  ASSERT_TRUE(Until([] { return SceneLoader::Get().SceneName() == SceneLoader::login; }));
  EXPECT_EQ(game.fxVolume.Get(), 1);
  EXPECT_EQ(StoredLoginType(), LoginType::GUEST);

  ASSERT_TRUE(PlayUntil(IsInLobby));
  EXPECT_NE(MyPlayer::Get()->ID(), player);
  EXPECT_EQ(MyPlayer::Get()->Name(), "");
}

TEST_F(Arriving, WhoEndsTheGameInTheFieldIsBackInTown) {
  Arrive();
  auto isIn = [](int map) {
    return [=] { return playState.map && playState.map->id == map && !QuickMove::IsLoading(); };
  };
  constexpr int town = 10000, field = 10101;
  ASSERT_TRUE(Until(isIn(town)));
  game.JoinField(field, "");
  ASSERT_TRUE(Until(isIn(field)));
  game.scene->QuitJoinLobby();
  EXPECT_TRUE(Until(isIn(town)));
}

TEST_F(Arriving, EveryRoadLeadsBackFromDeath) {
  constexpr int town = 10000, field = 10101;
  Arrive();
  AdManager::Initialize();
  auto isIn = [&](int map) {
    return Until([=] { return playState.map && playState.map->id == map && !QuickMove::IsLoading(); });
  };
  auto me = [&]() -> EdgePlayer& { return *servers->rooms.FindPlayer(MyPlayer::Get()->ID()); };
  auto tickets = [&] { return me().Me().CountOf(ItemIDs::TICKET_REVIVE); };
  Ref<UIPopup> screen;
  auto die = [&] {
    if (playState.map->id != field) game.JoinField(field, "");
    ASSERT_TRUE(isIn(field));
    me().Unit().record->set_dead(true);
    me().Room().UpdateUnit(me().Unit());
    AwaitRespawn(me());
    ASSERT_TRUE(Until([&] { return bool(screen = game.GetPopup("Popup_PlayerDead")); }));
    Pass(0.1);
  };
  auto press = [&](const char* button) { screen->node->Find<Button>(button)->click(); };
  auto isBack = [&] { return Until([&] { return !game.GetPopup("Popup_PlayerDead"); }); };
  ASSERT_TRUE(isIn(town));

  // A ticket: not at once, and only one however often it is pressed
  ASSERT_NO_FATAL_FAILURE(die());
  press("Ticket");
  Pass(2);
  EXPECT_EQ(tickets(), 3);
  for (int i = 0; i < 2; i++) press("Ticket");
  ASSERT_TRUE(isBack());
  EXPECT_EQ(tickets(), 2);
  EXPECT_EQ(AlertText(), "");

  // By itself, once the player has said yes
  ASSERT_NO_FATAL_FAILURE(die());
  for (bool agrees : {false, true}) {
    screen->node->Find<Toggle>("Toggle")->Set(true);
    Pass(2.5);
    ASSERT_EQ(tickets(), 2);
    agrees ? game.GetPopup<Popup_Alert>()->OnOK() : game.GetPopup<Popup_Alert>()->OnCancel();
    Pass(0.3);
  }
  ASSERT_TRUE(isBack());
  EXPECT_EQ(tickets(), 1);

  // The last one is never used by itself, and costs an advert.
  ASSERT_NO_FATAL_FAILURE(die());
  Pass(2.5);
  EXPECT_TRUE(screen->node->Find("AD")->IsActive());
  press("Ticket");
  Pass(1);
  EXPECT_EQ(tickets(), 1);
  ASSERT_TRUE(isBack());
  Always()->Find("Desktop_Advert")->Destroy();
  EXPECT_EQ(tickets(), 0);
  EXPECT_EQ(MyPlayer::Get()->temporaryGotItems.usedReviveTicket, 2);

  // To town: asked for, or after waiting
  for (bool waits : {false, true}) {
    ASSERT_NO_FATAL_FAILURE(die());
    ASSERT_TRUE(Until([&] { return screen->node->Find("TimeLeft")->IsActive(); }));
    waits ? servers->rooms.Update(31) : press("Leave");
    ASSERT_TRUE(isIn(town));
    EXPECT_TRUE(isBack());
    EXPECT_EQ(tickets(), 1);
  }
}

// Every room begins the scene anew.
TEST_F(Arriving, ScenesLeaveNothingBehind) {
  Arrive();
  auto count = [](auto& count, const Node& node) -> size_t {
    size_t all = 1 + node.Components().size();
    for (const Node* child : node.Children()) all += count(count, *child);
    return all;
  };
  size_t before = 0;
  for (int round = 0; round < 4; round++) {
    Ref<Scene_Base> last = game.scene;
    QuickMove::JoinTown();
    ASSERT_TRUE(Until([&] { return !last && playState.map && !QuickMove::IsLoading(); }));
    Pass(2);
    std::vector<FoundShape> shapes;
    Physics().Find(Hull::Circle(1000, {}), PhysicsWorld::AllLayers, shapes);
    size_t now = count(count, *Scene()) + count(count, *Always()) + shapes.size();
    if (round > 1) EXPECT_EQ(now, before);  // the first ones fill the pools
    before = now;
  }
}
