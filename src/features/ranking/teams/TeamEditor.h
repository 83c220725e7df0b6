#pragma once
// An editor works on a copy of a team and sends nothing: closing it hands the copy back.
//
//   Popup_RankHonor_Character   Popup_RankHonor_Equipment   Popup_RankHonor_Weapon:CHARACTER   Popup_RankHonor_Pet:TAB
#include <memory>

#include "engine/object/OwnedCall.h"
#include "features/ranking/teams/TeamRules.h"
#include "ui/UIPopup.h"

void EditTeam(std::string_view link, const Team& team, OwnedCall<const Team&> closed);

class TeamEditor : public UIPopup {
  FIELDS(UIPopup)
 public:
  TeamEditor();
  ~TeamEditor() override;
  virtual void Initialize(const Team& preset);

  const std::unique_ptr<Team> selectedPreset;
};
