#include "features/shop/PurchaseManager.h"

#include <nlohmann/json.hpp>

#include "core/Config.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/storage/SafeFile.h"
#include "engine/storage/UserFolder.h"
#include "features/shop/Shop.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/items/making.pb.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "prefs/GameSettings.h"
#include "rules/Offers.h"
#include "shell/AfterLogin.h"
#include "shell/GameManager.h"
#include "shell/TablesLoaded.h"
#include "shell/player/MyPlayer.h"
#include "world/OnceInField.h"

REGISTER(PurchaseManager)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PurchaseManager::Order, id, itemID, choice, playerID, isRefused)

namespace {

SafeFile OrderFile() { return SafeFile(UserFolder() / "orders.json"); }

bool IsInStore(const ResourceItem* offer) { return offer->realPrice > 0 && !offer->GetMarketID().empty(); }

std::vector<StoreProduct> ListProducts() {
  std::vector<StoreProduct> products;
  for (const ResourceItem* offer : ResourceManager::Get().Items() | std::views::filter(IsInStore)) {
    if (std::ranges::count(products, offer->GetMarketID(), &StoreProduct::id) == 0)
      products.push_back({offer->GetMarketID(), offer->name, offer->ContainsTag(Tag::SUBSCRIPTION), offer->realPrice});
  }
  return products;
}

const std::string& OrderIDOf(const Purchase& purchase) {
  return purchase.orderID.empty() ? purchase.transactionID : purchase.orderID;
}

// The goods are there, or the receipt is a false one. Whatever else is in the way may pass, and the money is paid.
bool IsSettledBy(int status) {
  return StatusCode::IsSuccess(status) || status == StatusCode::ITEM_HAS_ALREADY_BEEN_SOLD ||
         status == StatusCode::FORBIDDEN;
}

// Whoever has asked waits for it.
void Cancel() { gameEvents.DispatchEvent(GameEventType::PURCHASE_CANCELLED); }

void Refuse(std::string_view reason) {
  GameManager::Get().ShowToast(reason);
  Cancel();
}

void Report(const Purchase& purchase, int itemID) {
  if (Utility::IsDebugMode()) return;
  PlatformManager::LogEvent("Buy_Cash_Item", {{"Item_Id", itemID}});
  if (const ResourceItem* offer = ResourceItem::Get(itemID))
    PlatformManager::LogBuyItem(purchase, itemID, offer->name, offer->realPrice);
}

const bool isFilled = tablesLoaded.Fill([] { PurchaseManager::Get().Init(); });

const AfterLogin sendReceipts([] {
  PurchaseManager::Get().Init();
  OnceInField([] { PurchaseManager::Get().SendReceipts(); });
});

}  // namespace

PurchaseManager& PurchaseManager::Get() {
  static Ref<PurchaseManager> instance;
  if (!instance) instance = Always()->Add("[PurchaseManager]")->Add<PurchaseManager>();
  return *instance;
}

void PurchaseManager::Init() {
  std::vector<StoreProduct> products = ListProducts();
  const bool isFirst = !std::exchange(inited, true);
  if (std::exchange(listed, products) == products && !isFirst) return;
  if (isFirst)
    OrderFile().Read(
        [this](const std::string& bytes) { orders = nlohmann::json::parse(bytes).get<std::vector<Order>>(); });
  if (products.empty()) LogError("No products found!");
  StoreEvents events;
  events.started = [](const std::string& error) {
    Get().isReady = error.empty();
    if (error.empty()) Get().unsettled.clear();  // the store tells them again, but for what it has paid back
    error.empty() ? LogInfo("The store has started") : LogWarning("The store has not started: {}", error);
  };
  events.completed = [](const Purchase& purchase) { Get().HandleCompleted(purchase); };
  events.failed = [](const std::string& orderID, const std::string& reason) { Get().HandleFailed(orderID, reason); };
  Guard("PurchaseManager", "the store's start", [&] { Platform().store->Start(std::move(products), events); });
  LogInfo("PurchaseManager Initialized");
}

const StoreOffer* PurchaseManager::GetProduct(const ResourceItem* offer) {
  return offer && IsInStore(offer) && Get().isReady ? Platform().store->Find(offer->GetMarketID()) : nullptr;
}

void PurchaseManager::RequestPurchase(const ResourceItem* offer, int selectedItemIndex) {
  if (!offer) return;
  const StoreOffer* product = GetProduct(offer);
  if (!Get().isReady || !MyPlayer::Get()) return Cancel();
  if (!product || !product->isAvailable) {
    PlatformManager::LogEvent("PurchaseManager.RequestPurchase:Failed", {{"Product", offer->id}});
    LogInfo("BuyProductID: FAIL. Not purchasing product, either is not found or is not available for purchase");
    return Cancel();
  }
  PurchaseManager& self = Get();
  if (self.IsPaidFor(offer->GetMarketID())) {
    self.SendReceipts();
    return Refuse(L("Purchase_PaidFor"));
  }
  const Verdict verdict = MayBuy(*MyPlayer::Get(), *offer, worldClock.ServerDateTime());
  if (!offer->buyable || !verdict) return Refuse(TextOf(verdict ? Verdict{StatusCode::NOT_BUYABLE} : verdict));
  self.orders.push_back({self.NewOrderID(), offer->id, selectedItemIndex, MyPlayer::Get()->ID()});
  if (!self.Save()) {
    self.orders.pop_back();
    return Refuse(L("Purchase_NoRoom"));
  }
  LogInfo("Purchasing product asychronously: '{}'", offer->GetMarketID());
  Platform().store->Buy(offer->GetMarketID(), std::string(self.orders.back().id));
}

