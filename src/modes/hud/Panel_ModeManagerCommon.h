#pragma once
// The display of rooms for a party: countdown, respawns and score, and for the master the start and the private
// switch.
#include "modes/hud/ModeManagerBase.h"

class Panel_ModeManagerCommon : public ModeManagerBase {
  FIELDS(ModeManagerBase, objRoomStatePlayings, traTimerBar, timer, objBottomBarTimer, objScore, txtScore, objRespawn,
         txtRespawn, objBottomBarRespawn, objTogglePublicRoom, btTogglePublicRoom, objTogglePublicRoomOn, btStartGame,
         valueTimerBarOffsetMinYWhenSingleCell, valueTimerBarOffsetMinYWhenMultiCell)
 public:
  void Update() override;
  void Refresh() override;

 protected:
  bool IsActiveByResMap(const ResourceMap& map) override;
  std::string LeaveKey() const override;
  std::string GetWholeTimeText() const override;
  virtual void RefreshButtons();
  virtual void RefreshModeVariables();
  virtual void RefreshTimerBar();  // which holds the cells, and reaches further down when there are several

  std::vector<Ref<Node>> objRoomStatePlayings;  // shown only while it is played
  Ref<TextTimeLeft> timer;
  Ref<Node> traTimerBar, objScore, objRespawn, objTogglePublicRoom, objTogglePublicRoomOn;
  Ref<Node> objBottomBarTimer, objBottomBarRespawn;  // lines below these cells
  Ref<Label> txtScore, txtRespawn;
  Ref<AnimatedButton> btTogglePublicRoom, btStartGame;
  float valueTimerBarOffsetMinYWhenSingleCell = 0, valueTimerBarOffsetMinYWhenMultiCell = 0;
};
