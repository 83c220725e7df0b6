#include "engine/input/TouchHandler.h"

#include <algorithm>
#include <deque>
#include <optional>

#include "engine/frame/Time.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/Tell.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"

REGISTER(OnlyCloses)
REGISTER(Agrees)
REGISTER(OnlyWaits)

namespace {

constexpr float longestTap = 24;  // canvas units; a finger that goes further drags

using Components = std::vector<Ref<Component>>;

// What became of one finger.
struct Hold {
  Components above;  // all handlers from the touched node upwards, when it came
  Components pressed;
  Ref<Component> dragging;
  Rect area;  // where it pressed, in canvas units: the node may shrink or scroll away under it
  bool dragOffered = false;
  bool isTooEarly = false;  // for a click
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

// --- what taps mean

constexpr double reaction = 0.25, noticed = 0.35, noticedSurely = 0.6;  // seconds

double looked = 0;        // seconds in which one could: however long a frame takes, it shows one picture
double screenSeenAt = 0;  // the one that came last
std::vector<std::pair<Ref<Node>, double>> renewed;  // what means another, and when that is seen

// A place that is tapped on.
struct Tap {
  Vec2 at;                         // what lies there is watched
  Rect area;                       // of what was pressed, under the thumb
  std::optional<Ref<Node>> meant;  // what took presses there; none once that means another
  Ref<Node> found;                 // what takes them by now
  double needed;                   // to notice that something else has come
  double last = looked;            // when a finger was there, an answer was awaited or something else came
};
std::vector<Tap> taps;

bool IsPart(const Node& one, const Ref<Node>& whole) { return &one == whole.Get() || one.IsBelow(whole.Get()); }

bool IsSignOfWaiting(const Ref<Node>& node) { return node && node->GetInParents<OnlyWaits>(); }

bool AsksForConsent(const Ref<Node>& node) { return node && node->Get<Agrees>(); }

// All that only closes something is one: several screens are closed by taps in one place.
Ref<Node> WhatTakesPress(Vec2 place) {
  std::vector<Ref<Node>> touched;
  TouchedAt(place, touched);
  auto aimed = std::ranges::find_if_not(touched, IsSignOfWaiting);
  const Components above = HandlersFrom(aimed == touched.end() ? nullptr : aimed->Get());
  auto taker = std::ranges::find_if(above, TakesPress);
  if (taker == above.end()) return nullptr;
  return (*taker)->node->Get<OnlyCloses>() ? SceneCanvas() : (*taker)->node;
}

Rect ThumbAt(Vec2 place) {
  constexpr Vec2 reach{80, 80};  // canvas units
  return Rect::Between(place - reach, place + reach);
}

void Remember(Vec2 place, const Rect& pressed, const Ref<Node>& meant) {
  auto isHere = [&](const Tap& tap) { return tap.area.Contains(place); };
  const bool isSeries = std::ranges::any_of(taps, [&](auto& tap) { return isHere(tap) && tap.meant == meant; });
  std::erase_if(taps, isHere);
  const Rect thumb = ThumbAt(place), area = pressed.width > 0 ? thumb.CommonPart(pressed) : thumb;
  taps.push_back({place, area, meant, meant, isSeries ? noticedSurely : noticed});
}

// --- presses and drags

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
  hold.isTooEarly = IsTooEarlyAt(touch.start);
  const Ref<Node> meant = WhatTakesPress(touch.start);  // a press may close it
  Node* touched = TouchedAt(touch.start);
  touch.touched = touched;
  Components above = hold.above = HandlersFrom(touched);

