#pragma once
// Buying for real money. The store takes the money, the world server checks its receipt and gives the goods.
//
//   PurchaseManager::RequestPurchase(&offer, choice);
//
// Each request ends in PURCHASE_COMPLETED or PURCHASE_CANCELLED; BUY_ITEM_SUCCESS follows when the goods are there.
// What was ordered is on the disk before the store is asked, and the store hears that a purchase is settled only when
// the server has given the goods or knows the receipt to be false. So the game may end at any moment, and the store may
// hold a payment back for days: after the next login the receipt is sent again.
#include <set>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Fields.h"
#include "platform/Store.h"

struct ResourceItem;

class PurchaseManager : public Component {
  FIELDS(Component)
 public:
  static PurchaseManager& Get();
  void Init();  // whenever the tables are loaded; does nothing unless they have other products

  static const StoreOffer* GetProduct(const ResourceItem* offer);  // null until the store is ready
  static void RequestPurchase(const ResourceItem* offer, int selectedItemIndex = 0);
  void Restore();       // for the settings; a toast tells how it went
  void SendReceipts();  // those of the player who is signed in

  struct Order {
    std::string id;  // of the purchase's transaction when it began on another device
    int itemID = 0, choice = 0;
    int64_t playerID = 0;    // 0: whoever signs in
    bool isRefused = false;  // the server did not take its receipt, but may yet
  };

 private:
  std::string NewOrderID() const;
  void HandleCompleted(const Purchase& purchase);
  void HandleFailed(const std::string& orderID, const std::string& reason);
  const Order* OrderOf(const Purchase& purchase);
  const Order* OwnOrderOf(const Purchase& purchase);  // null for another player's
  bool IsPaidFor(const std::string& productID);       // and the server has not answered yet
  void Send(const Purchase& purchase, const Order& order);
  void Keep(const Purchase& purchase);
  void Settle(const Purchase& purchase);
  void Forget(const std::string& orderID);
  bool Save() const;  // false when the disk refuses it

  bool inited = false, isReady = false;
  std::vector<StoreProduct> listed;  // as the store has them
  std::vector<Order> orders;
  std::vector<Purchase> unsettled;
  std::set<std::string> underWay;  // transactions
};
