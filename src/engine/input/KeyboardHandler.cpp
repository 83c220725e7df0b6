#include "engine/input/KeyboardHandler.h"

#include <SDL.h>

#include "engine/base/Guard.h"
#include "engine/object/Component.h"
#include "engine/stage/Stage.h"

namespace {

Ref<Component> owner;

template <class Call>
void Tell(const Ref<Component>& component, const char* what, Call&& call) {
  auto* handler = dynamic_cast<KeyboardHandler*>(component.Get());
  if (handler) Guard(component->TypeName(), what, [&] { call(*handler); });
}

}  // namespace

Component* KeyboardOwner() { return owner.Get(); }

void GiveKeyboard(Component* to) {
  if (owner.Get() == to) return;
  Ref<Component> before = std::exchange(owner, to);
  if (to) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
  Tell(before, "OnUnfocus", [](KeyboardHandler& handler) { handler.OnUnfocus(); });
  // Who lost it may have taken it back.
  if (to && owner.Get() == to) Tell(owner, "OnFocus", [](KeyboardHandler& handler) { handler.OnFocus(); });
}

void SetTypingPlace(const Rect& place) {
  const Screen& screen = TheScreen();
  Vec2 upperLeft = (Vec2{place.x, -place.Max().y} + screen.size / 2) * screen.scale;
  SDL_Rect pixels{int(upperLeft.x), int(upperLeft.y), int(place.width * screen.scale),
                  int(place.height * screen.scale)};
  SDL_SetTextInputRect(&pixels);
}

void TellTyped(const std::function<void(KeyboardHandler&)>& what) { Tell(owner, "what was typed", what); }
