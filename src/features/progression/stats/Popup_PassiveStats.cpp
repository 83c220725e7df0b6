/*
 * Adds up what the player's owned items of one type, optionally narrowed by a tag, give just by
 * being owned, and lists the totals in a popup. A caller or a link sets the title, type and tag,
 * and each redraw computes the sum afresh from the player's items. The sum does not need the
 * popup, so other code can ask for it alone.
 */
#include "core/DateManager.h"
#include "data/Localizer.h"
#include "features/progression/stats/PassiveStats.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"

class Popup_PassiveStats : public UIPopup {
  FIELDS(UIPopup, txtHeader, txtGotItems, tableStats)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(std::string_view title, ItemType of, std::optional<Tag> only) {
    txtHeader->SetText(title);
    type = of, tag = only;
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // An unreadable type becomes UNKNOWN, and an unreadable or absent tag means no filter.
    const ItemType of = ParseEnum<ItemType>(Utility::GetSafe(tokens, 0)).value_or(ItemType::UNKNOWN);
    Initialize(L("Popup_PassiveStats"), of, ParseEnum<Tag>(Utility::GetSafe(tokens, 1)));
  }

  void Refresh() override {
    const PassiveStats sum = SumPassiveStats(type, tag);
    txtGotItems->SetText(sum.totals.empty() ? "" : L("Popup_PassiveStats_GotCount", sum.ownedCount));
    // The sum is captured by copy because the table may ask for rows after Refresh has returned.
    tableStats->Initialize(this, int(sum.totals.size()), [sum](int row, Node& cell) {
      auto [stat, total] = At(sum.totals, row);
      cell.Find<Label>("Key")->SetText(LOr(NameOf(stat), ""));
      cell.Find<Label>("Value")->SetText(
          Utility::SFormat("+{0:0.##}{1}", total, GlobalConstants::IsStatPercent(stat) ? "%" : ""));
    });
  }

 private:
  ItemType type = ItemType::UNKNOWN;
  std::optional<Tag> tag;
  Ref<Label> txtHeader, txtGotItems;
  Ref<UITableView> tableStats;
};
REGISTER(Popup_PassiveStats)

void ShowPassiveStats(std::string_view title, ItemType type, std::optional<Tag> tag) {
  GameManager::Get().ShowPopup<Popup_PassiveStats>()->Initialize(title, type, tag);
}

PassiveStats SumPassiveStats(ItemType type, std::optional<Tag> tag) {
  PassiveStats sum;
  if (!MyPlayer::Get()) return sum;
  auto add = [&](const AddStats& stats, const network::TItem& item) {
    for (const AddStats::AddStat& line : stats.Stats()) {
      // A stat seen for the first time starts a line at 0. An amount of 2.5 at the item's level
      // adds 7.5 for a count of 3, but a title adds 2.5 whatever its count.
      auto total = std::ranges::find(sum.totals, line.key, &std::pair<UnitStat, float>::first);
      if (total == sum.totals.end()) total = sum.totals.emplace(total, line.key, 0);
      total->second += line.value.Get(item.level()) * float(type == ItemType::TITLE ? 1 : item.count());
    }
  };
  for (const ItemPtr& item : MyPlayer::Get()->GetItemsByType(type)) {
    const ResourceItem* row = GetData(*item);
    // An until_at of 0 means that the item does not run out.
    const bool isOver = item->until_at() != 0 && worldClock.ServerTime() > item->until_at();
    if (!row || (tag && !row->ContainsTag(*tag)) || !Utility::CheckStartUntilAt(*row) || isOver) continue;
    if (item->count() < 1) continue;  // a skin that was promoted, or a title that has run out
    sum.ownedCount++;
    // An item below level 1 counts as owned but adds no stats.
    if (item->level() < 1) continue;
    add(row->addStats, *item);
    // Options are looked up in the item that parentOption points to. Without such a parent, or for
    // an option it does not list, nothing is added.
    const ResourceItem* pool = row->parentOption > 0 ? ResourceItem::Get(row->parentOption) : nullptr;
    for (auto& option : item->option().weapon_options()) {
      if (auto* group = pool ? pool->weaponOptionGroups.Find(option.id()) : nullptr) add(group->addStats, *item);
    }
  }
  // False sorts before true, which gives the order promised in the header. Being stable, the sort
  // keeps stats of the same kind in the order they were first met.
  std::ranges::stable_sort(sum.totals, {}, [](auto& total) {
    return std::pair(GlobalConstants::IsStatZen(total.first), GlobalConstants::IsStatPercent(total.first));
  });
  return sum;
}
