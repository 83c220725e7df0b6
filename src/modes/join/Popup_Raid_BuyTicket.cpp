// More tickets for rubies, a few a day.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "items/cells/Cell_Item.h"
#include "modes/join/JoinRules.h"
#include "shell/Ask.h"
#include "ui/controls/Stepper.h"

class Popup_Raid_BuyTicket : public UIPopup {
  FIELDS(UIPopup, cellTicket, txtDesc, count, txtPrice, btOK)
  ACTIONS(OnBuy, Refresh)
 public:
  void Initialize(const ResourceItem& ticket, OwnedCall<bool> done) {
    resTicket = &ticket;
    callback = std::move(done);
    if (GetTicketLimit(ticket).most != 1) return;
    ConfirmTicketPurchase(ticket, 1, callback);
    Hide();
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceItem* ticket = ResourceItem::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
    ticket ? Initialize(*ticket, {}) : Hide();
  }

  void Refresh() override {
    if (!resTicket) return Hide();
    const auto [left, most] = GetTicketLimit(*resTicket);
    cellTicket->Refresh(resTicket);
    txtDesc->SetText(most < 1 ? L("Popup_Raid_BuyTicket_Desc", resTicket->name)
                              : L("Popup_Raid_BuyTicket_Desc2", resTicket->name, left, most));
    count->SetRange(std::min(left, 1), left);
    txtPrice->SetText(Utility::ToMoneyNum(int64_t(resTicket->cashPrice) * count->Value()));
    btOK->SetInteractable(left > 0 && !IsAsking(this));
  }

 private:
  void OnBuy() {
    Buy(this, resTicket->id, count->Value(), [this](bool hasBought) {
      callback(hasBought);
      Hide();
    });
  }

  Ref<Cell_Item> cellTicket;
  Ref<Label> txtDesc, txtPrice;
  Ref<Stepper> count;
  Ref<AnimatedButton> btOK;

  const ResourceItem* resTicket = nullptr;
  OwnedCall<bool> callback;
};
REGISTER(Popup_Raid_BuyTicket)

void ShowTicketPurchase(const ResourceItem& ticket, OwnedCall<bool> done) {
  GameManager::Get().ShowPopup<Popup_Raid_BuyTicket>()->Initialize(ticket, std::move(done));
}

void ConfirmTicketPurchase(const ResourceItem& ticket, int count, OwnedCall<bool> done, bool isSkip) {
  const int rubies = ticket.cashPrice < 0 ? -1 : Saturate<int>(int64_t(ticket.cashPrice) * count);
  const auto [left, most] = GetTicketLimit(ticket);
  const std::string text = L(isSkip ? "Raid_Skip_BuyTicket" : "Raid_BuyTicket", rubies, left, most);
  auto answered = [ticket = &ticket, count, done](int answer) {
    if (answer == UIPopup::OK) Buy(nullptr, ticket->id, count, done);
  };
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_BUY_NO, text, answered, ticket.price * count, rubies);
}
