// Weapons are given up for materials: copies of one, all divine ones, or with a special item all of the highest grade.
#include "core/Colors.h"
#include "core/NumberTexts.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "features/weapons/WeaponScreen.h"
#include "items/cells/Cell_Card.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/Stepper.h"
#include "ui/lists/GameObjectGenerator.h"

static void Add(ItemAmounts& amounts, const AddItemGroup& group, int64_t times) {
  for (const AddItem& line : group.addItems.Values()) amounts.Of(line.id) += line.count * times;
}

static void ShowAmounts(GameObjectGenerator& table, ItemAmounts amounts, bool isPlain = false) {
  std::erase_if(amounts, [](auto& amount) { return !ResourceItem::Get(amount.first); });
  table.Initialize(amounts, [&](const std::pair<int, int64_t>& amount, Node& row) {
    row.Get<Cell_Item>()->Refresh(ResourceItem::Get(amount.first));
    row.Find<Label>("Value")->SetText(isPlain ? std::to_string(amount.second) : Utility::ToMoneyNum(amount.second));
    if (Node* line = row.Find("Line")) line->SetActive(&amount != &amounts.back());
  });
}

class Popup_DecomposeWeapon : public WeaponScreen {
  FIELDS(WeaponScreen, cell, txtDecomposeCount, count, tableResult, btDecompose)
  ACTIONS(Redraw, OnDecompose)
 public:
  void Started() override {
    count->SetSilently(GetWeapon(int(subjectID))->count());
    WeaponScreen::Started();
  }

  void Refresh() override {
    const ItemPtr weapon = GetWeapon(int(subjectID));
    if (!IsOwned(*weapon) || !GetData(*weapon)) return Hide();
    const bool isEnough = weapon->count() >= count->Value();
    cell->Refresh(weapon, {});
    txtDecomposeCount->SetText(L("Popup_DecomposeWeapon_Decompose_F", count->Value()));
    txtDecomposeCount->color = isEnough ? Color() : NamedColor("red");
    btDecompose->SetInteractable(isEnough);
    ItemAmounts rewards;
    if (const AddItemGroup* group = GetDecomposeAddItemGroup(*weapon)) Add(rewards, *group, count->Value());
    ShowAmounts(*tableResult, rewards);
  }

 private:
  void OnDecompose() {
    network::DecomposeItem request;
    request.set_item_id(cell->titem->id());
    request.set_cnt(count->Value());
    auto done = [this](auto& result) {
      if (result.add_items().empty()) return;
      PlayFX("getReward");
      ShowReceived(result.add_items());
      Hide();
    };
    Confirm(this, L("Popup_DecomposeWeapon_DecomposeAlert", cell->resItem->name, request.cnt()),
            [=, this] { Ask(this, request, done); });
  }

  Ref<Cell_Card> cell;
  Ref<Label> txtDecomposeCount;
  Ref<Stepper> count;
  Ref<GameObjectGenerator> tableResult;
  Ref<AnimatedButton> btDecompose;
};
REGISTER(Popup_DecomposeWeapon)

class Popup_WeaponAutoDecompose : public WeaponScreen {
  FIELDS(WeaponScreen, weaponCellGenerator, rewardTable)
  ACTIONS(OnDecompose)
 public:
  void Refresh() override {
    weapons = MyPlayer::Get()->GetItemsByType(ItemType::WEAPON);
    std::erase_if(weapons,
                  [](auto& weapon) { return GetData(*weapon)->grade != decomposeGrade || weapon->count() < 1; });
    if (weapons.empty()) {
      GameManager::Get().ShowToast(L("Popup_WeaponAutoDecompose_Toast_NoDivineWeapon"));
      return OnCancel();
    }
    ItemAmounts rewards;
    weaponCellGenerator->Initialize(weapons, [&](const ItemPtr& weapon, Node& cell) {
      cell.GetInChildren<Cell_Card>()->Refresh(weapon, {.interactable = false});
      cell.Find<Label>("Copies")->SetText(std::to_string(weapon->count()));
      for (const AddItemGroup& group : GetData(*weapon)->decomposeAddItemGroups) Add(rewards, group, weapon->count());
    });
    ShowAmounts(*rewardTable, rewards, true);
  }

  bool IsBusy() const override { return IsAsking(this); }  // it shows what is given up until that has gone

 private:
  void OnDecompose() {
    network::DecomposeItem request;
    for (const ItemPtr& weapon : weapons) request.add_item_ids(weapon->id());
    auto done = [this](auto& result) {
      ShowReceived(result.add_items(), {.title = L("Popup_WeaponAutoDecompose_GotItems")});
      if (IsOpen()) OnCancel();
    };
    Ask(this, request, done, {.withLoading = false, .outlives = true});
  }

  Ref<GameObjectGenerator> weaponCellGenerator, rewardTable;

  ItemList weapons;
};
REGISTER(Popup_WeaponAutoDecompose)

class Popup_ResetAwaken : public WeaponScreen {
  FIELDS(WeaponScreen, cell, table)
  ACTIONS(OnReset)
 public:
  void Refresh() override {
    const ItemPtr& utility = MyPlayer::Get()->GetItem(subjectID);
    const ResourceItem* row = utility ? GetData(*utility) : nullptr;
    if (!row || !row->ContainsTag(Tag::UTILITY_RESET_WEAPONS)) return Hide();
    cell->Refresh(row);
    ItemAmounts returns =
        GetResetReturns(*row, [](int dataID) -> auto& { return *MyPlayer::Get()->GetOrCreateItem(dataID); });
    std::erase_if(returns, [](auto& amount) { return !ResourceItem::Get(amount.first); });
    table->Initialize(returns, [this](const std::pair<int, int64_t>& amount, Cell_Item& item) {
      const ResourceItem* kind = ResourceItem::Get(amount.first);
      item.Refresh(kind).RefreshCountText(Utility::ToMoneyNum(amount.second));
      item.bt->SetOnClick(this, [kind] { Popup_ItemTooltip::Show(kind->name, kind->desc); });
    });
  }

  bool IsBusy() const override { return IsAsking(this); }  // the same

 private:
  void OnReset() {
    network::UseCashItem request;
    request.set_item_id(subjectID);
    auto done = [this](auto& result) {
      ShowReceived(result.add_items());
      Hide();
    };
    Confirm(this, L("Popup_ResetAwaken_Confirm"),
            [=, this] { Ask(this, request, done, {.withLoading = false, .skipRefreshEdge = true}); });
  }

  Ref<Cell_Item> cell;
  Ref<GameObjectGenerator> table;
};
REGISTER(Popup_ResetAwaken)
