#include "rules/Craft.h"
#include "net/messages/items/making.pb.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

using network::CreateItem;
using network::TItem;

// What the new piece keeps of the old one
static network::TItemOption HeritageOf(const TItem& old, const ResourceItem& recipe) {
  network::TItemOption heritage;
  if (recipe.ContainsTag(Tag::INHERIT_OPTION)) *heritage.mutable_weapon_options() = old.option().weapon_options();
  if (!recipe.ContainsTag(Tag::INHERIT_SPECIAL_OPTION)) return heritage;
  if (old.option().has_weapon_element_option())
    *heritage.mutable_weapon_element_option() = old.option().weapon_element_option();
  heritage.set_weapon_replace_skill_data_id(old.option().weapon_replace_skill_data_id());
  return heritage;
}

static CreateItem::Result Craft(WorldPlayer& player, const CreateItem& request) {
  CreateItem::Result result;
  const ResourceItem& row = RowOf(request.item_data_id());
  if (request.cnt() < 1) throw Refusal{StatusCode::BAD_REQUEST};
  Crafting craft{{player, player.Me(), row, request, result}};
  if (!FollowRule(craft, request.param1())) CraftByTable(craft);
  if (row.buyable) CountDeed(craft.me, {Tag::ACH_BUY_CASH_ITEM, row.id, request.cnt()});  // an exchange in a shop
  return result;
}

const Handlers handlers{Craft};

void CraftByTable(Crafting& craft) {
  const CreateItem& request = craft.request;
  bool inherits = craft.row.ContainsTag(Tag::INHERIT_OPTION) || craft.row.ContainsTag(Tag::INHERIT_SPECIAL_OPTION);
  network::TItemOption heritage;
  if (inherits) {
    bool isUsedUp = std::ranges::count(request.selected_item_ids(), request.inherit_option_item_id()) > 0;
    if (!isUsedUp || request.cnt() != 1) throw Refusal{StatusCode::BAD_REQUEST};
    heritage = HeritageOf(OwnedItem(craft.me, request.inherit_option_item_id()), craft.row);
  }
  PayForCraft(craft);
  Gifts products = Draw(craft.me, craft.row.addItems.Values(), request.cnt());
  if (inherits && !products.empty()) products[0].mutable_option()->MergeFrom(heritage);
  craft.Show(Give(craft.me, products));
}

void PayForCraft(Crafting& craft) {
  const ResourceItem& recipe = craft.row;
  const int times = craft.request.cnt();
  if (recipe.type != ItemType::RECIPE) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  ClaimOffer(craft.me, recipe, times);

  std::vector<Units> picked;
  for (int64_t id : craft.request.selected_item_ids()) picked.push_back({&OwnedItem(craft.me, id), 1});
  const CraftCosts costs(recipe, times, std::move(picked));
  for (auto [item, count] : costs.taken) Remove(craft.me, OwnedItem(craft.me, item->id()), count);
  Pay(craft.me, costs.stacks);
  if (!costs.unused.empty()) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(craft.me, PriceOf(recipe), times);
}
