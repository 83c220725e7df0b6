#include "items/cells/Reward.h"

#include "core/NumberTexts.h"
#include "items/ValueTexts.h"
#include "net/messages/items.pb.h"

namespace {

std::string InCell(int64_t count) { return count > 1 ? AmountText(count, 4) : ""; }
std::string InCell(int least, int most, float percent) {
  if (percent < 100) return most == 1 ? ChanceText(percent) : ShortRangeText(0, most);
  return least == most ? InCell(least) : ShortRangeText(least, most);
}

}  // namespace

Reward::Reward(int dataID, int64_t count) : dataID(dataID), countText(InCell(count)) {}

Reward::Reward(const AddItem& line)
    : dataID(line.id), countText(InCell(line.minCount, line.MostCount(), line.probPercent)), sprite(line.GetSprite()) {}

Reward::Reward(const ClientAddItemTemplate& lines)
    : dataID(lines.id), countText(InCell(lines.minCount, lines.maxCount, lines.prob * 100)) {}

Reward::Reward(const network::TItem& item) : Reward(std::make_shared<const network::TItem>(item)) {}

Reward::Reward(const ItemPtr& item) : item(item) {
  if (!item) return;
  dataID = item->data_id();
  countText = InCell(GetItemCount(*item));
}

std::string WithCount(const std::string& name, const std::string& countText) {
  if (countText.empty()) return name;
  return name + (countText.ends_with('%') ? " " : " ×") + countText;
}
