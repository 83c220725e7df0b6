#pragma once
// The scene of the whole field: town, hunting fields and every room. Each of them begins it anew.
#include <deque>
#include <functional>

#include "lobby/FieldTaps.h"
#include "lobby/chores/AutoCare.h"
#include "lobby/chores/RecordedScreens.h"
#include "lobby/display/LobbyHud.h"
#include "lobby/display/MainBadges.h"
#include "prefs/GamePrefs.h"
#include "shell/scenes/Scene_Base.h"

class Scene_Lobby final : public Scene_Base {
  FIELDS(Scene_Base, hud)
 public:
  static Scene_Lobby* Get() { return instance.Get(); }  // null in other scenes

  Ref<LobbyHud> hud;
  // The shop's record of offers that are there only for a while
  static inline GameHashSetPrefs<std::string> clientTimeLimitedShopItems{"ClientTimeLimitedShopItems",
                                                                         {.autoSave = true, .eachChain = true}};

  bool MapLoaded() const { return isMapLoaded; }  // before that the display is hidden and most work waits

  static void SetFOV(float size);  // world units from the middle of the field to its upper edge
  // For screens that show the player from near, such as for fishing; the camera looks beside the unit by `offset`.
  void SetCameraZoomIn(bool isNear, Vec2 offset);

  bool OnBack() override;
  void OnQuit();                                // asks whether to leave the game
  void OnDebug() { ShowPopup("Popup_Debug"); }  // for developers

  void Refresh() override { hud->goodsPanel->Refresh(); }
  void HandleEvent(const GameEvent& event) override;
  void Created() override;
  void Started() override;
  void Update() override;

 private:
  void RunActions();
  void ReadScreen();
  void UpdateLoopTimer();
  void CheckInventoryStatus();
  void KeepAccount();
  void OfferOffline();
  static void HandlePush(const GameEvent& event);
  static void HandleItemUpdated(int dataID);
  void OnLevelUp();
  void HandleMapLoaded();
  void WaveUpdated();
  void SetFOVAnimation(float size, float duration);

  static inline Ref<Scene_Lobby> instance;

  bool isMapLoaded = false, isZoomedIn = false;
  float zoomBefore = 0;
  Tween zooming, panning;
  MainBadges badges;
  AutoCare care;
  FieldTaps taps;
  double lastFrameAt = 0;  // Time().utc
  RecordedScreens recorded;
  int shownFrames = 0;
  std::deque<std::function<void()>> chores;              // that are done once
  std::vector<std::string> unreadScreens;                // those behind the lobby's buttons
  double nextSecond = 0, nextWarning = 0, nextSave = 0;  // of the world server
};
