#pragma once
// The display over the field, as content/screens/lobby/LobbyHud.xml places it. Each of its parts keeps itself up to
// date; this one shows and hides them, and is where others find them.
#include "engine/frame/Routine.h"
#include "lobby/display/GoodsPanel.h"
#include "lobby/display/ModePanel.h"
#include "lobby/display/PlayerBlock.h"
#include "lobby/display/UnitInspector.h"
#include "lobby/display/WaveBanner.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"
#include "units/FieldHud.h"
#include "units/controls/DpadController.h"

class LobbyHud : public EventBehaviour, public FieldHud {
  FIELDS(EventBehaviour, playerBlock, unitInspector, goodsPanel, dpadController, cgContent, cgTopCanvas, cgDimmed,
         waveBanner, btMenu, btExit, colorsPowerUp, goSideButtons, goCombat, goModes, objGuideGroup, panelEventFishing,
         afkRewardPanel, goButtons)
  ACTIONS(OnExit)
 public:
  static LobbyHud* Get() { return instance.Get(); }  // null outside of the lobby scene

  Ref<PlayerBlock> playerBlock;
  Ref<UnitInspector> unitInspector;
  Ref<GoodsPanel> goodsPanel;
  Ref<DpadController> dpadController;

  // --- What shows. A part is seen while none of these hides it.
  void ShowField(bool isShown) override;
  void Restrict(bool isHidden, bool isBlocked) override;
  void SetTopUI(bool active, float seconds);       // the upper parts and the chat fade, for the tutorial
  void FadeContents(bool isShown, float seconds);  // all of them do
  void HideContentsCanvas(bool hide);              // until as many have let go as have asked for it
  void LeaveOnlyChat();  // and the experience bar, until the scene ends: for a match that the player watches

  bool AllowsTravel() const { return allowsTravel; }  // from this map
  bool HasMode() const { return hasMode; }            // a game with an end is played here

  void OnMenu();             // opens the menu, or closes it
  void OnMenu(bool active);  // one of both
  void OnExit();             // asks whether to give up the game that is being played
  void AskToLeave(std::string_view question, std::function<void()> leave);  // unless the game ends meanwhile
  void LeaveGame(std::function<void()> goOn);  // asks only while one is played that would be given up

  // --- What the field tells
  void RefreshMyPlayerUnitStatus() override;
  void UpdateUnitInspectorHP(const MovableUnit& boss, bool animated) override;
  void UpdateUnitInspectorShield(const MovableUnit& boss) override;
  void UpdateUnitInspectorSP(const MovableUnit& boss) override;
  void UpdateDefenseUnit(const network::TUnit& unit) override;
  void Dim(float seconds) override;

  void HandleEvent(const GameEvent& event) override;
  void Created() override;
  void LateUpdate() override;

 private:
  void RefreshMapRelatedGroup(const ResourceMap& map);  // shows what it allows
  std::vector<ModePanel*> ModePanels() const;
  void CallWave();
  void RefreshContentsCanvas();
  Node* Chat() const;  // null where nobody can write

  static inline Ref<LobbyHud> instance;

  Ref<Node> cgContent, cgTopCanvas, cgDimmed;
  Ref<AnimatedButton> btMenu, btExit;  // at the same place
  Ref<Node> goSideButtons, goCombat, goModes, goButtons;
  Ref<Node> objGuideGroup, panelEventFishing;  // at the same place
  Maybe<Node> afkRewardPanel;                  // what has come in while the player rested
  Ref<WaveBanner> waveBanner;
  Ref<UIPopup> leaving;  // the question

  bool isFieldShown = true, isHidden = false, isMenuBadgeShown = false, allowsTravel = true;
  bool hasMode = false;
  std::string leaveKey;  // of the question before leaving a game without another way out; else empty
  float edge = 0;        // where the buttons at the lower edge stand; below 0 nearly out of sight
  int calledWave = 0, contentsCanvasHideRequests = 0;
  RoutineHandle dimming;
};
