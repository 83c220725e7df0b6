#pragma once
// A dark screen takes the place of the game, which goes on unseen and unheard until a finger rests on it, a connection
// is lost or the scene ends. Meanwhile playState.powerSaving is set. It shows a clock, the character's state, and what
// was gained since it came.
#include <algorithm>
#include <optional>

#include "core/EventBehaviour.h"
#include "engine/controls/Slider.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "engine/stage/Stage.h"
#include "prefs/GameSettings.h"
#include "shell/player/TemporaryGotItems.h"

class MyPlayer;

class PowerSavingManager : public EventBehaviour {
  FIELDS(EventBehaviour, goContent, imgCharacter, speed, cgDefault, goDead, txtBeforeTouch, txtAfterTouch, touchTimer,
         panelInfo1, txtTime, txtBattery, sliderBattery, panelInfo2, imgProfile, txtName, txtLevel, sliderHp, sliderMp,
         panelAcquiredGold, panelAcquiredOniGem, panelAcquiredBounty, panelAcquiredGacha, panelAcquiredLevel,
         txtUsageTime)
  ACTIONS(OnChange)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  static void Enable();
  void Disable() { node->Destroy(); }

  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;
  void Started() override;
  void Update() override;
  void Destroyed() override;

 private:
  enum { MODE_MIN, MODE_INFO1, MODE_INFO2, MODE_MAX = MODE_INFO2 };
  static int Mode() { return std::clamp<int>(gameSettings.powerSavingMode.Get(), MODE_MIN, MODE_MAX); }

  void OnChange();
  void ShowPlayer(const MyPlayer& me);
  void RefreshLayoutByMode();
  void RefreshLevelGain(const MyPlayer& me);
  void RefreshTimeBattery();
  void RefreshMyPlayerUnitInfo();
  bool IsHeldLongEnough();
  void Bounce();
  Routine AOD();
  Routine FadeLoop();

  Ref<Node> goContent, cgDefault, goDead, panelInfo1, panelInfo2;
  Ref<Node> panelAcquiredGold, panelAcquiredOniGem, panelAcquiredBounty, panelAcquiredGacha, panelAcquiredLevel;
  Ref<Image> imgCharacter, imgProfile;
  Ref<Label> txtBeforeTouch, txtAfterTouch, txtTime, txtBattery, txtName, txtLevel, txtUsageTime;
  Ref<Slider> sliderBattery, sliderHp, sliderMp;
  Vec2 speed;            // of the character's picture, canvas units a second
  float touchTimer = 3;  // seconds for which a finger has to rest

  Ref<Node> coveredScene = SceneCanvas();
  std::optional<float> touchLeft;  // while a finger rests
  double lifetimeSnapshot = 0, nextUpdate = 0;
  TemporaryGotItems gainsSnapshot;
};
