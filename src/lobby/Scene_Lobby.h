#pragma once
#include "engine/elements/Label.h"
#include "shell/Scene_Base.h"

// The scene of the whole field, which every room begins anew.
class Scene_Lobby final : public Scene_Base {
  FIELDS(Scene_Base, txtName)
 public:
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  Ref<Label> txtName;
};
