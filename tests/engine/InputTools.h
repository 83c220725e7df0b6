#pragma once
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/draw/Renderer.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/TouchHandler.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"

using Lines = std::vector<std::string>;

// Something that can be touched.
class Plate : public Drawable {
 public:
  void Draw(Painter&) override {}
};

// A screen of 1080 x 1920 that is played by real events, with a clock that moves only by Pass.
class InputTest : public testing::Test {
 protected:
  void SetUp() override {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    StopClock(1000);
    SetScreen({1080, 1920});
  }
  void TearDown() override {
    for (int finger : {0, 1}) PushTouch(finger, TouchPhase::Ended, {});
    Pass();
    ResetScene();
    SetScreen({1080, 1920});
    Pass(4);  // so that the next one's taps are for themselves
  }

  static void Pass(double seconds = 0.02) {
    constexpr double longestFrame = 0.15;
    for (; seconds > longestFrame; seconds -= longestFrame) PassFrame(longestFrame);
    PassFrame(seconds);
  }
  static void Wait(double seconds) {  // as a phone shows it
    for (constexpr double frame = 0.03; seconds > 0; seconds -= frame) PassFrame(std::min(seconds, frame));
  }
  static void PassFrame(double seconds) {
    for (SDL_Event event; SDL_PollEvent(&event);) HandleInput(event);
    UpdateInput();
    AdvanceClock(seconds);
    RunFrame();
    DrawStage(ActiveRenderer());
  }
  static void MoveFinger(TouchPhase phase, Vec2 at, int finger = 0) {
    PushTouch(finger, phase, at);
    Pass();
  }
  static void Tap(Vec2 at) {
    PushTap(at);
    Pass();
    Pass();
  }

  template <class T>
  static T* Make(const std::string& name, Rect area, Node* parent = SceneCanvas()) {
    Node* node = parent->Add(name);
    node->SetSize(area.Size());
    node->SetPosition(area.Center());
    if constexpr (!std::is_base_of_v<Drawable, T>) node->Add<Plate>();
    return node->Add<T>();
  }
};
