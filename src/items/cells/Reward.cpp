#include "items/cells/Reward.h"

#include "core/ShortAmount.h"
#include "net/messages/items.pb.h"

namespace {

std::string CountText(int64_t count) { return count > 1 ? ShortAmount(count, 3) : ""; }

// A fixed amount is written as that of any other reward.
std::string CountText(int count, std::string range) { return range.find('~') == range.npos ? CountText(count) : range; }

}  // namespace

Reward::Reward(int dataID, int64_t count) : dataID(dataID), countText(CountText(count)) {}

Reward::Reward(const AddItem& line)
    : dataID(line.id), countText(CountText(line.minCount, line.GetCountText())), sprite(line.GetSprite()) {}

Reward::Reward(const ClientAddItemTemplate& lines)
    : dataID(lines.id), countText(CountText(lines.minCount, lines.GetCountText())) {}

Reward::Reward(const network::TItem& item) : Reward(std::make_shared<const network::TItem>(item)) {}

Reward::Reward(const ItemPtr& item) : item(item) {
  if (!item) return;
  dataID = item->data_id();
  countText = CountText(GetItemCount(*item));
}
