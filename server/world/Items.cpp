// Using and buying items.
#include <algorithm>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"

using network::TItem;
using network::UseCashItem;

namespace {

// Adds to the account and to the reply's list together, so that the client is told just what it
// was given.
void Give(Account& me, int dataID, int count, google::protobuf::RepeatedPtrField<TItem>& given) {
  me.Add(dataID, count);
  TItem& item = *given.Add();
  item.set_data_id(dataID);
  item.set_count(count);
}

// Draws from the list as many times as asked and gives each drawn line with the count that came
// with it.
void Give(Account& me, const AddItems& items, int times, google::protobuf::RepeatedPtrField<TItem>& given) {
  for (auto& drawn : items.Sample(times, 0)) Give(me, drawn.line->id, drawn.count, given);
}

// --- What using an item does, by its type

TItem& Slot(google::protobuf::RepeatedPtrField<TItem>& slots, int index) {
  // The index comes from the client, so it is checked before it reaches the list; slots are never
  // added here.
  if (index < 0 || index >= slots.size()) throw Refusal{StatusCode::BAD_REQUEST};
  return slots[index];
}

// The public record gets a copy of the whole item, while the bag keeps its own.
void WearAvatar(Account& me, const TItem& item, const UseCashItem&, UseCashItem::Result&) {
  *me.Player().mutable_public_()->mutable_avatar() = item;
}

// For looks of which the public record keeps just the data id. Set is the setter to call; param1
// other than 0 puts the item on, and 0 goes back to the one given as otherwise.
template <auto Set, int otherwise>
void Wear(Account& me, const TItem& item, const UseCashItem& request, UseCashItem::Result&) {
  (me.Player().mutable_public_()->*Set)(request.param1() ? item.data_id() : otherwise);
}

// Here param1 is the index of the weapon slot, counted from 0, and what was in that slot is
// overwritten.
void PutWeapon(Account& me, const TItem& item, const UseCashItem& request, UseCashItem::Result&) {
  Slot(*me.Player().mutable_game()->mutable_equip_items(), request.param1()) = item;
}

// Into one of the quick slots, out of it again, or into the mouth.
void UsePotion(Account& me, const TItem& item, const UseCashItem& request, UseCashItem::Result&) {
  constexpr int put = 1, take = 2;
  // Any other param1 means that the potion is consumed, and only then does the count matter.
  if (request.param1() != put && request.param1() != take) return me.Take(item.data_id(), request.cnt());
  TItem& slot = Slot(*me.Player().mutable_private_()->mutable_equip_items(), request.param2());
  // Taking out writes an empty item in place, so the other slots keep their indexes.
  slot = request.param1() == put ? item : TItem();
}

// On a hunting field, at a place in whole units; without a map it is taken away.
void PlantFlag(Account& me, const TItem& item, const UseCashItem& request, UseCashItem::Result&) {
  const ResourceMap* map = ResourceMap::Get(request.param1());
  // The map named must be the one where the player is now, not just any hunting field.
  bool isThere = map && map->IsHuntable() && map->id == me.Player().public_().current_map_id();
  if (request.param1() != 0 && !isThere) throw Refusal{StatusCode::BAD_REQUEST};
  // The item handed in is const, so the record is looked up again by its id to be changed.
  TItem& flag = *me.FindItem(item.id());
  flag.set_param1(request.param1());
  flag.set_param2(request.param2());
  flag.set_param3(request.param3());
}

// For whatever has no effect of its own: the items are used up and their contents drawn once for
// each. An item that the table doesn't know is used up as well, with nothing in return.
void Open(Account& me, const TItem& item, const UseCashItem& request, UseCashItem::Result& result) {
  const ResourceItem* known = ResourceItem::Get(item.data_id());
  me.Take(item.data_id(), request.cnt());
  if (known) Give(me, known->addItems, request.cnt(), *result.mutable_add_items());
}

// Types that are missing here fall through to Open in UseItem, so a new kind of effect needs a
// row.
constexpr struct {
  ItemType type;
  void (*use)(Account&, const TItem&, const UseCashItem&, UseCashItem::Result&);
} uses[] = {
    {ItemType::AVATAR, WearAvatar},
    {ItemType::WEAPON, PutWeapon},
    {ItemType::POTION, UsePotion},
    {ItemType::DAMAGE_SKIN, Wear<&network::TPlayerPublic::set_damage_skin_data_id, ItemIDs::DEFAULT_DAMAGE_SKIN>},
    {ItemType::TITLE, Wear<&network::TPlayerPublic::set_title_data_id, 0>},
    {ItemType::SHURIKEN_TRAIL,
     Wear<&network::TPlayerPublic::set_shuriken_trail_data_id, ItemIDs::DEFAULT_SHURIKEN_TRAIL>},
};

// Of the item table, or while there is none, of what everybody begins with.
ItemType TypeOf(int dataID) {
  if (const ResourceItem* known = ResourceItem::Get(dataID)) return known->type;
  switch (dataID) {
    case ItemIDs::DEFAULT_AVATAR1:
    case ItemIDs::DEFAULT_AVATAR2:
      return ItemType::AVATAR;
    case ItemIDs::TUTORIAL_FIRST_EQUIP_WEAPON:
      return ItemType::WEAPON;
    case ItemIDs::TUTORIAL_FIRST_EQUIP_POTION:
      return ItemType::POTION;
    default:
      // No row of uses has this type, so such an item is opened.
      return ItemType::UNKNOWN;
  }
}

// Finds the item, chooses the effect by its type and lets that effect change the account. An
// effect refuses by throwing, and then no hash is made.
UseCashItem::Result UseItem(WorldPlayer& me, const UseCashItem& request) {
  Account& account = me.Me();
  // An item id, when given, goes before the data id.
  const TItem* item =
      request.item_id() ? account.FindItem(request.item_id()) : account.FindItemByDataID(request.item_data_id());
  if (!item) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  // Copied, because it is needed for the hash after the effect may have used the item up.
  int dataID = item->data_id();
  auto use = std::ranges::find_if(uses, [&](auto& one) { return one.type == TypeOf(dataID); });
  UseCashItem::Result result;
  // The flag is told by its data id, before the type is looked at.
  auto effect = dataID == ItemIDs::MAP_FLAG ? PlantFlag : use == std::end(uses) ? Open : use->use;
  effect(account, *item, request, result);
  // The secret is kept by data id, so a later one for the same kind replaces it.
  if (request.request_hash()) result.set_hash(account.used[dataID] = MakeSecret());
  return result;
}

// --- The shop

network::BuyCashItem::Result Buy(WorldPlayer& me, const network::BuyCashItem& request) {
  constexpr int mostAtOnce = 1000;
  const ResourceItem* product = ResourceItem::Get(request.item_id());
  if (!product || !product->buyable) throw Refusal{StatusCode::NOT_BUYABLE};
  // Checked before the price is multiplied: a count below 1 would make the payment zero or
  // negative.
  if (request.cnt() < 1 || request.cnt() > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  // A price of 0 or more is in coins; a negative one means that cashPrice counts, in rubies. With
  // price -1 and cashPrice 30, two pieces cost 60 rubies.
  bool isForCoins = product->price >= 0;
  int64_t price = isForCoins ? product->price : product->cashPrice;
  // Negative in both currencies means not for sale, while 0 is free and skips the payment.
  if (price < 0) throw Refusal{StatusCode::NOT_BUYABLE};
  // Paid before anything is given, so a refusal by Take leaves the bag without the goods.
  if (price > 0) me.Me().Take(isForCoins ? ItemIDs::COIN : ItemIDs::RUBY, price * request.cnt());

  network::BuyCashItem::Result result;
  result.set_item_data_id(product->id);
  // A product with contents is a package: the buyer gets what is drawn from it, not the package
  // itself.
  if (product->addItems.Count() > 0)
    Give(me.Me(), product->addItems, request.cnt(), *result.mutable_add_items());
  else
    Give(me.Me(), product->id, request.cnt(), *result.mutable_add_items());
  return result;
}

const Handlers handlers{UseItem, Buy};

}  // namespace
