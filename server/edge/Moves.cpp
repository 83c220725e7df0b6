// What players' units do: the others in the room see it at once.
#include <cmath>

#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/Commands.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/residents/Talk.h"
#include "server/world/social/Social.h"

static void MoveUnit(EdgePlayer& me, const network::UnitMove& move) {
  float sum = move.pos_x() + move.pos_y() + move.vel_x() + move.vel_y() + move.dir_x() + move.dir_y();
  if (!std::isfinite(sum)) throw Refusal{StatusCode::BAD_REQUEST};
  EdgeUnit& unit = me.Unit();
  bool isOfLastRoom = move.has_unit_id() && move.unit_id() != unit.ID();
  if (unit.record->dead() || isOfLastRoom) return;
  unit.position = me.Room().place.Inside({move.pos_x(), move.pos_y()});
  unit.velocity = {move.vel_x(), move.vel_y()};
  unit.facing = {move.dir_x(), move.dir_y()};
  unit.record->set_state(move.state());
  if (me.MayRelay(move)) me.Room().Tell(unit.Movement(), &me);
}

// Shows with a picture over the head what the player feels. Other lines are commands, which nobody gives to others.
static void Say(EdgePlayer& me, const network::Say& line) {
  ObeyCommand(me, line.text());
  if (!line.text().starts_with("/emotion ") || !me.MayRelay(line)) return;
  network::Say said;
  said.set_unit_id(me.Unit().ID());
  said.set_text(line.text());
  for (EdgePlayer* player : me.Room().Players()) {
    if (player->isWelcomed && !HasBlocked(player->Me(), me.Me().Player().id())) player->Send(said);
  }
  GreetBack(me);
}

const Handlers handlers{MoveUnit, Say};
