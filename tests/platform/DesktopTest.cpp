/*
 * Checks the desktop's store, in which a purchase is answered on a page on the canvas. A purchase
 * has to survive the end of the program until the game confirms it, which the tests try by opening
 * one store after another.
 */
#include "PlatformTest.h"
#include "engine/stage/Stage.h"
#include "platform/desktop/Forms.h"
#include "platform/desktop/ServicePage.h"

namespace {

struct StoreTest : PlatformTest {
  // A new store stands for a new start of the program. Its purchases go to a static list, which
  // outlives the stores, so the counts below add up.
  static std::unique_ptr<Store> Open() {
    std::unique_ptr<Store> store = MakeStore();
    store->Start({{.id = "gems", .realPrice = 50}},
                 {.started = [](auto&) {},
                  .completed = [](const Purchase& purchase) { completed.push_back(purchase); },
                  .failed = [](auto&, const std::string& reason) { told.push_back(reason); }});
    return store;
  }
  static void Answer(int choice) { AlwaysCanvas()->GetInChildren<ServicePage>()->Choose(choice); }

  static inline std::vector<Purchase> completed;
};

}  // namespace

TEST_F(StoreTest, PurchaseIsToldAgainUntilItIsConfirmed) {
  std::unique_ptr<Store> store = Open();
  EXPECT_EQ(store->Find("gems")->priceText, "$4.99");
  store->Buy("gems", "order");
  Answer(1);
  ASSERT_EQ(completed.size(), 1);

  // The unconfirmed purchase is told again with the same receipt, which makes two entries.
  store = Open();
  ASSERT_EQ(completed.size(), 2);
  EXPECT_EQ(completed[1].receipt, completed[0].receipt);
  EXPECT_EQ(completed[1].orderID, "order");

  store->Confirm(completed[0].transactionID);
  // Once confirmed it stays silent, and the count remains 2.
  store = Open();
  EXPECT_EQ(completed.size(), 2);
}

TEST_F(StoreTest, EveryRefusalIsTold) {
  std::unique_ptr<Store> store = Open();
  store->Buy("unknown", "");
  EXPECT_EQ(Told(), Lines({"ProductUnavailable"}));
}
