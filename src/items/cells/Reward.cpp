#include "items/cells/Reward.h"

#include "core/ShortAmount.h"
#include "net/messages/items.pb.h"

namespace {

std::string CountText(int64_t count) { return count > 1 ? ShortAmount(count, 3) : ""; }

// A fixed amount is written as that of any other reward.
std::string CountText(int least, int most, std::string range) {
  return least == most && least > 1 ? CountText(least) : range;
}

}  // namespace

Reward::Reward(int dataID, int64_t count) : dataID(dataID), countText(CountText(count)) {}

Reward::Reward(const AddItem& line)
    : dataID(line.id),
      countText(CountText(line.minCount, line.MostCount(), line.GetCountText())),
      sprite(line.GetSprite()) {}

Reward::Reward(const ClientAddItemTemplate& lines)
    : dataID(lines.id), countText(CountText(lines.minCount, lines.maxCount, lines.GetCountText())) {}

Reward::Reward(const network::TItem& item) : Reward(std::make_shared<const network::TItem>(item)) {}

Reward::Reward(const ItemPtr& item) : item(item) {
  if (!item) return;
  dataID = item->data_id();
  countText = CountText(GetItemCount(*item));
}
