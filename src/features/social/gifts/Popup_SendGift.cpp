// A gift to a clan mate: first which item, then how much of it.
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "engine/controls/Slider.h"
#include "engine/elements/Bar.h"
#include "engine/text/Markup.h"
#include "features/social/gifts/GiftHistory.h"
#include "features/social/players/Players.h"
#include "items/cells/Cell_Item.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Gifts.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"

constexpr float toastSeconds = 2;

class Popup_SendGift : public UIPopup {
  FIELDS(UIPopup, cellItem, txtItemName, txtItemDesc, sliderHaveCounter, sliderCounter, txtSendMinCount,
         txtSendMaxCount, btCountPlus, btCountMinus, txtCount, btOK)
  ACTIONS(OnCount, OnCounterValueChanged)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(const network::TItem& item, PlayerPtr player) {
    dataID = item.data_id();
    target = std::move(player);
  }

  void Refresh() override {
    const ResourceItem* row = target ? ResourceItem::Get(dataID) : nullptr;
    if (!row) return Hide();
    amounts = GiftAmounts::OfMine(*row);
    const int64_t owned = MyPlayer::Get()->GetItemCount(dataID);
    cellItem->Refresh(row);
    txtItemName->SetText(row->name);
    txtItemDesc->SetText(row->desc);
    sliderHaveCounter->Set(Ratio(float(owned), float(amounts.sendMaxCount)));
    sliderHaveCounter->node->Find<Label>("Label")->SetText(L("Popup_SendGift_Owned", owned));
    txtSendMinCount->SetText(std::to_string(amounts.unit));
    txtSendMaxCount->SetText(std::to_string(amounts.sendMaxCount));
    OnCount(0);
  }

  bool IsBusy() const override { return IsAsking(this); }  // what is left to give shrinks with each request

  void OnOK() override {
    Confirm(this, Say("Popup_SendGift_Alert_Send", sendCount), [this] { SendFrom(0, sendCount); });
  }

  void OnCancel() override {
    UIPopup::OnCancel();
    if (target) ShowGiftList(*target);
  }

 private:
  void OnCount(int steps) {
    SetSendCount(sendCount + int64_t(steps) * amounts.unit);
    sliderCounter->SetSilently(Ratio(float(sendCount - amounts.unit), float(amounts.Top() - amounts.unit)));
  }

  void OnCounterValueChanged(float share) {
    SetSendCount(int64_t(double(share) * (amounts.Top() - amounts.unit) + amounts.unit));
  }

  void SetSendCount(int64_t count) {
    sendCount = amounts.Fitted(count);
    txtCount->SetText(std::to_string(sendCount));
    btCountMinus->SetInteractable(sendCount > amounts.unit);
    btCountPlus->SetInteractable(sendCount < amounts.Top());
    btOK->GetInteractor()
        .Update(this, amounts.owned >= std::max(sendCount, amounts.unit),
                [] { GameManager::Get().ShowToast(L("Popup_SendGift_Toast_NotEnoughItem"), toastSeconds); })
        .Apply();
  }

  // A request moves one step, so there are as many as it takes. The player reads how much has really gone.
  void SendFrom(int sent, int wanted) {
    network::SendItem request;
    request.set_item_data_id(dataID);
    request.set_target_player_id(target->id());
    auto done = [=, this](bool hasWorked) {
      int total = hasWorked ? sent + amounts.unit : sent;
      if (hasWorked && total < wanted && IsOpen()) return SendFrom(total, wanted);
      if (total > 0) GameManager::Get().ShowToast(Say("Popup_SendGift_Toast_Success", total), toastSeconds);
      if (hasWorked && IsOpen()) UIPopup::OnOK();
    };
    Ask(this, request, [done](auto&) { done(true); }, {.failed = [done] { done(false); }, .outlives = true});
  }

  std::string Say(const char* key, int count) const {
    const ResourceItem* row = ResourceItem::Get(dataID);
    return L(key, EscapeTags(target->public_().name()), row ? row->name : "", count);
  }

  Ref<Cell_Item> cellItem;
  Ref<Label> txtItemName, txtItemDesc, txtSendMinCount, txtSendMaxCount, txtCount;
  Ref<Bar> sliderHaveCounter;
  Ref<Slider> sliderCounter;
  Ref<AnimatedButton> btCountPlus, btCountMinus, btOK;

  int dataID = 0;
  PlayerPtr target;
  GiftAmounts amounts{};
  int sendCount = 0;
};
REGISTER(Popup_SendGift)

class Popup_SendGift_List : public UIPopup {
  FIELDS(UIPopup, objCellItem, objNoItem)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(PlayerPtr player) { target = std::move(player); }

  void Refresh() override {
    if (!target) return Hide();
    ItemList items;
    std::ranges::copy_if(MyPlayer::Get()->Items(), std::back_inserter(items), [](const ItemPtr& item) {
      return GetData(*item) && GetData(*item)->sendable && GetItemCount(*item) > 0;
    });
    for (auto& [go, index, item] :
         Utility::GetRecycleChildren(objCellItem.Get(), items, {.emptyCell = objNoItem.Get()})) {
      Cell_Item& cell = *go->Get<Cell_Item>();
      int64_t count = GetItemCount(*item);
      cell.Refresh(item).RefreshCountText(count == 1 ? "" : Utility::ToMoneyNum(count));
      cell.bt->SetOnClick(this, [this, chosen = item] { Choose(*chosen); });
    }
  }

 private:
  void Choose(const network::TItem& item) {
    const ResourceItem& row = *GetData(item);
    if (const Verdict may = MaySend(*MyPlayer::Get(), row, worldClock.ServerDateTime());
        may.status == StatusCode::SEND_TOO_MANY_ITEMS)
      return GameManager::Get().ShowToast(TextOf(may), toastSeconds);
    Hide();
    GameManager::Get().ShowPopup<Popup_SendGift>()->Initialize(item, target);
  }

  Ref<Node> objCellItem, objNoItem;
  PlayerPtr target;
};
REGISTER(Popup_SendGift_List)

void ShowGiftList(const network::TPlayer& clanMate) {
  GameManager::Get().ShowPopup<Popup_SendGift_List>()->Initialize(std::make_shared<const network::TPlayer>(clanMate));
}
