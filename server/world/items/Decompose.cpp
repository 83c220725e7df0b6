#include "rules/Decompose.h"

#include "net/messages/items/making.pb.h"
#include "net/records/Parameters.h"
#include "server/Players.h"
#include "server/model/Options.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::DecomposeItem;
using network::TItem;

// One item has a count; of several the whole stacks go.
static DecomposeItem::Result Decompose(WorldPlayer& player, const DecomposeItem& request) {
  Account& me = player.Me();
  DecomposeItem::Result result;
  auto decompose = [&](TItem& item, int count) {
    if (count < 1 || count > item.count()) throw Refusal{StatusCode::NOT_ENOUGH_ITEM};
    Decomposing one{{player, me, RowOf(item.data_id()), request, result}, item, count};
    if (!FollowRule(one)) DecomposeByTable(one);
  };
  if (request.item_ids().empty()) decompose(OwnedItem(me, request.item_id()), request.cnt());
  for (int64_t id : request.item_ids()) decompose(OwnedItem(me, id), OwnedItem(me, id).count());
  Gather(*result.mutable_add_items());  // what many pieces leave
  return result;
}

const Handlers handlers{Decompose};

void DecomposeByTable(Decomposing& decomposition) {
  Account& me = decomposition.me;
  TItem& item = decomposition.item;
  const bool isEquipment = IsEquipment(decomposition.row);
  Demand(MayDecompose(me, item, IsSet(me, item), EquipmentLock(item) == lockedEquipment && isEquipment));
  const AddItemGroup* remains = GetDecomposeAddItemGroup(item);
  if (!remains && !isEquipment)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};  // only gear goes for nothing
  Remove(me, item, decomposition.count);
  if (remains) decomposition.Show(Give(me, remains->addItems, decomposition.count));
  if (!IsPiece(decomposition.row)) return;
  auto* prefix =
      OptionSourceOf(decomposition.row).weaponPrefixOptionGroups.Find(item.option().weapon_prefix_option_id());
  if (prefix) decomposition.Show(Give(me, prefix->decomposeAddItems));
}
