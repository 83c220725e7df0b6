#include "items/cells/RewardRow.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "engine/elements/OnItsSide.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "ui/Nodes.h"

REGISTER(RewardRow)

void RewardRow::Show(std::vector<Reward> rewards) {
  std::erase_if(rewards, [](const Reward& reward) { return !ResourceItem::Get(reward.dataID); });
  const int count = int(rewards.size()), most = mostOnTablets > 0 && IsTabletOnItsSide() ? mostOnTablets : this->most;
  int shown = goMore && most > 0 && count > most ? most - 1 : count;
  cells.clear();
  for (Node* one : Utility::GetRecycleChildren(cell.Get(), shown, {.emptyCell = goMore.Get()})) {
    cells.push_back(one->Get<Cell_Item>()->InitToReward(rewards[cells.size()]));
    cells.back()->bt->onClick.Clear();
  }
  ShowTaken(false);
  if (goMore) ShowMore(std::span(rewards).subspan(size_t(shown)));
}

void RewardRow::ShowKinds(const AddItems& lines) {
  std::vector<Reward> kinds(lines.Values().begin(), lines.Values().end());
  for (Reward& kind : kinds) kind.countText.clear(), kind.sprite = nullptr;
  Show(std::move(kinds));
}

void RewardRow::ShowMore(std::span<const Reward> rest) {
  goMore->SetActive(!rest.empty());
  if (rest.empty()) return;
  goMore->SetSiblingIndex(-1);
  goMore->GetInChildren<Label>()->SetText(fmt::format("+{}", rest.size()));
  std::string lines;
  for (const Reward& reward : rest) {
    lines += (lines.empty() ? "" : "\n") + WithCount(ResourceItem::Get(reward.dataID)->name, reward.countText);
  }
  goMore->Get<Button>()->SetOnClick(this, [lines] { Popup_ItemTooltip::Show(L("RewardRow_More"), lines); });
}

void RewardRow::ShowTaken(bool on) {
  for (const Ref<Cell_Item>& one : cells) one->ShowTaken(on);
}

void RewardRow::ExplainInWords() {
  for (const Ref<Cell_Item>& one : cells) {
    one->bt->SetOnClick(this, [kind = one->resItem] { Popup_ItemTooltip::Show(kind->name, kind->desc); });
  }
}
