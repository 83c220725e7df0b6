#include "engine/input/TouchHandler.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <sstream>

#include "engine/frame/Time.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/SeenFirst.h"
#include "engine/input/Tell.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"

namespace {

constexpr float longestTap = 24;  // canvas units; a finger that goes further drags

using Components = std::vector<Ref<Component>>;

// What a tap is for: the node that takes it, or else the one that lies there, and what it and those above it say.
struct Meaning {
  Ref<Node> node;
  std::string words;
  bool operator==(const Meaning&) const = default;
};

// Time counts from the pictures, too: a device that stands still while a screen opens shows it only afterwards, and who
// taps meanwhile has not seen it.
struct Moment {
  double at = Time().real;
  uint64_t frame = Time().frame;

  bool IsPast(double seconds) const {
    constexpr uint64_t pictures = 3;
    return Time().real >= at + seconds && Time().frame >= frame + pictures;
  }
};

struct Tap {
  Vec2 at;
  double begun;                    // Time().real
  Moment last;                     // those that follow and are not heard go on with it
  std::optional<Meaning> meaning;  // none: it was never heard
};
std::vector<Tap> taps;           // of the last moments
constexpr double unhurried = 2;  // seconds between the taps of who hurries something on
std::optional<Moment> screenChanged;

// What became of one finger.
struct Hold {
  Components above;  // all handlers from the touched node upwards, when it came
  Meaning meaning;
  Components pressed;
  Ref<Component> dragging;
  Rect area;  // where it pressed, in canvas units: the node may shrink or scroll away under it
  bool dragOffered = false;
};

std::deque<Hold> holds;  // by finger; what was made stays where it is

template <class Question>
bool Ask(const Ref<Component>& component, const char* what, Question&& question) {
  bool answer = false;
  if (component && component->IsActive()) {
    Tell<TouchHandler>(component, what, [&](auto& handler) { answer = question(handler); });
  }
  return answer;
}

Components HandlersFrom(Node* node) {
  Components handlers;
  for (; node; node = node->Parent()) {
    for (Component* component : node->Components()) {
      if (component->IsActive() && dynamic_cast<TouchHandler*>(component)) handlers.push_back(component);
    }
  }
  return handlers;
}

Rect TouchedRect(const Node& node) {
  Rect area = node.GlobalRect();
  float scale = node.GlobalMatrix().right.Length();
  for (Component* component : node.Components()) {
    Drawable* drawable = component->AsDrawable();
    if (!drawable) continue;
    Borders padding = drawable->touchPadding;
    return Rect::Between(area.Min() - Vec2{padding.left, padding.bottom} * scale,
                         area.Max() + Vec2{padding.right, padding.top} * scale);
  }
  return area;
}

Rect Around(const Rect& a, const Rect& b) {
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)},
                       {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)});
}

bool HasAnotherFinger(Component* component) {
  return std::ranges::any_of(holds, [&](const Hold& hold) {
    return hold.dragging.Get() == component || std::ranges::count(hold.pressed, component, &Ref<Component>::Get);
  });
}

bool TakesPress(const Ref<Component>& one) {
  return Ask(one, "TakesPress", [](auto& handler) { return handler.TakesPress(); });
}

// Names may end with digits: "12K" and "3/5" go, of "Mina7" and "Lv.7" stay the letters.
std::string WithoutNumbers(const std::string& text) {
  auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  std::istringstream words(text);
  std::string rest;
  for (std::string word; words >> word;) {
    if (isDigit(word[0])) continue;
    std::erase_if(word, [&](char letter) { return isDigit(letter) || letter == ',' || letter == '.'; });
    rest += word + ' ';
  }
  return rest;
}

Meaning MeaningOf(const Touch& touch, const Components& above) {
  auto taker = std::ranges::find_if(above, TakesPress);
  if (taker == above.end()) return {touch.touched, {}};
  Meaning meaning{(*taker)->node, {}};
  for (; taker != above.end(); ++taker) {
    Tell<TouchHandler>(*taker, "Says", [&](auto& handler) { meaning.words += WithoutNumbers(handler.Says()); });
  }
  return meaning;
}

Tap* TapWithin(double seconds, Vec2 at) {
  constexpr float samePlace = 60;  // canvas units, some four millimetres: a thumb does not come down on one point
  auto isThere = [&](const Tap& tap) { return !tap.last.IsPast(seconds) && Distance(at, tap.at) < samePlace; };
  auto lastFirst = taps | std::views::reverse;
  auto found = std::ranges::find_if(lastFirst, isThere);
  return found == lastFirst.end() ? nullptr : &*found;
}

