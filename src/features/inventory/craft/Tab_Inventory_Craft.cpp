/*
 * Fills the crafting tab in steps: groups on the outer tab bar, sub-groups on the inner one,
 * recipes in the table, and after the groups one more outer tab for weapons under review. OnTab
 * sets the sub-groups, OnSubTab takes the recipes of one of them, and Refresh turns these into
 * rows, so each step builds on what the one before has stored. A clicked row either unfolds its
 * group or opens the crafting popup. The weapons under review are read anew with each Refresh,
 * whichever tab is shown.
 */
#include "features/inventory/craft/Tab_Inventory_Craft.h"

#include <fmt/format.h>

#include "core/Colors.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "ui/OpenScreen.h"
#include "ui/texts/TextTimeLeft.h"

REGISTER(Tab_Inventory_Craft)

namespace {

bool IsAboveLevel(const ResourceItem& recipe) { return recipe.minLevel > MyPlayer::Get()->Level(); }

bool MayCraftHere() {
  // Without a map the answer is no, and its type is not read through null.
  const ResourceMap* map = playState.map;
  return map && (map->type == ResourceMap::Type::LOBBY || map->type == ResourceMap::Type::PLAZA || map->IsHuntable());
}

// Not every recipe of a group repeats what the group is called.
std::string NameOf(const Recipes& recipes, auto field) {
  auto named = std::ranges::find_if(recipes, [&](const ResourceItem* recipe) { return !(recipe->*field).empty(); });
  // When none of the recipes has a name, or there are no recipes, the tab is called All.
  return named == recipes.end() ? L("All") : (*named)->*field;
}

constexpr Color evenRow{1, 1, 1}, oddRow{0.97f, 0.93f, 0.86f};
constexpr Color soon{1, 0.5320755f, 0.5320755f}, later{0.9647059f, 0.9333334f, 0.8156863f};  // of a time left

// Ten at a time, with a pause between. A lost reply ends its request as any other does.
Routine ReceiveAll() {
  // With 25 weapons it waits after the 10th and the 20th; the last five are awaited after the
  // loop.
  constexpr size_t atOnce = 10;
  // Tied to the coroutine's frame, so the loading sign goes away however the routine ends, even if
  // it is destroyed during a wait. The requests show none of their own.
  struct Loading {
    Loading() { UIPopup::ShowLoading(); }
    ~Loading() { UIPopup::HideLoading(); }
  } loading;
  // A copy held by the routine, so that replies arriving during the waits cannot change the list
  // that is being walked.
  const ItemList items = GetItemsUnderReview();
  std::vector<Answer<network::UseCashItem>> sent;
  for (const ItemPtr& item : items) {
    network::UseCashItem request;
    request.set_item_id(item->id());
    sent.push_back(Load(nullptr, request, {}, {.withLoading = false, .skipRefreshEdge = true}));
    if (sent.size() % atOnce != 0) continue;
    for (auto& answer : sent) co_await Until{answer};
    co_await Seconds{0.5};
  }
  for (auto& answer : sent) co_await Until{answer};
  RenewField();
}

}  // namespace

// --- Tabs

void Tab_Inventory_Craft::Created() {
  tabBar->onChanged.Set(this, [this] { OnTab(); });
  tabBarContents->onTabSelected.Set(this, [this](int) { OnSubTab(); });
  ListGroups(GetRecipeGroups(Connections::Get().GetChainID()));
}

// The bag is kept as long as the player is signed in, while recipes come and go.
void Tab_Inventory_Craft::Activated() {
  std::vector<Recipes> offered = GetRecipeGroups(Connections::Get().GetChainID());
  // Listing again resets the tab bar, so it is done only for a real difference. The lists are
  // compared by recipe pointers and in order, so a changed order counts too.
  if (offered != groups) ListGroups(std::move(offered));
}

void Tab_Inventory_Craft::ListGroups(std::vector<Recipes> offered) {
  groups = std::move(offered);
  // The index of the review tab: four groups take 0 to 3 and it gets 4. OnTab and
  // RefreshUnderReview find it by the size of groups, so the tabs and groups must change together.
  const int last = int(groups.size());
  tabBar->AllocateTabs(last + 1);
  for (int i = 0; i < last; i++) {
    tabBar->GetTab(i)->label->SetText(NameOf(At(groups, i), &ResourceItem::groupName));
    tabBar->GetTab(i)->SetBadges(false);  // it may have been the last one
  }
  tabBar->GetTab(last)->label->SetText(L("Popup_Craft_UnderReview"));
  tabBar->Reset();
}

void Tab_Inventory_Craft::Show(int tab, std::optional<int> unfoldedRow) {
  tabBar->SetSelected(tab);
  // An index among the recipes of the sub-group, not a row of the table. It is set after the tab,
  // because OnSubTab puts it back to -1.
  selectedRow = unfoldedRow.value_or(-1);
  Refresh();
}

void Tab_Inventory_Craft::OnTab() {
  bool reviews = tabBar->Selected() == std::ssize(groups);
  goUnderReview->SetActive(reviews);
  objContents->SetActive(!reviews);
  if (reviews) return Refresh();
  subGroups = GetSubGroups(At(groups, tabBar->Selected()));
  tabBarContents->GetRecycleTabs(int(subGroups.size()), true, [this](UITabElement& tab, int i) {
    tab.label->SetText(NameOf(At(subGroups, i), &ResourceItem::subGroupName));
  });
}

