// Analytics and attribution, as lines that a developer can read.
#include <nlohmann/json.hpp>

#include "platform/desktop/Forms.h"
#include "platform/desktop/Journal.h"

using Json = nlohmann::ordered_json;

namespace {

// The event and its values share one line, as an indent of -1 makes dump write no line breaks.
// Broken UTF-8 is replaced because dump would otherwise throw. Without values the event stands
// alone.
void Write(const char* journal, const std::string& what, const Json& values = {}) {
  constexpr auto replaced = Json::error_handler_t::replace;  // names may hold broken characters
  WriteJournal(journal, values.empty() ? what : what + " " + values.dump(-1, ' ', false, replaced));
}

class DesktopAnalytics : public Analytics {
 public:
  void Log(const std::string& event, const Values& values) override {
    Json json;
    // The visitor gets the held value itself, which so keeps its own JSON type. With no values the
    // Json stays null, which counts as empty in Write.
    for (auto& [name, value] : values) std::visit([&](auto& one) { json[name] = one; }, value);
    Write("analytics", event, json);
  }
  void SetUser(const std::string& id) override { Write("analytics", "the player is " + id); }
};

class DesktopAttribution : public Attribution {
 public:
  void Log(const std::string& event, const Values& values) override {
    Json json;
    for (auto& [name, value] : values) json[name] = value;
    Write("attribution", event, json);
  }
  void LogOrder(const Order& order) override {
    // Each inner pair begins with a text, which makes the whole list an object; the ordered Json
    // keeps its fields in this order.
    Write("attribution", "order completed",
          {{"transaction", order.transactionID},
           {"item", order.itemID},
           {"name", order.itemName},
           {"price", order.price},
           {"currency", order.currency},
           {"total", order.total}});
  }
  void SetUser(const std::string& id, const std::string& name) override {
    Write("attribution", "the player is " + id, {{"name", name}});
  }
};

}  // namespace

std::unique_ptr<Analytics> MakeAnalytics() { return std::make_unique<DesktopAnalytics>(); }
std::unique_ptr<Attribution> MakeAttribution() { return std::make_unique<DesktopAttribution>(); }