Tap* TapBefore(Vec2 at) {
  constexpr double quick = 0.5;  // seconds
  return TapWithin(quick, at);
}

// Whoever has tapped elsewhere since has aimed anew.
bool IsTappedOn(Vec2 at) {
  const Tap* lately = TapWithin(unhurried, at);
  return lately && std::ranges::none_of(taps, [&](const Tap& tap) { return tap.last.at > lately->last.at; });
}

bool HasJustComeUnder(Vec2 at, Node* touched) {
  const SeenFirst* first = touched && IsTappedOn(at) ? touched->GetInParents<SeenFirst>() : nullptr;
  return first && first->HasJustCome();
}

bool IsMeant(const Touch& touch, const Hold& hold) {
  if (const Tap* before = TapBefore(touch.start)) return before->meaning == hold.meaning;
  const Tap* lately = TapWithin(unhurried, touch.start);
  const bool saysTheSame = lately && lately->meaning && lately->meaning->words == hold.meaning.words;
  return !HasScreenJustChanged() && (saysTheSame || !HasJustComeUnder(touch.start, touch.touched.Get()));
}

void Remember(const Touch& touch, const Hold& hold) {
  constexpr double longestHammering = 2;  // seconds; who still taps there has seen what has come
  const double now = Time().real;
  std::erase_if(taps, [](const Tap& tap) { return tap.last.IsPast(unhurried); });
  Tap* tap = TapBefore(touch.start);
  if (!tap) tap = &taps.emplace_back(touch.start, now);
  if (touch.isHeard) *tap = {touch.start, now, {}, hold.meaning};
  if (now < tap->begun + longestHammering) tap->last = {};
}

void Press(const Touch& touch, Hold& hold) {
  Components above = hold.above;
  auto taker = std::ranges::find_if(above, TakesPress);
  if (taker == above.end() || !IsInteractable(*(*taker)->node)) return;
  Node* node = (*taker)->node;
  hold.area = TouchedRect(*node);
  if (touch.touched) hold.area = Around(hold.area, TouchedRect(*touch.touched));
  for (; taker != above.end() && (*taker)->node == node; ++taker) {
    if (!TakesPress(*taker) || HasAnotherFinger(taker->Get())) continue;
    hold.pressed.push_back(*taker);
    Tell<TouchHandler>(*taker, "OnPress", [&](auto& handler) { handler.OnPress(touch); });
  }
}

void Begin(Touch& touch, Hold& hold) {
  hold = {};
  Node* touched = TouchedAt(touch.start);
  touch.touched = touched;
  Components above = hold.above = HandlersFrom(touched);
  hold.meaning = MeaningOf(touch, above);
  touch.isHeard = IsMeant(touch, hold);

  auto isWritten = [](const Ref<Component>& one) { return dynamic_cast<KeyboardHandler*>(one.Get()); };
  if (touch.isHeard && std::ranges::none_of(above, isWritten)) GiveKeyboard(nullptr);
  for (const Ref<Component>& one : above) {
    Tell<TouchHandler>(one, "OnMayDrag", [&](auto& handler) { handler.OnMayDrag(touch); });
  }
  if (!hold.dragging && touch.isHeard) Press(touch, hold);
}

void OfferDrag(Touch& touch, Hold& hold) {
  hold.dragOffered = true;
  touch.dragStart = touch.start + (touch.at - touch.start).Normalized() * longestTap;
  for (bool isLeftOver : {false, true}) {
    for (const Ref<Component>& one : Components(hold.above)) {
      bool takes = Ask(one, "TakesDrag", [&](auto& handler) { return handler.TakesDrag(touch, isLeftOver); });
      if (!takes) continue;
      bool isBusy = std::ranges::any_of(holds, [&](const Hold& other) { return other.dragging == one; });
      if (!isBusy) TakeDrag(touch, one.Get());
      return;
    }
  }
}

void Move(Touch& touch, Hold& hold) {
  for (const Ref<Component>& one : Components(hold.pressed)) {
    if (one && !IsInteractable(*one->node)) one->LetGo();
  }
  bool isInside = hold.area.Contains(touch.at);
  if (isInside != touch.isInside) {
    touch.isInside = isInside;
    for (const Ref<Component>& one : Components(hold.pressed)) {
      Tell<TouchHandler>(one, "OnCross", [&](auto& handler) { handler.OnCross(touch); });
    }
  }
  if (!hold.dragOffered && Distance(touch.start, touch.at) > longestTap) OfferDrag(touch, hold);
  if (touch.moved != Vec2{}) {
    Tell<TouchHandler>(hold.dragging, "OnDrag", [&](auto& handler) { handler.OnDrag(touch); });
  }
}

