/*
 * Buys what the screen in front offers and sorts the results into "right", "unsold" and lines
 * about broken promises. OffersShown finds the buttons, Buy taps one and has Bargain judge it, and
 * InACopy runs each purchase so that the next starts from the same state. TryShownPrices buys from
 * the screen as it is and then after taps on its steps and cells, while BuyAllTwice comes back to
 * the same place for a second purchase.
 */
#include "game/autoplay/ShownPrices.h"

#include <algorithm>
#include <set>

#include "engine/controls/Control.h"
#include "engine/elements/Image.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Bargain.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Steps.h"
#include "ui/lists/UITableView.h"

namespace {

constexpr std::string_view right = "right", unsold = "unsold";

// Climbs to the nearest Control above the price and ends there: if that one can't be tapped the
// result is null, even when a control further out could be.
Node* ButtonOf(const Node& price, const std::vector<Node*>& targets) {
  for (Node* node = price.Parent(); node; node = node->Parent()) {
    if (node->Get<Control>()) return std::ranges::find(targets, node) == targets.end() ? nullptr : node;
  }
  return nullptr;
}

std::vector<Node*> OffersShown() {
  std::vector<Node*> offers;
  const std::vector<Node*> targets = TapTargets();
  for (const Node* price : FindShown("Amount")) {
    const Image* coin = price->Parent()->Find<Image>("Coin");
    Node* button = ButtonOf(*price, targets);
    if (button && coin && coin->node->IsActive()) offers.push_back(button);
  }
  for (Node* answer : FindShown("Popup_Alert/YesBuy")) offers.push_back(answer);
  return offers;
}

// Taps one answer a call, the first in this order that is shown, so a question that follows needs
// another call.
void AnswerWhatIsAsked() {
  for (const char* answer : {"Popup_Alert/YesBuy", "Popup_Alert/Yes", "Popup_Alert/OK"}) {
    if (FindShown(answer).empty()) continue;
    TapOn(answer);
    return;
  }
}

Lines Buy(Node& button) {
  // Has to exist before the tap, while the button still shows what it promises.
  const Bargain bargain(button);
  PushTap(button.GlobalRect().Center());
  Pass(0.7);
  AnswerWhatIsAsked();
  Pass(1.5);
  const Lines broken = bargain.Broken();
  return broken.empty() ? Lines{std::string(bargain.IsSold() ? right : unsold)} : broken;
}

Lines BuyAll() {
  Lines lines;
  for (Node* offer : OffersShown()) {
    for (std::string& line : InACopy(30, [&] { return Buy(*offer); })) lines.push_back(std::move(line));
  }
  return lines;
}

Node* OfferAt(Vec2 place) {
  const std::vector<Node*> offers = OffersShown();
  auto found = std::ranges::find_if(offers, [=](const Node* one) { return one->GlobalRect().Contains(place); });
  return found == offers.end() ? nullptr : *found;
}

Lines BuyAgainAtOnce(Vec2 place) {
  constexpr double patience = 6, step = 0.05;
  PushTap(place);
  Pass(2 * step);
  // The pass before this loop lets the first tap take effect, else the old button could be taken
  // for the new one. The wait ends after about 6 seconds, and without an offer by then there are
  // no lines.
  for (double waited = 0; waited < patience && !OfferAt(place); waited += step) {
    AnswerWhatIsAsked();
    Pass(step);
  }
  Node* again = OfferAt(place);
  return again ? Buy(*again) : Lines();
}

Lines BuyAllAfterTaps(const Node& control) {
  constexpr int taps = 6;
  const Vec2 at = control.GlobalRect().Center();
  // Asked anew before each tap, as the control may stop being tappable on the way.
  for (int i = 0; i < taps && IsTappable(control); i++) {
    PushTap(at);
    Pass(0.6);
  }
  return BuyAll();
}

}  // namespace

Lines BuyAllTwice() {
  Lines wrong;
  for (const Node* offer : OffersShown()) {
    // The place is kept and not the node, as the first purchase may replace the button.
    const Vec2 place = offer->GlobalRect().Center();
    for (const std::string& line : InACopy(60, [&] { return BuyAgainAtOnce(place); })) {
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
  // False only when there were no lines at all; "unsold" counts as an offer, so the controls below
  // are still tried.
  if (!add(BuyAll(), "")) return prices;
  std::set<std::string> tried;  // of cells that are alike, one
  for (Node* control : TapTargets()) {
    const bool isStep = control->Find("Sign") != nullptr, isCell = control->GetInParents<UITableView>() != nullptr;
    // The path is noted last, so only steps and cells get into the set.
    if (!(isStep || isCell) || !tried.insert(PathOf(*control)).second) continue;
    prices.hasCount |= isStep;
    add(InACopy(120, [&] { return BuyAllAfterTaps(*control); }), ", after taps on " + PathOf(*control));
  }
  return prices;
}
