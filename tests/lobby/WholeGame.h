#pragma once
// The client on a new device and the real local servers, in one program and on one clock.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <optional>

#include "../engine/TestTools.h"
#include "core/Constants.h"
#include "core/EventBus.h"
#include "data/ResourceMap.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "platform/SignIn.h"
#include "server/LocalServers.h"
#include "server/Tables.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Scene_Login.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/lists/UITableView.h"

// The device with its configuration, and the place of the servers. They stay the same from test to test.
struct Installation {
  Installation() {
    int port = 10000 + getpid() % 7000 * 3;  // three of its own, below those that the system hands out
    options = {.folder = folder / "server",
               .packs = folder / "packs",
               .worldPort = port,
               .edgePort = port + 1,
               .packsPort = port + 2};
    std::string packsAddress = "http://127.0.0.1:" + std::to_string(options.packsPort) + "/";
    WriteTestFile(folder / "Config.xml", "<Config><ServerHost>127.0.0.1:" + std::to_string(port) +
                                             "</ServerHost><UpdateUrlPrefix>" + packsAddress +
                                             "</UpdateUrlPrefix><UpdateOriginUrlPrefix>" + packsAddress +
                                             "</UpdateOriginUrlPrefix></Config>");
    setenv("CONFIG", (folder / "Config.xml").c_str(), 1);
    ChooseUserFolder("test", folder / "player");
    std::filesystem::create_directories(options.folder);
    std::filesystem::copy("build/packs/server", options.packs, std::filesystem::copy_options::recursive);
    SetContentFolder("build/content");
    LoadTables();
    SetContentFolder("build/packs/start");  // the rest has to be downloaded
    for (const std::string& name : ListContent("art")) LoadAtlas(name);
  }

  TempFolder folder;
  ServerOptions options;
};
inline Installation& TheInstallation() {
  static Installation installation;
  return installation;
}

struct WholeGame : testing::Test, EventListener {
  static void SetUpTestSuite() { TheInstallation(); }
  static void TearDownTestSuite() {
    ForgetTemplates();
    FreeDestroyed();
  }

  WholeGame() {
    StopClock(1'750'000'000);
    Preferences().DeleteAll();
    for (const char* secret : {Constants::Key::SNS_ID, Constants::Key::GUEST_SNS_ID}) Secrets().Delete(secret);
    selectedChainID.Set(-1);
    options = TheInstallation().options;
    Restart();
    gameEvents.AddListener(this);
    edgeEvents.AddListener(this);
    SceneLoader::Get().GoScene(SceneLoader::login, true);
  }
  ~WholeGame() override {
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

  // Time passes four times as fast as it really does.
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

  // As fast as the machine can, and the same on a slow one: time stands still while messages are on their way.
  template <class Condition>
  bool FastForward(double seconds, Condition condition) {
    constexpr double frame = 0.04;
    constexpr int framesOfDelay = 3;
    for (double end = Time().real + seconds; Time().real < end;) {
      if (condition()) return true;
      for (int i = 0; i < framesOfDelay; i++) AdvanceClock(frame), RunPosted(), RunFrame();
      AwaitMessages();
    }
    return false;
  }
  // With the answer to a question, all that was sent before it has arrived on both sides.
  void AwaitMessages() {
    Client &world = WorldClient::Get(), &edge = EdgeClient::Get();
    auto ofWorld = world.Ask<network::GetServers::Result>(network::GetServers());
    auto ofEdge = edge.Ask<network::GetRooms::Result>(network::GetRooms());
    SampleClock();  // no more time passes
    while (!(ofWorld() && ofEdge()) && !edge.IsGathering()) {
      servers->Turn();
      std::this_thread::sleep_for(std::chrono::microseconds(50));
      world.LateUpdate();
      edge.LateUpdate();
    }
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
