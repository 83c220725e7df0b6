#pragma once
// What other features use of the shop. Its screens open by link:
//
//   Popup_Shop   Popup_Shop:-2 (rubies)   Popup_Shop:ITEM (where that is sold)   Popup_Shop:AVATAR   Popup_Shop:PREMIUM
//   Popup_RecommendShopItem:ITEM[,ACHIEVEMENT]   Popup_SeasonPass[:TAB]   Popup_GamePass:PASS[:PASS...][;TAB]
//   Popup_LevelPackage_Promotion:ITEM   Popup_DailyRewardsPackage_Promotion:ITEM   Popup_Gacha[:TAB]
#include <functional>

#include "engine/object/OwnedCall.h"
#include "features/shop/offers/OfferRules.h"

class Component;

class Node;

// Fills an <OfferCell/> or <OfferBanner/>, and lets a tap on it ask and buy. False when it cannot be bought now;
// without a cell it only says that.
//
//   RefreshItemCell(&cell, {&row}, [this] { Refresh(); });   // called after each answer to a purchase
//
// A cell of your own needs an AnimatedButton on its root, and gets those parts filled that it names as they do.
bool RefreshItemCell(Node* cell, const Offer& offer, std::function<void()> resultAction = {});
void BuyOffer(Component* asker, const Offer& offer, std::function<void()> resultAction = {});  // what that tap does

// These only ask. The first answers with UIPopup::OK and the chosen line of a SELECTION_SET, or with NO; the second
// with a quantity for each tap, and stays open.
void ConfirmPurchase(const Offer& offer, OwnedCall<int, int> answered);
void ConfirmQuantity(const ResourceItem& row, OwnedCall<int> chosen);

// Shows an advert. `earned` is called once the player stands in a field again: behind a long one the connection may
// end, and then every screen is made anew, also the one that asked. `ended` is called with it, or when there was no
// advert to show.
void WatchAdvert(std::function<void()> earned, std::function<void()> ended = {});

// A code that the player has typed.
class Coupon {
 public:
  explicit Coupon(std::string code);
  int Status() const;  // 0 when the server is to be asked
  void UseCoupon() const;

 private:
  std::string code;
  const ResourceItem* resItem = nullptr;  // null for a code that only the server knows
};