void End(Touch& touch, Hold& hold) {
  bool inside = touch.phase == TouchPhase::Ended && touch.isInside;
  bool isClick = inside && !hold.dragging;
  const bool isTap = isClick || (hold.pressed.empty() && !hold.dragOffered);
  if (isTap) Remember(touch, hold);
  Components released;
  while (!hold.pressed.empty()) {  // whoever is destroyed meanwhile takes itself off the list
    released.push_back(hold.pressed.front());
    hold.pressed.erase(hold.pressed.begin());
    Tell<TouchHandler>(released.back(), "OnRelease", [&](auto& handler) { handler.OnRelease(touch, inside); });
  }
  for (const Ref<Component>& one : released) {
    if (!isClick || !one || !one->IsActive()) continue;
    Tell<TouchHandler>(one, "OnClick", [&](auto& handler) { handler.OnClick(touch); });
  }
  Tell<TouchHandler>(std::exchange(hold.dragging, nullptr), "OnEndDrag",
                     [&](auto& handler) { handler.OnEndDrag(touch); });
}

void TakeOff(Component* component, Hold& hold, const Touch& touch) {
  Ref<Component> self = component;
  if (std::erase(hold.pressed, self) > 0) {
    Tell<TouchHandler>(self, "OnRelease", [&](auto& handler) { handler.OnRelease(touch, false); });
  }
}

}  // namespace

void FollowTouch(Touch& touch) {
  while (holds.size() <= size_t(touch.finger)) holds.emplace_back();
  Hold& hold = holds[size_t(touch.finger)];
  if (touch.phase == TouchPhase::Began) Begin(touch, hold);
  Move(touch, hold);
  if (!touch.IsDown()) End(touch, hold);
}

void TakeDrag(const Touch& touch, Component* taker) {
  Hold& hold = holds[size_t(touch.finger)];
  if (hold.dragging.Get() == taker) return;
  Ref<Component> before = std::exchange(hold.dragging, taker);
  hold.dragOffered = true;
  Tell<TouchHandler>(before, "OnEndDrag", [&](auto& handler) { handler.OnEndDrag(touch); });
  for (const Ref<Component>& one : Components(hold.pressed)) {
    bool keeps = one.Get() == taker || Ask(one, "KeepsPress", [](auto& handler) { return handler.KeepsPress(); });
    if (!keeps && one) TakeOff(one.Get(), hold, touch);
  }
  Tell<TouchHandler>(hold.dragging, "OnBeginDrag", [&](auto& handler) { handler.OnBeginDrag(touch); });
}

void Component::LetGo() {
  for (const Touch& touch : Touches()) {
    if (holds.size() <= size_t(touch.finger)) continue;
    Hold& hold = holds[size_t(touch.finger)];
    TakeOff(this, hold, touch);
    if (hold.dragging.Get() != this) continue;
    Tell<TouchHandler>(std::exchange(hold.dragging, nullptr), "OnEndDrag",
                       [&](auto& handler) { handler.OnEndDrag(touch); });
  }
  if (KeyboardOwner() == this) GiveKeyboard(nullptr);
}

bool IsSecondTap(Vec2 at) { return TapBefore(at); }

bool HasJustComeUnder(Vec2 at) { return HasJustComeUnder(at, TouchedAt(at)); }

void ForgetLastTap() {
  taps.clear();
  screenChanged.reset();
}

void ScreenHasChanged() { screenChanged.emplace(); }

bool HasScreenJustChanged() {
  constexpr double toNotice = 0.25;  // seconds
  return screenChanged && !screenChanged->IsPast(toNotice);
}

bool IsInteractable(const Node& node) {
  for (const Node* one = &node; one; one = one->Parent()) {
    if (!one->interactable || !one->touchable) return false;
    if (one->ignoresParents) break;
  }
  return true;
}

void TurnWheel(Vec2 steps) {
  for (const Ref<Component>& one : HandlersFrom(TouchedAt(PointerInCanvas()))) {
    if (Ask(one, "OnWheel", [&](auto& handler) { return handler.OnWheel(steps); })) return;
  }
}
