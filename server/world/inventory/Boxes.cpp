#include "data/ResourceItem.h"
#include "server/world/items/Requests.h"

namespace {

bool IsBox(const ResourceItem& row) {
  return row.ContainsTag(Tag::INVENTORY_ITEM) && row.addItems.Count() > 0 && row.type != ItemType::RECIPE;
}

void Open(Using& use) {
  const int count = use.request.cnt();
  Remove(use.me, use.Owned(), count);
  use.Show(Give(use.me, use.row.addItems, count));
}

bool IsChoiceBox(const ResourceItem& row) {
  return row.type == ItemType::GACHA && !row.addItemGroups.empty() && !IsBox(row);
}

void Choose(Using& use) {
  const AddItemGroup* choice = use.row.AddItemGroupsByID(use.request.param1());
  if (!choice) throw Refusal{StatusCode::BAD_REQUEST};
  const int count = use.request.cnt();
  Remove(use.me, use.Owned(), count);
  use.Show(Give(use.me, choice->addItems, count));
}

const RulesByKind rules{{IsBox, Open}, {IsChoiceBox, Choose}};

}  // namespace
