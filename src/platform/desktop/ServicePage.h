#pragma once
#include <functional>
#include <string_view>

#include "engine/input/KeyboardHandler.h"
#include "engine/object/Event.h"
#include "engine/object/Node.h"

// A page that a service of a phone would show over the game. Its buttons say onClick="Choose(1)". The back key chooses
// 0. It has the keys as long as nothing on it is typed into.
class ServicePage : public Component, public KeyboardHandler {
  FIELDS(Component)
  ACTIONS(Choose)

  static ServicePage* Open(std::string_view file);
  void SetText(std::string_view label, std::string_view text);

  std::function<void(int choice)> chosen;  // the page is closed by then
  void Choose(int choice);

  void Update() override;
  void OnKey(Key key, bool shift, bool control) override;
};
