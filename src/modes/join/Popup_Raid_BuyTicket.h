#pragma once
// Tickets for rubies, a few a day.
//
//   GameManager::Get().ShowPopup<Popup_Raid_BuyTicket>()->Initialize(ticket);     how many?
//   Popup_Raid_BuyTicket::Show(ticket, {this, [this](bool hasBought) { ... }});   only asks
//
// A callback hears whether the tickets came, and nothing when the player declines.
#include "engine/object/OwnedCall.h"
#include "items/cells/Cell_Item.h"
#include "ui/UIPopup.h"
#include "ui/controls/Stepper.h"

class Popup_Raid_BuyTicket : public UIPopup {
  FIELDS(UIPopup, cellTicket, txtDesc, count, txtPrice, btOK)
  ACTIONS(OnBuy, Refresh)
 public:
  static int GetLimitLeft(const ResourceItem& resItem);  // purchases, today
  static bool Buyable(const ResourceItem& resItem) { return GetLimitLeft(resItem) > 0; }
  static void Show(const ResourceItem& resItem, OwnedCall<bool> callback = {}, int count = 1, bool isSkip = false);

  void Initialize(const ResourceItem& resTicket, OwnedCall<bool> callback = {});
  void Initialize(int id, OwnedCall<bool> callback = {});  // closes for an unknown one
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Refresh() override;

 private:
  void OnBuy();

  Ref<Cell_Item> cellTicket;
  Ref<Label> txtDesc, txtPrice;
  Ref<Stepper> count;
  Ref<AnimatedButton> btOK;

  const ResourceItem* resTicket = nullptr;
  OwnedCall<bool> callback;
};
