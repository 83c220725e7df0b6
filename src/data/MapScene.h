#pragma once
// What happens by itself on a map when its room enters a state, other than the play itself (1000):
//   <Scene State="0"> <Restrict HideUI="true"/> <MoveCamera X="0" Y="4" Duration="1"/> <ShowDialog ID="3001"/> </Scene>
#include "data/TableFields.h"

ENUM(MapActionType, MoveCamera, MovePlayer, ShowDialog, Restrict, Time, UnitTrigger, Notify, Join, Mask, Result)

// One step. Each type has its own fields.
struct MapAction {
  MapActionType type;
  // MoveCamera, MovePlayer, ShowDialog, Mask: the next step begins when this one is over
  FIELD(bool, waitForCompletion, true);
  // MoveCamera, MovePlayer, Mask
  FIELD(float, duration);  // seconds
  // MoveCamera, MovePlayer
  FIELD(float, x);
  FIELD(float, y);
  // MoveCamera
  FIELD(bool, reset);
  // ShowDialog
  FIELD(DialogID, id);
  // Restrict
  FIELD(bool, hideUI);
  FIELD(bool, blockUI);
  FIELD(bool, blockPlayerMovement);
  FIELD(bool, blockPlayerSkill);
  // Time
  FIELD(float, wait);  // seconds
  // UnitTrigger
  FIELD(int, unitID);  // in the room
  FIELD(UnitID, unitDataID);
  FIELD(int, offset);
  FIELD(std::string, variableKey);
  FIELD(float, variableValue);
  // Notify
  LOCALIZED(toast);
  // Join
  FIELD(MapID, mapID);
  // Mask: the screen darkens and lights up again
  FIELD(float, fadeOutDuration);
  FIELD(float, fadeInDuration);
  // Result: further steps for one state
  FIELD(int, state);
  std::vector<MapAction> actions = ReadAll();

  // The steps in the element that is being read.
  static std::vector<MapAction> ReadAll();
};

struct MapScene {
  static constexpr bool isUnique = true;
  FIELD(int, state);
  std::vector<MapAction> actions = MapAction::ReadAll();
};
