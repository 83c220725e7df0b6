#include "core/ItemIDs.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/OptionRules.h"
#include "features/equipment/parts/ItemScreen.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items.pb.h"

// Spends a utility that counts as a re-roll, on the way to choosing an option.
class Popup_Utility_Add_Reroll_Count : public ItemScreen {
  FIELDS(ItemScreen, cellItem, txtDesc, txtLeftCount, cellUtility, txtUtility, btUse)
  ACTIONS(OnUse)
 public:
  void Refresh() override;

  LeftCountText actionGetLeftCount = GetChooseChangeLeftCountString;
  OwnedCall<const ItemPtr&> actionRefresh;

 private:
  void OnUse();

  Ref<Cell_Item> cellItem, cellUtility;
  Ref<Label> txtDesc, txtLeftCount, txtUtility;
  Ref<AnimatedButton> btUse;
  bool isAsking = false;
};
REGISTER(Popup_Utility_Add_Reroll_Count)

void ShowAddRerollCount(const ItemPtr& item, LeftCountText leftCountText, OwnedCall<const ItemPtr&> refresh) {
  auto screen = GameManager::Get().ShowPopup<Popup_Utility_Add_Reroll_Count>();
  screen->Hold(item);
  screen->actionGetLeftCount = std::move(leftCountText);
  screen->actionRefresh = std::move(refresh);
}

void Popup_Utility_Add_Reroll_Count::Refresh() {
  const bool isForSale = resItem->addRerollCost != INT_MAX;
  cellItem->Refresh(resItem);
  txtDesc->SetText(L("Popup_Utility_Add_Reroll_Count_Desc", resItem->name));
  txtLeftCount->SetText(actionGetLeftCount(*titem, "cf4e00"));
  const ItemCost cost(ItemIDs::UTILITY_ADD_REROLL_COUNT, resItem->addRerollCost);
  cellUtility->Refresh(ResourceItem::Get(cost.dataID));
  txtUtility->SetText(isForSale ? ToHaveNeedText(cost.Have(), cost.need) : Utility::ToMoneyNum(cost.Have()));
  btUse->GetInteractor()
      .Update(cost.IsEnough(), "Popup_Utility_Add_Reroll_Count_Toast_NoItem")
      .Update(GetRerollsLeft(*titem) > 0, "Popup_Utility_Add_Reroll_Count_Toast_OptionChoosable")
      .Update(isForSale, "Popup_Utility_Add_Reroll_Count_Toast_NoAddRerollCount")
      .Apply();
}

void Popup_Utility_Add_Reroll_Count::OnUse() {
  if (std::exchange(isAsking, true)) return;
  network::UseCashItem request;
  request.set_item_data_id(ItemIDs::UTILITY_ADD_REROLL_COUNT);
  request.set_target_item_id(titem->id());
  request.set_cnt(resItem->addRerollCost);
  auto reply = [this](const network::UseCashItem::Result& result) {
    isAsking = false;
    if (!GameManager::Get().HandleCommonStatus(result)) return;
    Reread();
    actionRefresh(titem);
    if (Alive()) Refresh();
  };
  auto failed = [this](int status) {
    isAsking = false;
    clientHooks.showFailure(status);
  };
  SendPacket(request, reply, {.failed = failed});
}
