#pragma once
// Game tables, a player and a server's pushes for tests of what lies above them.
#include <gtest/gtest.h>

#include "../data/Rows.h"
#include "core/EventBus.h"
#include "engine/frame/Frame.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "net/Client.h"
#include "net/Envelope.h"
#include "net/PushHandlers.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Scene_Base.h"

// What the model asks of the game around it.
struct TestHost final : PopupHost {
  TestHost() : before(&GameManager::Get()) {
    current = this;
    loginEdge = [this](OwnedCall<bool> done) { done ? loginEdgeBefore(std::move(done)) : void(edgeLogins++); };
  }
  ~TestHost() {
    current = before;
    loginEdge = loginEdgeBefore;
  }
  void ShowToast(std::string_view text, float) override { toasts.emplace_back(text); }

  PopupHost* before;
  const std::function<void(OwnedCall<bool>)> loginEdgeBefore = loginEdge;
  int edgeLogins = 0;
  std::vector<std::string> toasts;
};

class UserFolderForTests final : public testing::Environment {
  TempFolder folder;
  void SetUp() override {
    ChooseUserFolder("test", folder.path);
    SetContentFolder("build/content");
  }
  void TearDown() override {
    Preferences().DeleteAll();
    Preferences().WriteNow();
  }
};
inline auto* const userFolderForTests = testing::AddGlobalTestEnvironment(new UserFolderForTests);

struct ShellTest : testing::Test, EventListener {
  ShellTest() {
    Preferences().DeleteAll();
    playState = {};
    worldClock = edgeClock = {};
    StopClock(1'750'000'000);
    gameEvents.AddListener(this);
  }
  ~ShellTest() override {
    ResetScene();  // with all that the player was told
    MyPlayer::Destroy();
    RunFrame();  // a report that waits for a connection would reach the next test's server
    clientHooks.showFailure = showFailure;
  }

  void HandleEvent(const GameEvent& event) override { events.push_back(event); }
  size_t Count(GameEventType type) const { return size_t(std::ranges::count(events, type, &GameEvent::type)); }

  MyPlayer& Login(const network::LoginResult& login = {}) {
    MyPlayer::Create(login);
    events.clear();
    host.edgeLogins = 0;
    return *MyPlayer::Get();
  }
  static void Push(const google::protobuf::Message& message) {
    network::Packet packet = Utility::MakePacket(message);
    if (!GameManager::Get().scene) PushHandlers::Handle(packet);  // as that would
    worldEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, packet);
  }

  TestHost host;
  std::vector<GameEvent> events;

 private:
  const std::function<void(int)> showFailure = std::exchange(clientHooks.showFailure, [](int) {});
};

inline network::TItem Item(int64_t id, int dataID, int count = 1) {
  network::TItem item;
  item.set_id(id);
  item.set_data_id(dataID);
  item.set_count(count);
  return item;
}
