#include "engine/input/Input.h"

#include <algorithm>
#include <bitset>

#include "engine/frame/Time.h"
#include "engine/input/KeyCodes.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/TouchHandler.h"
#include "engine/stage/Stage.h"

namespace {

constexpr int64_t mouse = -1;

struct FingerEvent {
  int64_t device;
  TouchPhase phase;
  Vec2 at;
};

struct Keys {
  std::bitset<32> held, wentDown;
};

std::vector<FingerEvent> waiting;
std::vector<Touch> touches;
Vec2 pointer;
int pointingFinger = 0;
Vec2 wheel;
Keys incoming, keys;
std::vector<std::function<void(KeyboardHandler&)>> typed;
bool hasFocus = true;
float keyboardPixels = 0;

// --- from the system

// `share` is counted from the upper left corner of the window.
Vec2 CanvasPoint(Vec2 share) {
  Vec2 size = TheScreen().size;
  return {(share.x - 0.5f) * size.x, (0.5f - share.y) * size.y};
}

Vec2 MousePoint(uint32_t windowID, int x, int y) {
  Vec2 size = TheScreen().pixels;
  if (SDL_Window* window = SDL_GetWindowFromID(windowID)) {
    int width, height;  // in the mouse's units, which need not be pixels
    SDL_GetWindowSize(window, &width, &height);
    size = {float(std::max(width, 1)), float(std::max(height, 1))};
  }
  return CanvasPoint({float(x) / size.x, float(y) / size.y});
}

void TakeFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
  // A touch pad beside the screen moves the mouse instead. Without a window there is none to ask about.
  bool isPad =
      SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetTouchDeviceType(event.touchId) >= SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE;
  if (isPad) return;
  waiting.push_back({event.fingerId, phase, CanvasPoint({event.x, event.y})});
}

void TakeButton(const SDL_MouseButtonEvent& event, TouchPhase phase) {
  if (event.which == SDL_TOUCH_MOUSEID || event.button != SDL_BUTTON_LEFT) return;
  waiting.push_back({mouse, phase, MousePoint(event.windowID, event.x, event.y)});
}

void TakeKey(const SDL_KeyboardEvent& event) {
  bool isDown = event.type == SDL_KEYDOWN;
  for (const KeyCode& code : keyCodes) {
    if (code.place == event.keysym.scancode && !event.repeat) {
      incoming.held[size_t(code.key)] = isDown;
      if (isDown) incoming.wentDown[size_t(code.key)] = true;
    }
    if (code.sign == event.keysym.sym && isDown) {
      bool shift = event.keysym.mod & KMOD_SHIFT, control = event.keysym.mod & (KMOD_CTRL | KMOD_GUI);
      typed.push_back([=](KeyboardHandler& handler) { handler.OnKey(code.key, shift, control); });
    }
  }
}

void TakeComposing(const char* words, int caret) {
  typed.push_back([words = std::string(words), caret](KeyboardHandler& handler) { handler.OnComposing(words, caret); });
}

void LoseFocus() {
  hasFocus = false;
  for (const FingerEvent& event : std::vector(waiting))
    waiting.push_back({event.device, TouchPhase::Cancelled, event.at});
  for (const Touch& touch : touches) waiting.push_back({touch.device, TouchPhase::Cancelled, touch.at});
  incoming.held.reset();
}

// --- once a frame

int FreeFinger() {
  int finger = 0;
  while (FindTouch(finger)) finger++;
  return finger;
}

// False for what has to wait: a finger comes and goes in different frames, so that nobody misses it.
bool Apply(const FingerEvent& event) {
  if (event.device == mouse) pointer = event.at;
  auto touch = std::ranges::find(touches, event.device, &Touch::device);
  if (event.phase == TouchPhase::Began) {
    if (touch != touches.end()) return touch->IsDown();
    touches.push_back({.finger = FreeFinger(),
                       .start = event.at,
                       .at = event.at,
                       .dragStart = event.at,
                       .since = Time().real,
                       .device = event.device});
    return true;
  }
  if (touch == touches.end() || !touch->IsDown()) return true;
  if (event.phase != TouchPhase::Held && touch->phase == TouchPhase::Began) return false;
  touch->moved += event.at - touch->at;
  touch->at = event.at;
  if (event.phase != TouchPhase::Held) touch->phase = event.phase;
  return true;
}

