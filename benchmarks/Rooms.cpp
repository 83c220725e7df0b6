// From one room to the next: the whole lobby scene ends and begins anew, with its map and 50 units on it. Without the
// fades.
#include <SDL.h>
#include <malloc.h>

#include "Bench.h"
#include "data/LoadData.h"
#include "engine/draw/Atlas.h"
#include "engine/figures/Pool.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/input/PushInput.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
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

constexpr int town = 10000, reedBank = 10101, blossomPath = 10102;

class Rooms {
 public:
  explicit Rooms(bool draws) : window("bench", 1080, 1920), draws(draws) {
    SetContentFolder("build/content");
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
  }
  ~Rooms() {
    ResetScene();
    FreeDestroyed();
    EmptyPools();
    MyPlayer::Destroy();
  }

  void Enter(int mapID) {
    ResetScene();
    Instantiate(SceneLoader::lobby, SceneCanvas());
    Frame();
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(Welcome(mapID)));
    while (!playState.map) Frame();
  }
  void Walk(Key key, double seconds) {
    PushKey(key, true);
    for (double end = Time().utc + seconds; Time().utc < end;) Frame();
    PushKey(key, false);
  }

  void Frame() {
    for (SDL_Event event; SDL_PollEvent(&event);) HandleInput(event);
    UpdateInput();
    AdvanceClock(1 / 30.);
    RunFrame();
    if (draws) DrawStage(ActiveRenderer());
  }

 private:
  static network::WelcomeField Welcome(int mapID) {
    constexpr int avatar = 101, blot = 2001;
    network::WelcomeField welcome;
    welcome.mutable_field()->set_data_id(mapID);
    welcome.mutable_me()->set_id(1);
    welcome.mutable_me()->set_data_id(avatar);
    welcome.mutable_me()->set_move_speed(5);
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

  Window window;
  const bool draws;
};

double MegabytesInUse() { return double(mallinfo2().uordblks) / 1e6; }

}  // namespace

BENCH(ReloadLobby, "ms", 100) {
  Rooms rooms(true);
  return MeasureFrames(20, [&] { rooms.Enter(reedBank); }).milliseconds;
}

BENCH(FieldWithDisplay, "ms", 4) {
  Rooms rooms(true);
  rooms.Enter(reedBank);
  rooms.Walk(Key::W, 5);  // by then the lobby has done what it does once
  return MeasureFrames(600, [&] { rooms.Frame(); }).milliseconds;
}

BENCH(GrowthInHalfAnHour, "MB", 0.5) {
  constexpr int rounds = 20;
  constexpr double stay = 30;  // seconds
  Rooms rooms(false);          // a graphics driver keeps what no window shows
  double before = 0;
  for (int round = 0; round < rounds; round++) {
    if (round == 2) before = MegabytesInUse();  // everything was seen once
    for (int map : {town, reedBank, blossomPath}) {
      rooms.Enter(map);
      rooms.Walk(Key::W, stay / 2);
      rooms.Walk(Key::A, stay / 2);
    }
  }
  return MegabytesInUse() - before;
}
