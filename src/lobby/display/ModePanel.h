#pragma once
// What a mode adds to the display. It is put into the node "Modes" of LobbyHud by a line in content/additions, and
// hears the game's events like every other part. While one is active, the display leaves the menu and travelling to it:
// "Popup_LobbyMenu" opens by name.
#include "core/EventBehaviour.h"
#include "net/messages/Names.h"

struct ResourceMap;

class ModePanel : public EventBehaviour {
 public:
  // After each map has loaded: it shows or hides itself, and says whether its mode is played there.
  virtual bool SetActiveByResMap(const ResourceMap& map) = 0;
  virtual std::string LeaveKey() const { return "Alert_LeaveRoom"; }  // of the question before leaving

  // --- All panels are told, active or not.
  virtual void SetWave(int wave) {}                              // it has just been called out
  virtual void UpdateDefenseUnit(const network::TUnit& unit) {}  // what the player's team has to protect
};
