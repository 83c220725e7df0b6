#include "data/ResourceSkill.h"
#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"
#include "game/tour/Travel.h"
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"

// What lies under the player's thumbs.

namespace {

template <class Control>
Vec2 MiddleOf(const Ref<Control>& control) {
  return control->node->GlobalRect().Center();
}

void Check(bool holds, const char* otherwise) {
  if (!holds) throw std::runtime_error(otherwise);
}

}  // namespace

// One thumb walks, the other casts, and the pet comes along.
STATION(36, TwoThumbs) {
  co_await Sees("Pet1/Equipped");
  co_await TapOn("DpadController");  // nothing lies over it any more
  GameContainer& field = *GameContainer::Get();
  const Vec2 stick = MiddleOf(field.dpadController);
  PushTouch(1, TouchPhase::Began, stick);
  co_await Frames(2);
  PushTouch(1, TouchPhase::Held, stick + Vec2{0, 90});  // it stays on the road
  co_await Seconds(0.4);
  PushTap(MiddleOf(field.shotSkillButtons[2]), 2);
  co_await Frames(3);
  MyPlayerUnit& me = *MyPlayerUnit::Get();
  Check(me.GetSkillCoolingTime(field.shotSkillButtons[2]->resSkill->id) > 0, "the second finger does nothing");
  Check(field.dpadController->touched, "the stick has lost its finger");
  co_await TakePicture("two-thumbs", 0.1);
  PushTouch(1, TouchPhase::Ended, stick);
  const int64_t playerID = me.TUnit().player_id();
  co_await WaitFor("the pet", [playerID] { return GameContainer::Get()->GetUnitByParentPlayerID(playerID); });
  co_await TakePicture("pet", 1);
}

// Through all three steps, back to where it was.
STATION(37, AutoMode) {
  for (const char* step : {"auto-distance", "auto-off", "auto-on"}) {
    co_await TapOn("Thumb/Auto");
    co_await TakePicture(step, 0.3);
  }
}

// It points at the boss, who lives at the other end of the path.
STATION(-40, Radar) {
  co_await GoTo(blossomPath);
  co_await Sees("Pulse");
  co_await TakePicture("radar");
}
