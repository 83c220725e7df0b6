#pragma once
// What happens by itself on a map when its room enters a state, other than the play itself (1000):
//   <Scene State="0"> <Restrict HideUI="true"/> <MoveCamera X="0" Y="4" Duration="1"/> <ShowDialog ID="3001"/> </Scene>
#include "data/TableFields.h"

ENUM(MapActionType, MoveCamera, MovePlayer, ShowDialog, Restrict, Time, UnitTrigger, Notify, Join, Mask, Result)

struct MapScene {
  static constexpr bool isUnique = true;
  using ActionType = MapActionType;
  struct Action;

  // --- What each type of step needs to know. Those with `waitForCompletion` hold up the next step until they are over.
  struct ActionMoveCamera {
    Vec2 position{ReadField<float>("x", "float", 0), ReadField<float>("y", "float", 0)};
    FIELD(float, duration);  // seconds
    FIELD(bool, reset);      // back to the player
    FIELD(bool, waitForCompletion, true);
  };
  struct ActionMovePlayer {
    Vec2 position{ReadField<float>("x", "float", 0), ReadField<float>("y", "float", 0)};
    FIELD(float, duration);
    FIELD(bool, waitForCompletion, true);
  };
  struct ActionShowDialog {
    FIELD(DialogID, id);
    FIELD(bool, waitForCompletion, true);
  };
  struct ActionRestrict {
    FIELD(bool, hideUI);
    FIELD(bool, blockUI);
    FIELD(bool, blockPlayerMovement);
    FIELD(bool, blockPlayerSkill);
  };
  struct ActionTime {
    FIELD(float, wait);  // seconds
  };
  struct ActionUnitTrigger {
    FIELD(int, unitID);  // in the room
    FIELD(UnitID, unitDataID);
    FIELD(int, offset);
    FIELD(std::string, variableKey);
    FIELD(float, variableValue);
  };
  struct ActionNotify {
    LOCALIZED(toast);
  };
  struct ActionJoin {
    FIELD(MapID, mapID);
  };
  struct ActionMask {  // the screen darkens and lights up again
    FIELD(float, fadeOutDuration);
    FIELD(float, fadeInDuration);
    FIELD(float, duration);
    FIELD(bool, waitForCompletion, true);
  };
  struct ActionResult {  // further steps, for who has won (1) or lost (-1)
    FIELD(int, state);
    std::vector<Action> actions = ReadActions();
  };

  // One step: only what belongs to its type is there.
  struct Action {
    explicit Action(ActionType type) : type(type) {}

    const ActionType type;
    std::unique_ptr<const ActionMoveCamera> camera = ReadFor<ActionMoveCamera>(ActionType::MoveCamera);
    std::unique_ptr<const ActionMovePlayer> player = ReadFor<ActionMovePlayer>(ActionType::MovePlayer);
    std::unique_ptr<const ActionShowDialog> dialog = ReadFor<ActionShowDialog>(ActionType::ShowDialog);
    std::unique_ptr<const ActionTime> time = ReadFor<ActionTime>(ActionType::Time);
    std::unique_ptr<const ActionRestrict> restrict = ReadFor<ActionRestrict>(ActionType::Restrict);
    std::unique_ptr<const ActionUnitTrigger> unitTrigger = ReadFor<ActionUnitTrigger>(ActionType::UnitTrigger);
    std::unique_ptr<const ActionNotify> notify = ReadFor<ActionNotify>(ActionType::Notify);
    std::unique_ptr<const ActionJoin> join = ReadFor<ActionJoin>(ActionType::Join);
    std::unique_ptr<const ActionMask> mask = ReadFor<ActionMask>(ActionType::Mask);
    std::unique_ptr<const ActionResult> result = ReadFor<ActionResult>(ActionType::Result);

   private:
    template <class Details>
    std::unique_ptr<const Details> ReadFor(ActionType owner) const;
  };

  FIELD(int, state);
  std::vector<Action> actions = ReadActions();

 private:
  static std::vector<Action> ReadActions();  // in the element that is being read
};
