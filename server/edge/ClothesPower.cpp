/*
 * Tells what power a player would have in the named clothes alone: it takes off what is worn, puts
 * the pieces on, measures, and puts the old clothes back.
 */
#include "net/messages/field.pb.h"
#include "server/Players.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "server/model/Slots.h"

// Of what the request names, only the ids count.
static network::GetClothesPower::Result GetClothesPower(EdgePlayer& player, const network::GetClothesPower& request) {
  Account& me = player.Me();
  std::vector<const network::TItem*> pieces;
  for (const network::TItem& named : request.new_clothes().equipments()) {
    if (named.id() == 0) continue;
    pieces.push_back(&OwnedPiece(me, named.id()));
    // Thrown while the player's own clothes are still on, so this refusal changes nothing.
    if (!IsEquipment(RowOf(pieces.back()->data_id()))) throw Refusal{StatusCode::BAD_REQUEST};
  }
  network::TUnitClothes worn;
  // Since worn is empty, the swap also undresses the player.
  worn.Swap(me.Player().mutable_clothes());
  for (const network::TItem* piece : pieces) Wear(me, *piece);
  network::GetClothesPower::Result result;
  result.set_new_power(PowerOf(me));
  worn.Swap(me.Player().mutable_clothes());
  return result;
}

const Handlers handlers{GetClothesPower};
