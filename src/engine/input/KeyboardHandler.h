#pragma once
// Who gets what the player types.
#include <functional>
#include <string>
#include <string_view>

#include "engine/input/Input.h"

class Component;

// What a component inherits besides Component to be typed into.
class KeyboardHandler {
 public:
  virtual ~KeyboardHandler() = default;

  virtual void OnFocus() {}
  virtual void OnUnfocus() {}
  virtual void OnWords(std::string_view words) {}
  // What an input method offers so far, with the place of its caret in characters; "" when that is over.
  virtual void OnComposing(std::string_view words, int caret) {}
  virtual void OnKey(Key key, bool shift, bool control) {}
};

// Opens the on-screen keyboard for a component that is a KeyboardHandler; nullptr closes it. A press elsewhere and the
// end of the component's activity do so too.
void GiveKeyboard(Component* to);
Component* KeyboardOwner();
// Where the words appear, so that keyboard and suggestions stay beside them. Canvas units.
void SetTypingPlace(const Rect& place);

// UpdateInput calls this.
void TellTyped(const std::function<void(KeyboardHandler&)>& what);
