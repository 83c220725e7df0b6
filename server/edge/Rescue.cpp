// On some maps a fallen player gets up again when an ally stands by. The ally's client says when that was long enough.
#include <algorithm>

#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"

constexpr float reach = 5;  // the area that clients show, and what they may be wrong about where both are

// Requests come again and again, also when another helper was quicker: those that are of no use are dropped.
static void Rescue(EdgePlayer& me, const network::RescueUnit& request) {
  EdgeRoom& room = me.Room();
  const EdgeUnit& helper = me.Unit();
  EdgeUnit* fallen = room.Find(request.target_unit_id());
  if (!MapOf(room).ContainsTag(Tag::RESCUE_PLAYER) || !fallen || !fallen->player) return;
  network::TUnit& record = *fallen->record;
  if (!record.dead() || helper.record->dead() || !AreAllies(record, *helper.record)) return;
  if (Distance(fallen->position, helper.position) > reach) return;
  record.set_dead(false);
  record.set_state(0);
  record.set_hp(std::max(record.max_hp() / 2, int64_t(1)));
  room.UpdateUnit(*fallen, true);
}

const Handlers handlers{Rescue};
