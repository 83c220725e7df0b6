#pragma once
// The display of rooms for a party: countdown, respawns and score, and for the master the start, invitations and the
// private switch.
#include "modes/hud/ModeManagerBase.h"

class Panel_ModeManagerCommon : public ModeManagerBase {
  FIELDS(ModeManagerBase, objRoomStatePlayings, timer, objScore, txtScore, objRespawn, txtRespawn, objTogglePublicRoom,
         btTogglePublicRoom, objTogglePublicRoomOn, btStartGame)
 public:
  void Refresh() override;

 protected:
  bool IsActiveByResMap(const ResourceMap& map) override;
  std::string LeaveKey() const override;
  std::string GetWholeTimeText() const override;
  virtual void RefreshButtons();
  virtual void RefreshModeVariables();

  std::vector<Ref<Node>> objRoomStatePlayings;  // shown only while it is played
  Ref<TextTimeLeft> timer;
  Ref<Node> objScore, objRespawn, objTogglePublicRoom, objTogglePublicRoomOn;
  Ref<Label> txtScore, txtRespawn;
  Ref<AnimatedButton> btTogglePublicRoom, btStartGame;
};
