/*
 * Runs the lobby and its maps in one process for benchmarks. The constructor loads content and
 * makes a player, Enter builds the lobby anew and hands it a made-up welcome as if a server had
 * sent it, and Walk holds a key down while frames pass. Everything moves through Frame, which
 * steps a stopped clock, so game time depends on the number of frames and not on the machine.
 */
#pragma once
// The game with its content and a player, but without servers: it is told here what they would say.
#include <SDL.h>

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
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/SceneLoader.h"

constexpr int town = 10000, reedBank = 10101, blossomPath = 10102;

class Rooms {
 public:
  explicit Rooms(bool draws) : window("bench", 1080, 1920), draws(draws) {
    SetContentFolder("build/content");
    // All atlases are loaded at the start, so that no measured frame has to load one.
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
  // The scene goes before the player. The window is a member, so it outlives all of this.
  ~Rooms() {
    ResetScene();
    FreeDestroyed();
    EmptyPools();
    MyPlayer::Destroy();
  }

  // Can be called again and again, since it starts by emptying the scene. The lobby gets one frame
  // before the welcome arrives, and then as many as it takes until there is a map.
  void Enter(int mapID, int monsters = 50) {
    ResetScene();
    Instantiate(SceneLoader::lobby, SceneCanvas());
    Frame();
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(Welcome(mapID, monsters)));
    while (!playState.map) Frame();
  }
  void Walk(Key key, double seconds) {
    PushKey(key, true);
    // Seconds of the game's clock: 5 of them are about 150 frames, however long those take.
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
  static network::WelcomeField Welcome(int mapID, int monsters) {
    constexpr int avatar = 101, blot = 2001;
    network::WelcomeField welcome;
    welcome.mutable_field()->set_data_id(mapID);
    welcome.mutable_me()->set_id(1000);
    welcome.mutable_me()->set_data_id(avatar);
    welcome.mutable_me()->set_move_speed(5);
    for (int i = 0; i < monsters; i++) {
      network::TUnit& unit = *welcome.add_units();
      // Ids run from 2 upwards and the player's own is 1000, so there must be fewer than 999
      // monsters. They stand in rows of ten: number 23 is at 3, 2.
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
