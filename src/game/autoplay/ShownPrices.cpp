#include "game/autoplay/ShownPrices.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <optional>
#include <regex>
#include <set>

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/Control.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Steps.h"
#include "net/messages/packet.pb.h"
#include "server/LocalServers.h"
#include "ui/lists/UITableView.h"

namespace {

constexpr std::string_view right = "right", unsold = "unsold";

struct Offer {
  Node* button;
  std::string price;
  const Picture* coin;
};

Node* ButtonOf(const Node& price, const std::vector<Node*>& targets) {
  for (Node* node = price.Parent(); node; node = node->Parent()) {
    if (node->Get<Control>()) return std::ranges::find(targets, node) == targets.end() ? nullptr : node;
  }
  return nullptr;
}

std::vector<Offer> OffersShown() {
  std::vector<Offer> offers;
  const std::vector<Node*> targets = TapTargets();
  auto add = [&](Node* button, const Node& price, const char* coinName) {
    const Image* coin = price.Parent()->Find<Image>(coinName);
    if (button && coin && coin->node->IsActive()) offers.push_back({button, WordsOf(price), coin->picture});
  };
  for (Node* price : FindShown("Amount")) add(ButtonOf(*price, targets), *price, "Coin");
  const std::vector<Node*> answers = FindShown("Popup_Alert/YesBuy");
  for (Node* price : FindShown("Popup_Alert/Price")) add(answers.empty() ? nullptr : answers[0], *price, "PriceType");
  return offers;
}

int64_t OwnedOf(const Picture* coin) {
  int64_t owned = 0;
  for (const ResourceItem* row : ResourceManager::Get().Items())
    owned += row->sprite.Get() == coin ? Owned(row->id) : 0;
  return owned;
}

void AnswerWhatIsAsked() {
  for (const char* answer : {"Popup_Alert/YesBuy", "Popup_Alert/Yes", "Popup_Alert/OK"}) {
    if (FindShown(answer).empty()) continue;
    TapOn(answer);
    return;
  }
}

// "300", "4K 300", "300 rubies", "have / need" and "need / have"
std::vector<std::string> AmountsIn(const std::string& price) {
  static const std::regex tag("<[^>]*>"), amount(R"(\d[\d,.]*([A-Z]( \d+[A-Z]?)*)?)");
  const std::string words = std::regex_replace(price, tag, "");
  return {std::sregex_token_iterator(words.begin(), words.end(), amount), {}};
}

bool Says(const std::string& text, int64_t amount) {
  return text == Utility::ToUnitString(amount) || text == Utility::ToMoneyNum(amount);
}

// Requests that buy, make or raise something, and were not refused
int Purchases() {
  const Mishaps& mishaps = TheServers().mishaps;
  int all = 0;
  for (int type : {network::Packet::BuyCashItem, network::Packet::CreateItem, network::Packet::LevelUpItem}) {
    const auto heard = mishaps.heard.find(type);
    if (heard != mishaps.heard.end() && !mishaps.refused.contains(type)) all += heard->second;
  }
  return all;
}

void AgreeAndAwait() {
  Pass(0.7);
  AnswerWhatIsAsked();
  Pass(1.5);
}

std::string Buy(const Offer& offer, const std::function<void()>& agree = AgreeAndAwait) {
  const std::string name = PathOf(*offer.button);
  TheServers().mishaps.refused.clear();
  const int purchases = Purchases();
  const int64_t before = OwnedOf(offer.coin);
  PushTap(offer.button->GlobalRect().Center());
  agree();
  const int64_t taken = before - OwnedOf(offer.coin);
  std::vector<std::string> said = AmountsIn(offer.price);
  auto own = std::ranges::find_if(said, [=](auto& one) { return Says(one, before); });
  if (said.size() > 1 && own != said.end()) said.erase(own);
  const bool isPrice = !said.empty() && said[0] != "0" && offer.price[0] != '+';  // else a gain
  if (taken == 0 && isPrice && Purchases() > purchases)
    return fmt::format("{} says {} and takes nothing", name, offer.price);
  if (taken == 0 || said.empty()) return std::string(unsold);
  if (std::ranges::any_of(said, [=](auto& one) { return Says(one, taken); })) return std::string(right);
  if (Says(said[0], before)) return std::string(unsold);  // it says how many there are, not what is taken
  return fmt::format("{} says {} and takes {}", name, offer.price, taken);
}

Lines BuyAll() {
  Lines lines;
  for (const Offer& offer : OffersShown()) {
    for (std::string& line : InACopy(30, [&] { return Lines{Buy(offer)}; })) lines.push_back(std::move(line));
  }
  return lines;
}

std::optional<Offer> OfferAt(Vec2 place) {
  for (const Offer& offer : OffersShown()) {
    if (offer.button->GlobalRect().Contains(place)) return offer;
  }
  return {};
}

std::string BuyAgainAtOnce(const Offer& offer) {
  constexpr double patience = 6;
  const Vec2 place = offer.button->GlobalRect().Center();
  Buy(offer, [=] {
    Pass(0.1);
    for (double waited = 0; waited < patience && !OfferAt(place); waited += 0.05) {
      AnswerWhatIsAsked();
      Pass(0.05);
    }
  });
  const std::optional<Offer> again = OfferAt(place);
  return again ? Buy(*again) : std::string(unsold);
}

Lines BuyAllAfterTaps(const Node& control) {
  constexpr int taps = 6;
  const Vec2 at = control.GlobalRect().Center();
  for (int i = 0; i < taps && IsTappable(control); i++) {
    PushTap(at);
    Pass(0.6);
  }
  return BuyAll();
}

}  // namespace

Lines BuyAllTwice() {
  Lines wrong;
  for (const Offer& offer : OffersShown()) {
    for (const std::string& line : InACopy(60, [&] { return Lines{BuyAgainAtOnce(offer)}; })) {
      if (line != right && line != unsold) wrong.push_back(line);
    }
  }
  return wrong;
}

ShownPrices TryShownPrices() {
  ShownPrices prices;
  auto add = [&prices](const Lines& lines, const std::string& how) {
    for (const std::string& line : lines) {
      if (line == right)
        prices.bought++;
      else if (line != unsold)
        prices.wrong.push_back(line + how);
    }
    return !lines.empty();
  };
  if (!add(BuyAll(), "")) return prices;
  std::set<std::string> tried;  // of cells that are alike, one
  for (Node* control : TapTargets()) {
    const bool isStep = control->Find("Sign") != nullptr, isCell = control->GetInParents<UITableView>() != nullptr;
    if (!(isStep || isCell) || !tried.insert(PathOf(*control)).second) continue;
    prices.hasCount |= isStep;
    add(InACopy(120, [&] { return BuyAllAfterTaps(*control); }), ", after taps on " + PathOf(*control));
  }
  return prices;
}
