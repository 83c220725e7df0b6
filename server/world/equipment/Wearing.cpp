#include "server/model/Slots.h"
#include "server/world/items/Requests.h"
#include "server/world/progression/FirstSteps.h"

namespace {

constexpr int takeOff = 0, wear = 1, unlock = 2, lock = 3;

void WearOrTakeOff(Using& use) {
  if (use.request.param1() == takeOff) return TakeOff(use.me, use.Owned());
  if (use.me.Player().public_().level() < use.row.minLevel) throw Refusal{StatusCode::NOT_ENOUGH_LEVEL};
  Wear(use.me, use.Owned());
  FinishQuest(use.me, firstGearQuest);
}

void LockOrUnlock(Using& use) { use.Owned().set_param1(use.request.param1() == lock ? lockedEquipment : 0); }

const RulesByKind rules{{IsEquipment, WearOrTakeOff, {takeOff, wear}}, {IsEquipment, LockOrUnlock, {unlock, lock}}};

}  // namespace
