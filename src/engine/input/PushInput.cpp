#include "engine/input/PushInput.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/input/KeyCodes.h"
#include "engine/stage/Stage.h"

static void Push(SDL_Event event) {
  if (!SDL_WasInit(SDL_INIT_EVENTS)) SDL_InitSubSystem(SDL_INIT_EVENTS);
  SDL_PushEvent(&event);
}

static void PushKeyEvent(Key key, bool isDown, uint16_t modifiers) {
  const KeyCode& code = *std::ranges::find(keyCodes, key, &KeyCode::key);
  SDL_Event event{.type = isDown ? SDL_KEYDOWN : SDL_KEYUP};
  event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
  event.key.keysym = {.scancode = code.place, .sym = code.sign, .mod = modifiers};
  Push(event);
}

void PushTouch(int finger, TouchPhase phase, Vec2 at) {
  Vec2 size = TheScreen().size;
  SDL_Event event{.type = phase == TouchPhase::Began  ? SDL_FINGERDOWN
                          : phase == TouchPhase::Held ? SDL_FINGERMOTION
                                                      : SDL_FINGERUP};
  event.tfinger.fingerId = finger;
  event.tfinger.x = at.x / size.x + 0.5f;
  event.tfinger.y = 0.5f - at.y / size.y;
  Push(event);
}

void PushTap(Vec2 at, int finger) {
  PushTouch(finger, TouchPhase::Began, at);
  PushTouch(finger, TouchPhase::Ended, at);
}

Routine Swipe(Vec2 from, Vec2 to, double seconds, int finger) {
  struct Finger {  // leaves the screen even when the routine is stopped
    int number;
    Vec2 at;
    ~Finger() { PushTouch(number, TouchPhase::Ended, at); }
  } pushed{finger, from};
  PushTouch(finger, TouchPhase::Began, from);
  double begun = Time().real;
  for (float way = 0; way < 1;) {
    co_await Frames(1);
    way = seconds > 0 ? Clamp01(float((Time().real - begun) / seconds)) : 1;
    pushed.at = Lerp(from, to, way);
    PushTouch(finger, TouchPhase::Held, pushed.at);
  }
}

void PushKey(Key key, bool isDown) { PushKeyEvent(key, isDown, KMOD_NONE); }

void PushKeyStroke(Key key, bool shift, bool control) {
  auto modifiers = uint16_t((shift ? KMOD_LSHIFT : 0) | (control ? KMOD_LCTRL : 0));
  PushKeyEvent(key, true, modifiers);
  PushKeyEvent(key, false, modifiers);
}

void PushWords(std::string_view words) {
  while (!words.empty()) {
    SDL_Event event{.type = SDL_TEXTINPUT};
    size_t size = std::min(words.size(), sizeof event.text.text - 1);
    while (size > 1 && size < words.size() && (words[size] & 0xC0) == 0x80) size--;  // no half characters
    words.copy(event.text.text, size);
    words.remove_prefix(size);
    Push(event);
  }
}
