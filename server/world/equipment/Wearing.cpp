#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
#include "rules/GearUse.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"
#include "server/world/progression/FirstSteps.h"

static void WearOrTakeOff(Using& use) {
  if (use.request.param1() == GearUse::TAKE_OFF) return TakeOff(use.me, use.Owned());
  if (use.me.Player().public_().level() < use.row.minLevel) throw Refusal{StatusCode::NOT_ENOUGH_LEVEL};
  Wear(use.me, use.Owned());
  FinishQuest(use.me, firstGearQuest);
}

static void LockOrUnlock(Using& use) {
  EquipmentLock.Set(use.Owned(), use.request.param1() == GearUse::LOCK ? lockedEquipment : 0);
}

const RulesByKind rules{{IsEquipment, WearOrTakeOff, {GearUse::TAKE_OFF, GearUse::WEAR}},
                        {IsEquipment, LockOrUnlock, {GearUse::UNLOCK, GearUse::LOCK}}};
