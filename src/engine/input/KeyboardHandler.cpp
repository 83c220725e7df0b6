#include "engine/input/KeyboardHandler.h"

#include <SDL.h>

#include "engine/input/Tell.h"
#include "engine/stage/Stage.h"

namespace {

Ref<Component> owner;

}  // namespace

Component* KeyboardOwner() { return owner.Get(); }

void GiveKeyboard(Component* to) {
  if (owner.Get() == to) {
    if (to && !SDL_IsTextInputActive()) SDL_StartTextInput();  // the phone's back key had put the keyboard away
    return;
  }
  Ref<Component> before = std::exchange(owner, to);
  if (to) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
  Tell<KeyboardHandler>(before, "OnUnfocus", [](auto& handler) { handler.OnUnfocus(); });
  // Who lost it may have taken it back.
  if (to && owner.Get() == to) Tell<KeyboardHandler>(owner, "OnFocus", [](auto& handler) { handler.OnFocus(); });
}

void SetTypingPlace(const Rect& place) {
  const Screen& screen = TheScreen();
  Vec2 upperLeft = (Vec2{place.x, -place.Max().y} + screen.size / 2) * screen.scale;
  SDL_Rect pixels{int(upperLeft.x), int(upperLeft.y), int(place.width * screen.scale),
                  int(place.height * screen.scale)};
  SDL_SetTextInputRect(&pixels);
}

void TellTyped(const std::function<void(KeyboardHandler&)>& what) {
  Tell<KeyboardHandler>(owner, "what was typed", what);
}
