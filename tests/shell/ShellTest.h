#pragma once
// Game tables, a player and a server's pushes for tests of what lies above them.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "core/EventBus.h"
#include "data/LoadData.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "net/Envelope.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"

// What the model asks of the game around it.
struct TestHost final : PopupHost {
  TestHost() : before(&GameManager::Get()) { current = this; }
  ~TestHost() { current = before; }
  void LoginEdgeQuick() override { edgeLogins++; }
  void ShowToast(std::string_view text, float) override { toasts.emplace_back(text); }

  PopupHost* before;
  int edgeLogins = 0;
  std::vector<std::string> toasts;
};

struct ShellTest : testing::Test, EventListener {
  // The elements of some tables by their names; the others are empty.
  using Tables = std::map<std::string, std::string>;
  static void LoadTables(Tables elements) {
    namespace fs = std::filesystem;
    fs::path folder = fs::temp_directory_path() / ("shell_" + std::to_string(getpid()));
    ChooseUserFolder("test", folder / "user");
    for (const char* name : {"Units", "Items", "Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos",
                             "GameData", "Strings"}) {
      bool isText = std::string_view(name) == "Strings";
      fs::create_directories(folder / "tables");
      fs::create_directories(folder / "texts");
      std::ofstream(folder / (isText ? "texts" : "tables") / (std::string(name) + ".xml"))
          << "<Root>" << elements[name] << "</Root>";
    }
    SetContentFolder(folder);
    RoutineHandle loading = Always()->GetOrAdd<Component>()->Run(LoadData());
    while (loading.IsRunning()) RunFrame();
    SetContentFolder("content");
  }
  static void TearDownTestSuite() { std::filesystem::remove_all(UserFolder().parent_path()); }

  ShellTest() {
    Preferences().DeleteAll();
    playState = {};
    StopClock(1'750'000'000);
    gameEvents.AddListener(this);
  }
  ~ShellTest() override { MyPlayer::Destroy(); }

  void HandleEvent(const GameEvent& event) override { events.push_back(event); }
  size_t Count(GameEventType type) const { return size_t(std::ranges::count(events, type, &GameEvent::type)); }

  MyPlayer& Login(const network::LoginResult& login = {}) {
    MyPlayer::Create(login);
    events.clear();
    host.edgeLogins = 0;
    return *MyPlayer::Get();
  }
  static void Push(const google::protobuf::Message& message) {
    worldEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(message));
  }

  TestHost host;
  std::vector<GameEvent> events;
};

inline network::TItem Item(int64_t id, int dataID, int count = 1) {
  network::TItem item;
  item.set_id(id);
  item.set_data_id(dataID);
  item.set_count(count);
  return item;
}
