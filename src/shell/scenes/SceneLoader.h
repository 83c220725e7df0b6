#pragma once
// Changes scenes. The current one ends completely before the next one begins. What servers say meanwhile waits, and the
// new scene hears it when it starts.
#include <string>
#include <string_view>

#include "engine/frame/Routine.h"
#include "engine/object/OwnedCall.h"

// Its node is the black cover.
class SceneLoader final : public Component {
 public:
  static constexpr const char *login = "Scene_Login", *lobby = "Scene_Lobby";

  static SceneLoader& Get();

  // Through black. Nothing happens while another scene is on its way, nor, unless `forced`, when it is this one
  // already.
  void LoadScene(std::string_view name, OwnedCall<> onLoad = {}, bool forced = false, bool animating = true);
  // At once, also in the place of one that is on its way.
  void GoScene(std::string_view name, bool forced = false);
  void GoToLogin() { GoScene(login, true); }
  void Stop() { change.Stop(); }  // no scene comes after the current one

  const std::string& SceneName() const { return name; }  // of the current one
  bool IsLoading() const { return change.IsRunning(); }

  void Created() override;
  void Destroyed() override;

 private:
  void Begin(std::string_view next, bool animating, OwnedCall<> onLoad);
  Routine Change(std::string next, bool animating, OwnedCall<> onLoad);
  Routine Lift();

  std::string name;
  RoutineHandle change, lifting;
};
