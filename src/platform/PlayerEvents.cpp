// What players do, told to analytics and attribution.
#include <cmath>

#include "core/Parse.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

static Analytics::Value Typed(const std::string& text) {
  if (auto number = Utility::TryParse<int64_t>(text)) return *number;
  std::string digits = text;
  std::erase(digits, ',');  // between thousands
  auto number = Utility::TryParse<double>(digits);
  return number && std::isfinite(*number) ? Analytics::Value(*number) : text;
}

// What fails is told in the log only.
static void Try(const char* operation, const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& error) {
    LogError("PlatformManager.{} failed: {}", operation, error.what());
  }
}

void PlatformManager::LogEvent(const std::string& event, std::initializer_list<EventValue> values) {
  Analytics::Values typed;
  Attribution::Values texts;
  for (const EventValue& one : values) {
    std::string text = one.value.ToText();
    typed.emplace_back(one.name, Typed(text));
    texts.emplace_back(one.name, text);
  }
  Try("LogEvent", [&] {
    Platform().analytics->Log(event, typed);
    if (!texts.empty()) Platform().attribution->Log(event, texts);
  });
}

void PlatformManager::LogBuyItem(const Purchase& purchase, int itemID, const std::string& itemName, int realPrice) {
  Try("LogBuyItem", [&] {
    Order order{.transactionID = purchase.transactionID, .itemID = std::to_string(itemID), .itemName = itemName};
    order.total = realPrice;
    if (const StoreOffer* offer = Platform().store->Find(purchase.productID)) {
      order.currency = offer->currency;
      order.price = offer->price;
    }
    Platform().attribution->LogOrder(order);
  });
}

void PlatformManager::SetUser(int64_t playerID, const std::string& name) {
  std::string id = std::to_string(playerID);
  Guard("PlatformManager", "SetUser", [&] {
    Platform().analytics->SetUser(id);
    Platform().attribution->SetUser(id, name);
    Platform().crashReports->SetUser(id, name);
  });
}
