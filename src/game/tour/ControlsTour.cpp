#include "data/ResourceSkill.h"
#include "engine/input/PushInput.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"

// What lies under the player's thumbs.

template <class Control>
static Vec2 MiddleOf(const Ref<Control>& control) {
  return control->node->GlobalRect().Center();
}

// One thumb walks, the other casts, and the pet comes along.
static void UseTwoThumbs() {
  Sees("Pet1/Equipped");
  TapOn("DpadController");  // nothing lies over it any more
  GameContainer& field = *GameContainer::Get();
  const Vec2 stick = MiddleOf(field.dpadController);
  PushTouch(1, TouchPhase::Began, stick);
  Pass(0.1);
  PushTouch(1, TouchPhase::Held, stick + Vec2{0, 90});  // it stays on the road
  Pass(0.4);
  PushTap(MiddleOf(field.shotSkillButtons[2]), 2);
  Pass(0.1);
  MyPlayerUnit& me = *MyPlayerUnit::Get();
  Expect(me.GetSkillCoolingTime(field.shotSkillButtons[2]->resSkill->id) > 0, "that the second finger casts");
  Expect(field.dpadController->touched, "that the stick keeps its finger");
  TakePicture("two-thumbs", 0.1);
  PushTouch(1, TouchPhase::Ended, stick);
  const int64_t playerID = me.TUnit().player_id();
  WaitFor("the pet", [playerID] { return GameContainer::Get()->GetUnitByParentPlayerID(playerID); });
  TakePicture("pet", 1);
}

// Through all three steps, back to where it was.
static void SwitchAutoMode() {
  for (const char* step : {"auto-distance", "auto-off", "auto-on"}) {
    TapOn("Thumb/Auto");
    TakePicture(step, 0.3);
  }
}

// It points at the boss, who lives at the other end of the path.
static void FollowRadar() {
  GoTo(blossomPath);
  Sees("Pulse");
  TakePicture("radar");
}

ROAD(Controls, .as = "beginner") {
  UseTwoThumbs();
  SwitchAutoMode();
  FollowRadar();
}
