#include "items/cells/Reward.h"

#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "net/messages/items.pb.h"

Reward::Reward(int dataID, int64_t count) : dataID(dataID), countText(Utility::ToUnitString(count)) {}

Reward::Reward(const AddItem& line) : dataID(line.id), countText(line.GetCountText()), sprite(line.GetSprite()) {}

Reward::Reward(const ClientAddItemTemplate& lines) : dataID(lines.id), countText(lines.GetCountText()) {}

Reward::Reward(const network::TItem& item) : Reward(std::make_shared<const network::TItem>(item)) {}

Reward::Reward(const ItemPtr& item) : item(item) {
  if (!item) return;
  dataID = item->data_id();
  countText = Utility::ToUnitString(GetItemCount(*item));
}

std::string WithCount(const std::string& name, const std::string& countText) {
  return countText.empty() ? name : name + " x" + countText;
}
