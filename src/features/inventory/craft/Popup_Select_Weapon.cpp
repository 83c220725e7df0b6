// Picks copies of weapons.

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/inventory/craft/Pickers.h"
#include "items/cells/Cell_Card.h"
#include "net/messages/items.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"

// Callers dereference the result without a test, so it must not be null for a weapon id.
static const ItemPtr& WeaponOf(int dataID) { return MyPlayer::Get()->GetOrCreateItem(dataID); }

// The lower list offers the weapons of one material family, and each accepted tap adds a copy to
// `selected`, shown in the other list. Nothing is taken from the player here: free copies are
// worked out as the owned count minus PickedOf. The callback receives the ids on OK and null on
// cancel.
class Popup_Select_Weapon : public UIPopup {
  FIELDS(UIPopup, txtPicked, tableSelected, tableItems)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(int targetMaterialParentID, int64_t count, PickedWeapons picked) {
    for (const ResourceItem* weapon : ResourceManager::Get().GetItemsByType(ItemType::WEAPON)) {
      if (weapon->materialParentID == targetMaterialParentID) resItems.push_back(weapon);
    }
    // Largest stacks first, with ties left in their original order. Sorted once on opening, so
    // rows do not jump about while the player picks.
    std::ranges::stable_sort(resItems, std::greater(), [](auto* weapon) { return WeaponOf(weapon->id)->count(); });
    targetCount = count;
    callback = std::move(picked);
  }

  void Refresh() override {
    txtPicked->SetText(L("Popup_Select_Weapon", AllPicked(), targetCount));
    auto fillPick = [this](int row, Cell_Card& card) {
      auto [dataID, count] = At(selected, row);
      card.Refresh(WeaponOf(dataID));
      card.node->Find<Label>("Picked")->SetText(Utility::SFormat("x{0}", count));
    };
    tableSelected->Initialize(this, int(selected.size()), fillPick, [this](int row) {
      // Removes the whole pick with all its copies, not one copy.
      selected.erase(selected.begin() + row);
      Refresh();
    });
    tableItems->Initialize(
        this, int(resItems.size()), [this](int row, Cell_Card& card) { FillOffer(At(resItems, row)->id, card); },
        [this](int row) { OnOffer(At(resItems, row)->id); });
  }

  void OnOK() override {
    std::vector<int64_t> ids;
    for (auto [dataID, count] : selected) {
      if (const ItemPtr& weapon = MyPlayer::Get()->GetItemByDataID(dataID))
        ids.insert(ids.end(), size_t(count), weapon->id());
    }
    callback(&ids);
    UIPopup::OnOK();
  }

  void OnCancel() override {
    // Null lets the caller tell cancelling from confirming an empty choice.
    callback(nullptr);
    UIPopup::OnCancel();
  }

 private:
  struct Pick {
    int dataID, count;
  };

  int PickedOf(int dataID) const {
    auto pick = std::ranges::find(selected, dataID, &Pick::dataID);
    return pick == selected.end() ? 0 : pick->count;
  }

  int64_t AllPicked() const {
    int64_t sum = 0;
    for (const Pick& pick : selected) sum += pick.count;
    return sum;
  }

  // The last copy of a weapon that was never raised is the weapon itself.
  bool IsBlocked(const network::TItem& weapon) const {
    // With 3 copies at level 1, two can be picked; then 3 - 2 = 1 is left and the weapon is
    // blocked. Above level 1 this rule does not apply, and all 3 may go.
    return weapon.level() <= 1 && weapon.count() - PickedOf(weapon.data_id()) < 2;
  }

  void FillOffer(int dataID, Cell_Card& card) {
    const ItemPtr& weapon = WeaponOf(dataID);
    card.Refresh(weapon).ShowDimmed(IsBlocked(*weapon));
    // The slider shows what remains after the picks, so it falls with each tap.
    card.SetSlider({.itemCount = weapon->count() - PickedOf(dataID),
                    .upgradeCount = card.resItem->upgradeCount,
                    .isCanUpgrade = true});
  }

  void OnOffer(int dataID) {
    const network::TItem& weapon = *WeaponOf(dataID);
    // The second test is needed for raised weapons, which IsBlocked lets through even when no copy
    // is left.
    if (IsBlocked(weapon) || weapon.count() <= PickedOf(dataID) || AllPicked() >= targetCount) return;
    // Adds an entry with zero copies first, so that the find below is sure to succeed.
    if (PickedOf(dataID) == 0) selected.push_back({dataID, 0});
    std::ranges::find(selected, dataID, &Pick::dataID)->count++;
    Refresh();
  }

  Ref<Label> txtPicked;
  Ref<UITableView> tableSelected, tableItems;

  std::vector<const ResourceItem*> resItems;
  std::vector<Pick> selected;
  int64_t targetCount = 0;
  PickedWeapons callback;
};
REGISTER(Popup_Select_Weapon)

void PickWeapons(int targetMaterialParentID, int64_t targetCount, PickedWeapons picked) {
  GameManager::Get().ShowPopup<Popup_Select_Weapon>()->Initialize(targetMaterialParentID, targetCount,
                                                                  std::move(picked));
}