  auto isWritten = [](const Ref<Component>& one) { return dynamic_cast<KeyboardHandler*>(one.Get()); };
  if (std::ranges::none_of(above, isWritten)) GiveKeyboard(nullptr);
  for (const Ref<Component>& one : above) {
    Tell<TouchHandler>(one, "OnMayDrag", [&](auto& handler) { handler.OnMayDrag(touch); });
  }
  if (!hold.dragging) Press(touch, hold);
  if (!hold.dragging && !hold.isTooEarly) Remember(touch.start, hold.area, meant);
}

void TakeOff(Component* component, Hold& hold, const Touch& touch) {
  Ref<Component> self = component;
  if (std::erase(hold.pressed, self) > 0) {
    Tell<TouchHandler>(self, "OnRelease", [&](auto& handler) { handler.OnRelease(touch, false); });
  }
}

void EndPresses(const Touch& touch, Hold& hold, const Component* taker) {
  for (const Ref<Component>& one : Components(hold.pressed)) {
    bool keeps = one.Get() == taker || Ask(one, "KeepsPress", [](auto& handler) { return handler.KeepsPress(); });
    if (!keeps && one) TakeOff(one.Get(), hold, touch);
  }
}

// What one finger drags moves away under the others that lie on it, also under one that would drag it too.
void EndPressesOn(const Ref<Component>& dragged) {
  for (const Touch& touch : Touches()) {
    if (holds.size() <= size_t(touch.finger)) continue;
    Hold& hold = holds[size_t(touch.finger)];
    if (!hold.dragging && std::ranges::count(hold.above, dragged) > 0) EndPresses(touch, hold, dragged.Get());
  }
}

void OfferDrag(Touch& touch, Hold& hold) {
  hold.dragOffered = true;
  touch.dragStart = touch.start + (touch.at - touch.start).Normalized() * longestTap;
  for (bool isLeftOver : {false, true}) {
    for (const Ref<Component>& one : Components(hold.above)) {
      bool takes = Ask(one, "TakesDrag", [&](auto& handler) { return handler.TakesDrag(touch, isLeftOver); });
      if (!takes) continue;
      bool isBusy = std::ranges::any_of(holds, [&](const Hold& other) { return other.dragging == one; });
      if (isBusy) one->LetGo();  // thumbs may swipe in turn
      TakeDrag(touch, one.Get());
      return EndPressesOn(one);
    }
  }
}

void Move(Touch& touch, Hold& hold) {
  for (Tap& tap : taps) {
    const bool hammersOnConsent = tap.needed == noticedSurely && AsksForConsent(tap.found);
    if ((!hold.isTooEarly || hammersOnConsent) && tap.area.Contains(touch.start)) tap.last = looked;
  }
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
  bool inside = touch.phase == TouchPhase::Ended && touch.isInside && !hold.isTooEarly;
  bool isClick = inside && !hold.dragging;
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
  std::erase_if(taps, [&](const Tap& tap) { return TouchedRect(*taker->node).Contains(tap.at); });
  Tell<TouchHandler>(before, "OnEndDrag", [&](auto& handler) { handler.OnEndDrag(touch); });
  EndPresses(touch, hold, taker);
  Tell<TouchHandler>(hold.dragging, "OnBeginDrag", [&](auto& handler) { handler.OnBeginDrag(touch); });
}

void WatchTaps() {
  constexpr double longestLook = 0.1, longestPause = 1;  // the latter within a series
  looked += std::min<double>(Time().realDelta, longestLook);
  for (Tap& tap : taps) {
    const Ref<Node> found = WhatTakesPress(tap.at);
    if (found != std::exchange(tap.found, found) || IsSignOfWaiting(TouchedAt(tap.at))) tap.last = looked;
  }
  std::erase_if(taps, [](const Tap& tap) { return looked >= tap.last + longestPause; });
  std::erase_if(renewed, [](auto& one) { return looked >= one.second; });
}

bool IsTooEarlyAt(Vec2 place) {
  const Ref<Node> taker = WhatTakesPress(place);
  auto isNew = [&](auto& one) { return taker && IsPart(*taker, one.first); };
  auto isAnother = [&](const Tap& tap) {
    const bool agrees = AsksForConsent(taker);
    const bool isHere = (agrees ? ThumbAt(tap.at) : tap.area).Contains(place);
    return isHere && tap.found != tap.meant && looked < tap.last + (agrees ? noticedSurely : tap.needed);
  };
  return looked < screenSeenAt || std::ranges::any_of(renewed, isNew) || std::ranges::any_of(taps, isAnother);
}

bool CameTooEarly(const Touch& touch) { return holds[size_t(touch.finger)].isTooEarly; }

static void EndHolds(const Ref<Node>& on) {
  for (const Touch& touch : Touches()) {
    if (!touch.IsDown() || holds.size() <= size_t(touch.finger)) continue;
    Components held = holds[size_t(touch.finger)].pressed;
    held.push_back(holds[size_t(touch.finger)].dragging);
    for (const Ref<Component>& one : held) {
      if (one && IsPart(*one->node, on)) one->LetGo();
    }
  }
}

void MeansAnother(const Ref<Node>& node) {
  EndHolds(node);
  renewed.push_back({node, looked + reaction});
  for (Tap& tap : taps) {
    if (tap.found && IsPart(*tap.found, node)) tap.meant.reset(), tap.last = looked, tap.needed = noticedSurely;
  }
}

void ScreenHasChanged() { screenSeenAt = looked + reaction; }

// A finger that is being lifted may have opened it, and ends its press by itself. Another one that is lifted in the
// same frame clicks nothing any more.
void ScreenHasOpened() {
  ScreenHasChanged();
  for (Hold& hold : holds) hold.isTooEarly = true;
  for (Node* root : {Scene(), Always()}) EndHolds(root);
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

bool IsInteractable(const Node& node) {
  for (const Node* one = &node; one; one = one->Parent()) {
    if (!one->interactable || !one->touchable) return false;
    if (one->ignoresParents) break;
  }
  return true;
}

void TurnWheel(Vec2 steps) {
  std::erase_if(taps, [](const Tap& tap) { return tap.area.Contains(PointerInCanvas()); });  // as a drag does
  for (const Ref<Component>& one : HandlersFrom(TouchedAt(PointerInCanvas()))) {
    if (Ask(one, "OnWheel", [&](auto& handler) { return handler.OnWheel(steps); })) return;
  }
}