void UpdateTouches() {
  std::erase_if(touches, [](const Touch& touch) { return !touch.IsDown(); });
  for (Touch& touch : touches) {
    touch.phase = TouchPhase::Held;
    touch.moved = {};
  }
  std::vector<int64_t> late;  // fingers that have to wait; the others go on
  std::erase_if(waiting, [&](const FingerEvent& event) {
    if (std::ranges::count(late, event.device)) return false;
    if (Apply(event)) return true;
    late.push_back(event.device);
    return false;
  });
  for (const Touch& touch : touches) {
    if (touch.phase != TouchPhase::Held) pointingFinger = touch.finger;
  }
  if (const Touch* touch = FindTouch(pointingFinger)) pointer = touch->at;
}

}  // namespace

void HandleInput(const SDL_Event& event) {
  switch (event.type) {
    case SDL_FINGERDOWN:
      return TakeFinger(event.tfinger, TouchPhase::Began);
    case SDL_FINGERMOTION:
      return TakeFinger(event.tfinger, TouchPhase::Held);
    case SDL_FINGERUP:
      return TakeFinger(event.tfinger, TouchPhase::Ended);
    case SDL_MOUSEBUTTONDOWN:
      return TakeButton(event.button, TouchPhase::Began);
    case SDL_MOUSEBUTTONUP:
      return TakeButton(event.button, TouchPhase::Ended);
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return;
      return waiting.push_back(
          {mouse, TouchPhase::Held, MousePoint(event.motion.windowID, event.motion.x, event.motion.y)});
    case SDL_MOUSEWHEEL:
      wheel += {event.wheel.preciseX, event.wheel.preciseY};
      return;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return TakeKey(event.key);
    case SDL_TEXTINPUT:
      return typed.push_back(
          [words = std::string(event.text.text)](KeyboardHandler& handler) { handler.OnWords(words); });
    case SDL_TEXTEDITING:
      return TakeComposing(event.edit.text, event.edit.start);
    case SDL_TEXTEDITING_EXT:
      TakeComposing(event.editExt.text, event.editExt.start);
      return SDL_free(event.editExt.text);
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) hasFocus = true;
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LoseFocus();
      return;
  }
}

void UpdateInput() {
  UpdateTouches();
  keys = KeyboardOwner() ? Keys{} : incoming;
  incoming.wentDown.reset();

  WatchTaps();
  for (Touch& touch : touches) FollowTouch(touch);
  if (wheel != Vec2{}) TurnWheel(std::exchange(wheel, {}));
  for (auto& what : std::exchange(typed, {})) TellTyped(what);
}

std::span<const Touch> Touches() { return touches; }

const Touch* FindTouch(int finger) {
  auto found = std::ranges::find(touches, finger, &Touch::finger);
  return found == touches.end() ? nullptr : &*found;
}

static bool PointerIs(TouchPhase phase) {
  const Touch* touch = FindTouch(pointingFinger);
  return touch && touch->phase == phase;
}

Vec2 PointerInCanvas() { return pointer; }
bool PointerWentDown() { return PointerIs(TouchPhase::Began); }
bool PointerIsHeld() { return PointerIs(TouchPhase::Began) || PointerIs(TouchPhase::Held); }
bool PointerWentUp() { return PointerIs(TouchPhase::Ended) || PointerIs(TouchPhase::Cancelled); }

bool KeyWentDown(Key key) { return keys.wentDown[size_t(key)]; }
bool KeyIsHeld(Key key) { return keys.held[size_t(key)]; }

Vec2 KeyDirection() {
  auto axis = [](Key low, Key alsoLow, Key high, Key alsoHigh) {
    return float(KeyIsHeld(high) || KeyIsHeld(alsoHigh)) - float(KeyIsHeld(low) || KeyIsHeld(alsoLow));
  };
  return {axis(Key::Left, Key::A, Key::Right, Key::D), axis(Key::Down, Key::S, Key::Up, Key::W)};
}

bool WindowHasFocus() { return hasFocus; }

// Some phones report twice as much.
float ScreenKeyboardHeight() {
  const float height = keyboardPixels / TheScreen().scale;
  const bool isDoubled = !TheScreen().IsLandscape() && height > TheScreen().size.y * 0.6666f;
  return isDoubled ? height / 2 : height;
}
void SetScreenKeyboardHeight(float pixels) { keyboardPixels = std::max(pixels, 0.0f); }