std::string PurchaseManager::NewOrderID() const {
  auto number = int64_t(Utility::GetSystemTime() * 1000);
  while (std::ranges::count(orders, std::to_string(number), &Order::id) > 0) number++;
  return std::to_string(number);
}

void PurchaseManager::Restore() {
  Platform().store->Restore([](bool succeeded) { Utility::ToToast(succeeded ? "Restore_Succeed" : "Restore_Failed"); });
}

void PurchaseManager::HandleCompleted(const Purchase& purchase) {
  const Order* order = OrderOf(purchase);
  if (!order) return LogWarning("The store tells of {}, which no item stands for", purchase.productID);
  if (std::ranges::count(unsettled, purchase.transactionID, &Purchase::transactionID) == 0)
    unsettled.push_back(purchase);
  // It signs its buyer in at the title. Others, and who waits for it for days, choose their server there.
  const bool isOfLastPlayer = order->playerID == 0 || order->playerID == gameSettings.prevPlayerID.Get();
  if (isOfLastPlayer && !order->isRefused)
    gameEvents.DispatchEvent(GameEventType::PURCHASE_COMPLETED, purchase, purchase.receipt);
  // What is shown before a scene that is on its way would go with the old one.
  OnceInField([] { Get().SendReceipts(); });
}

void PurchaseManager::HandleFailed(const std::string& orderID, const std::string& reason) {
  auto order = std::ranges::find(orders, orderID, &Order::id);
  const ResourceItem* offer = order == orders.end() ? nullptr : ResourceItem::Get(order->itemID);
  const std::string productID = offer ? offer->GetMarketID() : "";
  Forget(orderID);
  Cancel();
  PlatformManager::LogEvent("PurchaseManager.OnPurchaseFailed",
                            {{"Product", productID}, {"PurchaseFailureReason", reason}});
  LogInfo("{} was not bought: {}", productID, reason);
}

// What was bought on another device has no order here: it is for the first item that the product stands for.
const PurchaseManager::Order* PurchaseManager::OrderOf(const Purchase& purchase) {
  auto order = std::ranges::find(orders, OrderIDOf(purchase), &Order::id);
  if (order != orders.end()) return &*order;
  auto& items = ResourceManager::Get().Items();
  auto item = std::ranges::find(items, purchase.productID, &ResourceItem::GetMarketID);
  if (item == items.end()) return nullptr;
  orders.push_back({.id = OrderIDOf(purchase), .itemID = (*item)->id});
  Save();
  return &orders.back();
}

const PurchaseManager::Order* PurchaseManager::OwnOrderOf(const Purchase& purchase) {
  const Order* order = OrderOf(purchase);
  return order && (order->playerID == 0 || order->playerID == MyPlayer::Get()->ID()) ? order : nullptr;
}

bool PurchaseManager::IsPaidFor(const std::string& productID) {
  return std::ranges::any_of(unsettled, [&](const Purchase& purchase) {
    const Order* order = purchase.productID == productID ? OwnOrderOf(purchase) : nullptr;
    return order && !order->isRefused;
  });
}

// Without a line nothing is queued: the next to sign in may be somebody else.
void PurchaseManager::SendReceipts() {
  if (!MyPlayer::Get() || !WorldClient::Get().logined || !WorldClient::Get().IsConnected()) return;
  for (const Purchase& purchase : std::vector(unsettled)) {
    const Order* order = OwnOrderOf(purchase);
    if (order && underWay.insert(purchase.transactionID).second) Send(purchase, *order);
  }
}

// The scene shows what the reply brings, as for any other purchase.
void PurchaseManager::Send(const Purchase& purchase, const Order& order) {
  network::BuyCashItem request;
  request.set_item_id(order.itemID);
  request.set_param1(order.choice);
  request.set_receipt(purchase.receipt);
  auto reply = [this, purchase, itemID = order.itemID](const network::BuyCashItem::Result& result) {
    underWay.erase(purchase.transactionID);
    if (!IsSettledBy(result.status())) return Keep(purchase);
    Settle(purchase);
    if (StatusCode::IsSuccess(result.status())) Report(purchase, itemID);
  };
  auto failed = [this, purchase](int) {
    underWay.erase(purchase.transactionID);
    Utility::ToToast("Purchase_Kept");
  };
  WorldClient::Get().QueuePacket(
      this, request, reply,
      {.failed = failed, .withLoading = true, .skipRefreshEdge = true, .checkPopupDestroyed = true});
}

// Until the next sign-in. Meanwhile the product can be bought again, and the player is told only once.
void PurchaseManager::Keep(const Purchase& purchase) {
  auto order = std::ranges::find(orders, OrderIDOf(purchase), &Order::id);
  if (order == orders.end() || std::exchange(order->isRefused, true)) return;
  Save();
  Utility::ToToast("Purchase_Kept");
}

void PurchaseManager::Settle(const Purchase& purchase) {
  Platform().store->Confirm(purchase.transactionID);
  std::erase_if(unsettled, [&](const Purchase& one) { return one.transactionID == purchase.transactionID; });
  Forget(OrderIDOf(purchase));
}

void PurchaseManager::Forget(const std::string& orderID) {
  std::erase_if(orders, [&](const Order& order) { return order.id == orderID; });
  Save();
}

bool PurchaseManager::Save() const { return OrderFile().Write(nlohmann::json(orders).dump(2)); }
