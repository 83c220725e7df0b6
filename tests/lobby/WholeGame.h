#pragma once
// A new device at the login, for tests of the way into the game. All others begin in the lobby: tests/Playing.h.
#include "core/EventBus.h"
#include "data/ResourceMap.h"
#include "data/packs/AssetBundleManager.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "platform/SignIn.h"
#include "shell/GameManager.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Scene_Login.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "tests/Playing.h"

struct WholeGame : testing::Test, EventListener {
  WholeGame() {
    gameEvents.AddListener(this);
    edgeEvents.AddListener(this);
  }

  void HandleEvent(const GameEvent& event) override {
    const Ref<UIPopup> screen = event.type == GameEventType::POPUP_SHOWN ? game.shownNow : nullptr;
    if (screen && screen->node->name != "Popup_Toast") shown.push_back(screen->node->name);
    auto* packet = event.args[0].As<network::Packet>();
    edgeLogins += packet && packet->type() == network::Packet::LoginEdgeResult;
  }

  bool Until(const std::function<bool()>& condition) {
    for (double end = Time().real + 60; Time().real < end;) {
      session.Frame();
      if (condition()) return true;
    }
    return false;
  }
  bool PlayUntil(const std::function<bool()>& condition) {
    return Until([&] { return condition() || (GoAlong(), false); });
  }
  // Does what the game asks a new player for.
  void GoAlong() {
    if (auto alert = game.GetPopup<Popup_Alert>()) return alert->OnOK();
    if (auto policy = game.GetPopup<Popup_Policy>()) {
      for (const char* toggle : {"Terms", "Privacy"}) policy->node->Find<CustomToggle>(toggle)->Set(true);
      if (!game.IsLoading()) policy->node->Find<Button>("Confirm")->onClick();
      return;
    }
    if (auto choice = game.GetPopup("Popup_SelectEdgeServer")) {
      for (Button* server : choice->node->Find("Servers")->AllInChildren<Button>()) {
        if (server->IsActive()) return server->onClick();
      }
      return;
    }
    auto* title = dynamic_cast<Scene_Login*>(game.scene.Get());
    if (!title) return;
    if (title->node->Find("Guest")->IsActive()) title->LoginAsGuest();
    if (title->node->Find("Connect")->IsActive()) title->Login(int(LoginType::GUEST));  // who has tried before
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
  std::vector<std::string> shown;  // screens
  int edgeLogins = 0;
  Session session{{.begin = Begin::AtLogin}};
};
