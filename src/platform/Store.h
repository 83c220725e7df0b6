#pragma once
#include <functional>
#include <string>
#include <vector>

struct StoreProduct {
  std::string id;
  std::string name;  // for the player
  bool isSubscription = false;
  int realPrice = 0;  // see core/RealPrice.h: for a store without a price list of its own
  bool operator==(const StoreProduct&) const = default;
};

struct StoreOffer {
  std::string productID;
  std::string priceText;  // in the player's own money and way of writing
  double price = 0;
  std::string currency;  // "KRW"
  bool isAvailable = true;
};

struct Purchase {
  std::string productID, transactionID;
  std::string receipt;  // for the server, which alone can tell whether it is true
  std::string orderID;  // as it was given to Buy; "" for what was bought on another device
};

struct StoreEvents {
  std::function<void(const std::string& error)> started;  // "" when products can be bought now
  std::function<void(const Purchase&)> completed;
  std::function<void(const std::string& orderID, const std::string& reason)> failed;  // or the player went back
};

// Sells for real money. A phone's form asks the billing service of its shop for applications; on a desktop a page asks
// whether to buy, and the receipt is a text that local servers take.
class Store {
 public:
  virtual ~Store() = default;
  virtual void Start(std::vector<StoreProduct> products, StoreEvents events) = 0;
  virtual const StoreOffer* Find(const std::string& productID) const = 0;  // nullptr: unknown, or not started yet
  // Ends in one of the events; days later when the payment is held back. The order's id goes with the payment.
  virtual void Buy(const std::string& productID, const std::string& orderID) = 0;
  // The server has given the player what they paid for. Until then the purchase is not lost: `completed` tells it again
  // after each Start.
  virtual void Confirm(const std::string& transactionID) = 0;
  // Looks for what the player bought on other devices; what is found is told by `completed`.
  virtual void Restore(std::function<void(bool succeeded)> done) = 0;
};
