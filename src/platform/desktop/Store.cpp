/*
 * Plays a shop on the desktop: offers come from the products given to Start, a page asks before
 * each purchase, and what is bought stays in purchases.json until Confirm. Start must come first,
 * as it sets the events and fills the offers that Find and Buy use. Complete saves a purchase
 * before telling it, so one that is not confirmed is told again by the next Start or Restore,
 * unless Start finds that it is paid back.
 */
#include <map>
#include <nlohmann/json.hpp>

#include "core/Clock.h"
#include "core/Localization.h"
#include "core/RealPrice.h"
#include "engine/storage/SafeFile.h"
#include "engine/storage/UserFolder.h"
#include "platform/desktop/Forms.h"
#include "platform/desktop/ServicePage.h"

using nlohmann::json;

// Fields that the file lacks keep their defaults instead of throwing.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Purchase, productID, transactionID, receipt, orderID)

namespace {

// The money goes back when nobody has confirmed that the goods are there.
bool IsPaidBack(const Purchase& purchase) {
  constexpr double patience = 3 * 86400;  // seconds
  // A receipt that cannot be parsed gives a value that is no object, not an exception, and its
  // purchase is kept. One without paidAt counts as paid just now. A purchase paid at second
  // 1,000,000 is dropped by a Start after second 1,259,200.
  const json receipt = json::parse(purchase.receipt, nullptr, false);
  return receipt.is_object() && receipt.value("paidAt", worldClock.ServerTime()) < worldClock.ServerTime() - patience;
}

class DesktopStore : public Store {
 public:
  void Start(std::vector<StoreProduct> products, StoreEvents listener) override {
    events = std::move(listener);
    for (const StoreProduct& product : products) {
      const RealPrice price = RealPrice::Of(product.realPrice);
      offers[product.id] = {product.id, price.text, price.amount, price.currency};
      names[product.id] = product.name;
    }
    Unconfirmed().Read([this](const std::string& bytes) { purchases = json::parse(bytes); });
    if (std::erase_if(purchases, IsPaidBack) > 0) Save();
    events.started("");
    TellPurchases();
  }

  const StoreOffer* Find(const std::string& productID) const override {
    auto found = offers.find(productID);
    return found == offers.end() ? nullptr : &found->second;
  }

  void Buy(const std::string& productID, const std::string& orderID) override {
    const StoreOffer* offer = Find(productID);
    if (!offer) return events.failed(orderID, "ProductUnavailable");
    ServicePage* page = ServicePage::Open("Desktop_Store");
    page->SetText("Question", L("Desktop_Store_Question", names[productID], offer->priceText));
    page->chosen = [=, this](int choice) {
      if (choice == 1)
        Complete(productID, orderID);
      else
        events.failed(orderID, "UserCancelled");
    };
  }

  void Confirm(const std::string& transactionID) override {
    std::erase_if(purchases, [&](const Purchase& one) { return one.transactionID == transactionID; });
    Save();
  }

  void Restore(std::function<void(bool)> done) override {
    TellPurchases();
    done(true);
  }

 private:
  static SafeFile Unconfirmed() { return SafeFile(UserFolder() / "purchases.json"); }
  void Save() const { Unconfirmed().Write(json(purchases).dump(2)); }

  void Complete(const std::string& productID, const std::string& orderID) {
    std::string transaction = NewID();
    json receipt = {{"store", "desktop"},
                    {"product", productID},
                    {"transaction", transaction},
                    {"paidAt", worldClock.ServerTime()}};
    purchases.push_back({productID, transaction, receipt.dump(), orderID});
    Save();
    // Passes a copy, as the listener may call Confirm at once, which erases from the list.
    events.completed(Purchase(purchases.back()));
  }

  void TellPurchases() const {
    // Goes through a copy, because a Confirm from within the event would otherwise change the list
    // under the loop.
    for (const Purchase& purchase : std::vector(purchases)) events.completed(purchase);
  }

  std::map<std::string, StoreOffer> offers;
  std::map<std::string, std::string> names;
  std::vector<Purchase> purchases;  // that are not confirmed
  StoreEvents events;
};

}  // namespace

std::unique_ptr<Store> MakeStore() { return std::make_unique<DesktopStore>(); }