void Tab_Inventory_Craft::OnSubTab() {
  items = At(subGroups, tabBarContents->SelectedIndex());
  selectedRow = -1;
  Refresh();
  tableContents->ScrollsToTop();
}

void Tab_Inventory_Craft::Refresh() {
  // Must come before the table is set up, which asks this object for the number, prefab and
  // content of its rows, and all of these are read from rows.
  rows = GetRecipeRows(items, selectedRow);
  tableContents->Initialize(this);
  RefreshUnderReview();
}

// --- Recipes

void Tab_Inventory_Craft::RefreshCellForRow(int section, int row, Node& cell) {
  auto [recipe, index] = At(rows, row);
  const bool isGroup = recipe->ContainsTag(Tag::CRAFT_GROUP), isDisabled = IsAboveLevel(*recipe);
  // A group is not crafted itself, so its row shows neither of the two marks.
  const bool canCraft = !isGroup && CraftAvailable(recipe) == BlockCraftReason::NONE;
  Cell_Item& item = cell.Get<Cell_Item>()->Refresh(recipe).ShowDimmed(isDisabled).ShowLocked(isDisabled);
  if (index >= 0) cell.Get<Surface>()->color = row % 2 == 0 ? evenRow : oddRow;
  cell.Find("Available")->SetActive(canCraft);
  cell.Find("NotAvailable")->SetActive(!canCraft && !isGroup);
  cell.Find<Label>("DisabledReason")->SetText(isDisabled ? L("Craft_MinLevel", recipe->minLevel) : "");
  cell.Find("Arrow")->SetActive(isGroup);
  cell.Find("Arrow")->SetRotation(index == selectedRow ? 90 : -90);
  if (index < 0) {  // the first and the last line of its description
    // "A\nB\nC" gives A as name and C as description. A text of one line leaves the name empty and
    // goes whole into the description, since npos + 1 wraps round to 0.
    std::string_view desc = recipe->desc;
    size_t firstEnd = desc.find('\n');
    item.txtName->SetText(firstEnd == desc.npos ? "" : desc.substr(0, firstEnd));
    item.txtDesc->SetText(desc.substr(desc.rfind('\n') + 1));
  }
}

void Tab_Inventory_Craft::RowClicked(int section, int row) {
  auto [recipe, index] = At(rows, row);
  if (IsAboveLevel(*recipe)) return;
  if (recipe->ContainsTag(Tag::CRAFT_GROUP)) {
    // A click on the unfolded group folds it, one on another group moves the unfolding there; two
    // are never open together.
    selectedRow = index == selectedRow ? -1 : index;
    return Refresh();
  }
  // Asked only after groups are dealt with, so they can be browsed anywhere.
  if (!MayCraftHere()) return Utility::ToToast("Panel_Inventory_Craft_OnlyLobbyOrDungeon");
  OpenScreen(fmt::format("Popup_Craft:{}", int(recipe->id)));
}

// --- Under review

void Tab_Inventory_Craft::RefreshUnderReview() {
  constexpr int oneDay = 86'400;
  underReview = GetItemsUnderReview();
  tabBar->GetTab(int(groups.size()))->SetBadges(!underReview.empty());
  btnReceiveAll->SetInteractable(!underReview.empty());
  auto fill = [this](int row, Node& cell) {
    const network::TItem& item = *At(underReview, row);
    const ResourceItem* weapon = CandidateOf(item);
    // Without a candidate the card shows the item's own data, and a click on the row opens
    // nothing.
    if (!weapon) weapon = GetData(item);
    cell.Find<Cell_Item>("Card")->Refresh(weapon);
    Ref<TextTimeLeft> timeLeft = cell.Find<TextTimeLeft>("TimeLeft");
    // An until_at of 0 stands for no time limit.
    timeLeft->node->SetActive(item.until_at() != 0);
    timeLeft->SetTargetTimeAt({worldClock, item.until_at()});
    timeLeft->SetUpdateAction(
        this, [timeLeft](int seconds) { timeLeft->node->Get<Label>()->color = seconds < oneDay ? soon : later; });
    timeLeft->SetEndAction(this, [timeLeft] { timeLeft->node->SetActive(false); });
  };
  tableUnderReview->Initialize(this, int(underReview.size()), fill, [this](int row) {
    const network::TItem& item = *At(underReview, row);
    if (CandidateOf(item)) OpenScreen(fmt::format("Popup_WeaponInfo:REVIEW:{}", item.id()));
  });
}

void Tab_Inventory_Craft::OnReceiveAll() {
  auto receive = [this] {
    // Confirming again while the routine runs starts no second one, which would ask for the same
    // weapons twice.
    if (!receiving.IsRunning()) receiving = Run(ReceiveAll());
  };
  // The number is that of the last refresh, while ReceiveAll reads the list again when it starts,
  // so the two may differ.
  Confirm(this, L("Popup_Craft_UnderReview_ReceiveAll_Desc", underReview.size()), receive)
      ->SetTitle(L("Popup_Craft_UnderReview_ReceiveAll_Title"));
}
