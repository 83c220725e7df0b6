/*
 * Sells tickets for rubies, either through a plain question with a fixed count or through a popup
 * with a stepper. Both ways end in Buy, which reports to the callback. The popup hands over to the
 * question when only one ticket a day is allowed, as there is nothing to choose then.
 */
#include "modes/join/Popup_Raid_BuyTicket.h"

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ResourceItem.h"
#include "rules/Offers.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(Popup_Raid_BuyTicket)

int Popup_Raid_BuyTicket::GetLimitLeft(const ResourceItem& resItem) {
  return PurchasesToday(*MyPlayer::Get(), resItem, worldClock.ServerDateTime()).left;
}

void Popup_Raid_BuyTicket::Show(const ResourceItem& resItem, OwnedCall<bool> callback, int count, bool isSkip) {
  // Multiplied in 64 bits and then clamped, so a large count can't wrap around: 300 rubies times 3
  // gives 900. Any negative price becomes -1, whatever the count.
  const int rubies = resItem.cashPrice < 0 ? -1 : Saturate<int>(int64_t(resItem.cashPrice) * count);
  const std::string text =
      L(isSkip ? "Raid_Skip_BuyTicket" : "Raid_BuyTicket", rubies, GetLimitLeft(resItem), resItem.dailyLimit);
  // Keeps the id and its own copy of the callback, since the answer comes after this method has
  // returned.
  auto answered = [id = resItem.id, count, callback](int answer) {
    if (answer == UIPopup::OK) Buy(nullptr, id, count, callback);
  };
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_BUY_NO, text, answered,
                               {.price = resItem.price * count, .cashPrice = rubies});
}

void Popup_Raid_BuyTicket::Initialize(const ResourceItem& ticket, OwnedCall<bool> done) {
  resTicket = &ticket;
  callback = std::move(done);
  if (ticket.dailyLimit != 1) return;
  Show(ticket, callback);
  Hide();
}

void Popup_Raid_BuyTicket::Initialize(int id, OwnedCall<bool> done) {
  const ResourceItem* ticket = ResourceItem::Get(id);
  ticket ? Initialize(*ticket, std::move(done)) : Hide();
}

void Popup_Raid_BuyTicket::InitializeUsingToken(const std::vector<std::string>& tokens) {
  // A token that is absent or no number becomes id 0, which closes the popup unless a ticket has
  // that id.
  Initialize(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
}

void Popup_Raid_BuyTicket::Refresh() {
  if (!resTicket) return Hide();
  const int left = GetLimitLeft(*resTicket);
  cellTicket->Refresh(resTicket);
  txtDesc->SetText(resTicket->dailyLimit < 1
                       ? L("Popup_Raid_BuyTicket_Desc", resTicket->name)
                       : L("Popup_Raid_BuyTicket_Desc2", resTicket->name, left, resTicket->dailyLimit));
  // Sold out gives the range 0 to 0, otherwise it starts at 1. The price below depends on the
  // value within this range.
  count->SetRange(std::min(left, 1), left);
  txtPrice->SetText(Utility::ToMoneyNum(int64_t(resTicket->cashPrice) * count->Value()));
  btOK->SetInteractable(left > 0 && !IsAsking(this));
}

void Popup_Raid_BuyTicket::OnBuy() {
  const PurchaseOrder order{.offerID = resTicket->id, .count = count->Value(), .lost = [] {}};  // then it stays open
  Buy(this, order, [this](bool hasBought) {
    // Told of success and failure alike, before the popup closes.
    callback(hasBought);
    Hide();
  });
}
