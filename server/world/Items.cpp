// Using and buying items.
#include <algorithm>
#include <climits>

#include "core/ItemIDs.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"

using network::TItem;
using network::UseCashItem;

namespace {

// --- What using an item does, by the item's kind

void WearAvatar(Account& me, const TItem& item, const UseCashItem&) {
  *me.Player().mutable_public_()->mutable_avatar() = item;
}

template <auto Set, int otherwise>
void Wear(Account& me, const TItem& item, const UseCashItem& request) {
  (me.Player().mutable_public_()->*Set)(request.param1() ? item.data_id() : otherwise);
}

TItem& Slot(google::protobuf::RepeatedPtrField<TItem>& slots, int index) {
  if (index < 0 || index >= slots.size()) throw Refusal{StatusCode::BAD_REQUEST};
  return slots[index];
}

void PutWeapon(Account& me, const TItem& item, const UseCashItem& request) {
  Slot(*me.Player().mutable_game()->mutable_equip_items(), request.param1()) = item;
}

// Into one of the quick slots, out of it again, or into the mouth.
void UsePotion(Account& me, const TItem& item, const UseCashItem& request) {
  constexpr int put = 1, take = 2;
  if (request.param1() != put && request.param1() != take) return me.Take(item.data_id(), request.cnt());
  TItem& slot = Slot(*me.Player().mutable_private_()->mutable_equip_items(), request.param2());
  slot = request.param1() == put ? item : TItem();
}

void UseUp(Account& me, const TItem& item, const UseCashItem& request) { me.Take(item.data_id(), request.cnt()); }

// Until the item table says what an item is.
constexpr struct {
  int first, last;
  void (*use)(Account&, const TItem&, const UseCashItem&);
} kinds[] = {
    {ItemIDs::DEFAULT_AVATAR1, ItemIDs::DEFAULT_AVATAR2, WearAvatar},
    {ItemIDs::NORMAL_SHURIKEN_MASTER, ItemIDs::DIVINE_SHURIKEN_MASTER, PutWeapon},
    {ItemIDs::TUTORIAL_FIRST_EQUIP_POTION, ItemIDs::TUTORIAL_FIRST_EQUIP_POTION, UsePotion},
    {ItemIDs::DAMAGE_SKIN_0, ItemIDs::TITLE_0 - 1,
     Wear<&network::TPlayerPublic::set_damage_skin_data_id, ItemIDs::DEFAULT_DAMAGE_SKIN>},
    {ItemIDs::TITLE_0, ItemIDs::SHURIKEN_TRAIL_0 - 1, Wear<&network::TPlayerPublic::set_title_data_id, 0>},
    {ItemIDs::SHURIKEN_TRAIL_0, ItemIDs::TICKET_ONI_ROOM - 1,
     Wear<&network::TPlayerPublic::set_shuriken_trail_data_id, ItemIDs::DEFAULT_SHURIKEN_TRAIL>},
    {INT_MIN, INT_MAX, UseUp},
};

UseCashItem::Result UseItem(WorldPlayer& me, const UseCashItem& request) {
  Account& account = me.Me();
  const TItem* item =
      request.item_id() ? account.FindItem(request.item_id()) : account.FindItemByDataID(request.item_data_id());
  if (!item) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  auto isOfKind = [&](auto& kind) { return item->data_id() >= kind.first && item->data_id() <= kind.last; };
  std::ranges::find_if(kinds, isOfKind)->use(account, *item, request);
  UseCashItem::Result result;
  if (request.request_hash()) result.set_hash(account.used[item->data_id()] = MakeSecret());
  return result;
}

// --- The shop

constexpr struct {
  int dataID, currency, price;
} products[] = {
    {ItemIDs::TUTORIAL_FIRST_EQUIP_POTION, ItemIDs::COIN, 50},
    {ItemIDs::TICKET_REVIVE, ItemIDs::RUBY, 10},
};

network::BuyCashItem::Result Buy(WorldPlayer& me, const network::BuyCashItem& request) {
  constexpr int mostAtOnce = 1000;
  auto product = std::ranges::find_if(products, [&](auto& one) { return one.dataID == request.item_id(); });
  if (product == std::end(products)) throw Refusal{StatusCode::NOT_BUYABLE};
  if (request.cnt() > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  me.Me().Take(product->currency, int64_t(product->price) * request.cnt());
  me.Me().Add(product->dataID, request.cnt());
  network::BuyCashItem::Result result;
  result.set_item_data_id(product->dataID);
  TItem& bought = *result.add_add_items();
  bought.set_data_id(product->dataID);
  bought.set_count(request.cnt());
  return result;
}

const Handlers handlers{UseItem, Buy};

}  // namespace
