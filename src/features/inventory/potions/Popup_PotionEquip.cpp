// Chooses the potion for a quick slot: "Popup_PotionEquip:SLOT".
#include "core/Constants.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "features/inventory/potions/QuickSlots.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "ui/Guide_Object.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITableView.h"

// Lists the potions in the bag, one row for each kind, and puts the chosen one into the slot that
// the token names. Refresh rebuilds the list whenever the player's data changes, yet leaves known
// rows in their order. The popup closes through the callback given to QuickSlots::Equip, so it
// stays open when the change fails.
class Popup_PotionEquip : public UIPopup {
  FIELDS(UIPopup, tablePotions)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // "5" becomes 1 and "-1" becomes 0, so the slot is valid everywhere below.
    slot = std::clamp(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0), 0, QuickSlots::count - 1);
  }

  void Refresh() override {
    ListPotions();
    auto fill = [this](int row, Cell_Item& cell) {
      ItemPtr potion = At(potions, row);
      bool isInSlot = QuickSlots::DataIDIn(slot) == potion->data_id();
      cell.Refresh(potion);
      cell.node->Get<Surface>()->SetLook(isInSlot ? "on" : "rest");
      cell.node->Get<Guide_Object>()->param1 = std::to_string(potion->data_id());
      auto unEquip = cell.node->Find<Button>("UnEquip");
      unEquip->node->SetActive(isInSlot);
      unEquip->SetOnClick(this, [this, potion] { QuickSlots::UnEquip(this, *potion, slot); });
    };
    tablePotions->Initialize(this, int(potions.size()), fill, [this](int row) { Equip(At(potions, row)); });
  }

 private:
  // The most plentiful first, but no row moves while the player looks at it.
  void ListPotions() {
    ItemList before = std::exchange(potions, {}), all;
    auto placeIn = [](const ItemList& list, const ItemPtr& potion) {
      // The length of the list when the kind is not in it, which the code below uses as "new" and
      // as "last".
      return std::ranges::find(list, potion->data_id(), &network::TItem::data_id) - list.begin();
    };
    for (auto& [place, item] : MyPlayer::Get()->GetItemsByInventory(InventoryType::ITEM)) {
      if (QuickSlots::Takes(*item)) all.push_back(item);
    }
    std::ranges::stable_sort(all, std::greater(), &network::TItem::count);
    for (const ItemPtr& item : all) {
      const auto place = placeIn(potions, item);
      if (place == std::ssize(potions)) potions.emplace_back();
      // Stacks come largest first, so a kind gets its place from its largest stack, and each
      // smaller one then replaces the item there. Stacks of A 50, B 30 and A 5 give A 5, B 30.
      potions[size_t(place)] = item;
    }
    // New kinds go behind the known ones, still by count: rows B, A before and A, B, C now give B,
    // A, C.
    std::ranges::stable_sort(potions, {}, [&](const ItemPtr& one) { return placeIn(before, one); });
  }

  void Equip(const ItemPtr& potion) {
    int lesson = GameData::Get().GetInt("POTION_HOTKEY_REGISTRATION", 0);
    // Reported on the choice itself, before any server has agreed to it.
    if (!MyPlayer::Get()->IsAchievementCompletedOrGotReward(lesson)) ReportProgress(lesson);
    auto close = [this] {
      // The request outlives the popup, so the answer may come after it has closed.
      if (!Alive()) return;
      blockHide = false;
      Hide();
    };
    QuickSlots::Equip(this, *potion, slot, {.done = {this, close}});
  }

  Ref<UITableView> tablePotions;

  int slot = 0;
  ItemList potions;  // of each kind the smallest stack
};
REGISTER(Popup_PotionEquip)
