/*
 * Offers to spend UTILITY_ADD_REROLL_COUNT on one piece of equipment. Initialize keeps the piece's
 * id and two callbacks; Draw takes the price from the piece's row and lets MayAddReroll decide
 * whether the button works. OnUse sends the request, and its reply passes the piece on to
 * actionRefresh.
 */
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/OptionRules.h"
#include "items/ItemScreen.h"
#include "items/cells/Cell_Cost.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"

// Spends a utility that counts as a re-roll, on the way to choosing an option.
class Popup_Utility_Add_Reroll_Count : public ItemScreen {
  FIELDS(ItemScreen, cellItem, txtDesc, txtLeftCount, cellUtility, txtUtility, btUse)
  ACTIONS(OnUse)
 public:
  void Initialize(const ItemPtr& item, LeftCountText getLeftCount, OwnedCall<const ItemPtr&> refresh) {
    itemID = item->id();
    actionGetLeftCount = std::move(getLeftCount);
    actionRefresh = std::move(refresh);
  }

 private:
  void Draw() override {
    // INT_MAX in the row means that there is no price, and the text then leaves it out: a count of
    // 3 with a price of 5 reads "3/5", with INT_MAX just "3".
    const bool isForSale = Row().addRerollCost != INT_MAX;
    cellItem->Refresh(&Row());
    txtDesc->SetText(L("Popup_Utility_Add_Reroll_Count_Desc", Row().name));
    txtLeftCount->SetText(actionGetLeftCount(*Item(), "cf4e00"));
    const Utility::MaterialInfo cost(ItemIDs::UTILITY_ADD_REROLL_COUNT, Row().addRerollCost);
    cellUtility->Refresh(cost.resMaterial);
    txtUtility->SetText(std::to_string(cost.Count()) + (isForSale ? Utility::SFormat("/{0}", cost.requiredCount) : ""));
    // One verdict decides both whether the button works and what its toast says, so the two can't
    // disagree.
    const Verdict verdict = MayAddReroll(*MyPlayer::Get(), *Item());
    btUse->GetInteractor()
        .Update(this, bool(verdict), [text = TextOf(verdict)] { GameManager::Get().ShowToast(text, 2); })
        .Apply();
  }

  void OnUse() {
    network::UseCashItem request;
    request.set_item_data_id(ItemIDs::UTILITY_ADD_REROLL_COUNT);
    request.set_target_item_id(Item()->id());
    request.set_cnt(Row().addRerollCost);
    // Item() is called when the reply arrives, not when the request is sent.
    Ask(this, request, [this](auto&) { actionRefresh(Item()); }, {.withLoading = false});
  }

  Ref<Cell_Item> cellItem, cellUtility;
  Ref<Label> txtDesc, txtLeftCount, txtUtility;
  Ref<AnimatedButton> btUse;

  // Draw calls this without a test, so it starts with a usable function instead of an empty one;
  // Initialize replaces it.
  LeftCountText actionGetLeftCount = GetChooseChangeLeftCountString;
  OwnedCall<const ItemPtr&> actionRefresh;
};
REGISTER(Popup_Utility_Add_Reroll_Count)

void ShowAddRerollCount(const ItemPtr& item, LeftCountText getLeftCount, OwnedCall<const ItemPtr&> refresh) {
  GameManager::Get().ShowPopup<Popup_Utility_Add_Reroll_Count>()->Initialize(item, std::move(getLeftCount),
                                                                             std::move(refresh));
}
