// From one room to the next: the whole lobby scene ends and begins anew, with its map and 50 units on it. Without the
// fades.
#include <filesystem>

#include "Bench.h"
#include "data/LoadData.h"
#include "engine/draw/Atlas.h"
#include "engine/figures/Pool.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "net/Envelope.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"
#include "shell/SceneLoader.h"

namespace {

network::WelcomeField MakeWelcome() {
  constexpr int reedBank = 10101, avatar = 101, blot = 2001;
  network::WelcomeField welcome;
  welcome.mutable_field()->set_data_id(reedBank);
  welcome.mutable_me()->set_id(1);
  welcome.mutable_me()->set_data_id(avatar);
  for (int i = 0; i < 50; i++) {
    network::TUnit& unit = *welcome.add_units();
    unit.set_id(2 + i);
    unit.set_data_id(blot);
    unit.set_type(1);
    unit.set_pos_x(float(i % 10));
    unit.set_pos_y(float(i / 10));
  }
  return welcome;
}

}  // namespace

BENCH(ReloadLobby, "ms", 100) {
  ChooseUserFolder("bench", std::filesystem::temp_directory_path() / "bench_rooms");
  SetContentFolder("build/content");
  Window window("bench", 1080, 1920);
  for (const std::string& name : ListContent("art")) {
    if (name.ends_with(".atlas")) LoadAtlas(name);
  }
  GameManager::Get();
  RoutineHandle loading = Always()->GetOrAdd<Component>()->Run(LoadData());
  while (loading.IsRunning()) RunPosted(), RunFrame();
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_name("Wick");
  MyPlayer::Create(login);
  StopClock(1e9);
  const network::Packet welcome = Utility::MakePacket(MakeWelcome());
  auto frame = [] {
    AdvanceClock(1 / 60.);
    RunFrame();
    DrawStage(ActiveRenderer());
  };
  double milliseconds = MeasureFrames(20, [&] {
                          ResetScene();
                          Instantiate(SceneLoader::lobby, SceneCanvas());
                          frame();
                          edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, welcome);
                          while (!playState.map) frame();
                        }).milliseconds;
  ResetScene();
  FreeDestroyed();
  EmptyPools();
  MyPlayer::Destroy();
  return milliseconds;
}
