// An orb that is set leaves the player's hands. A raw one then turns into one of its `addItems`, at a level that is
// drawn; who extracts that keeps the level.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/Dice.h"
#include "rules/GearUse.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// An orb has a line for each of its stats, an empty socket has one.
int LinesOf(const TItem& socket) {
  const ResourceItem* orb = ResourceItem::Get(socket.data_id());
  return orb ? int(std::ranges::distance(orb->addStats.Stats())) : 1;
}

TItem& SocketOf(Account& account, int64_t equipmentID, int line) {
  for (TItem& socket : *OwnedPiece(account, equipmentID).mutable_option()->mutable_orbs()) {
    if (line >= 0 && line < LinesOf(socket)) return socket;
    line -= LinesOf(socket);
  }
  throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
}

void SetOrb(Using& use) {
  TItem& socket = SocketOf(use.me, use.request.target_item_id(), use.request.param1());
  if (socket.data_id() > 0) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_SocketTaken"};
  const Gifts drawn = Draw(use.me, use.row.addItems.Values());
  const ResourceItem& kind = drawn.empty() ? use.row : RowOf(drawn[0].data_id());
  const int known = drawn.empty() ? use.Owned().level() : 0;
  Remove(use.me, use.Owned());
  socket.set_data_id(kind.id);
  socket.set_level(known > 0 ? known : Dice::Between(kind.minOrbLevel, kind.maxOrbLevel));
}

void TakeOutOrb(Using& use) {
  TItem& socket = SocketOf(use.me, use.Owned().id(), use.request.param2());
  if (socket.data_id() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  TItem orb = GiftOf(socket.data_id());
  orb.set_level(socket.level());
  socket.Clear();
  if (use.request.param1() == GearUse::DESTROY_ORB) return;
  const ResourceItem& row = use.row;
  Pay(use.me, {row.orbReleaseItemID >= 1 ? Charge{row.orbReleaseItemID, row.orbReleaseCount}
                                         : Charge{ItemIDs::RUBY, row.orbReleaseCashPrice}});
  use.Show(Give(use.me, orb));
}

const RulesByKind rules{{Tag::ORB, SetOrb}, {IsEquipment, TakeOutOrb, {GearUse::EXTRACT_ORB, GearUse::DESTROY_ORB}}};

}  // namespace
