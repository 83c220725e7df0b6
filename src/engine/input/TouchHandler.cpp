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

// A finger that goes further than a tap drags, and taps within a thumb's width are in one place. The second one of a
// double tap slips further.
constexpr float longestTap = 24, thumb = 80, slip = 165;

// Between two places of the canvas, on a phone that is 1080 wide, however one holds it.
float Way(Vec2 from, Vec2 to) {
  const Vec2 size = TheScreen().size;
  return Distance(from, to) * smallestCanvas.x / std::min(size.x, size.y);
}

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

// Seconds. Double taps are quicker than `quick`, and who knows his way is slower; a `pause` ends his tapping on. What
// he expects is seen at a `glance`, a price that comes by itself after a `reaction`, and `read` later by who taps on.
constexpr double quick = 0.275, pause = 0.55, glance = 0.15, reaction = 0.24, read = 1.5;

double looked = 0;   // seconds in which one could: however long a frame takes, it shows one picture
double opened = -1;  // when a screen has; it covers nothing before the next picture
double closed = -1;  // when one has, and uncovered others

// Where a finger was lately. There may be several: two thumbs tap in turn.
struct Place {
  Vec2 at;
  double last;                    // when a finger was there
  Ref<Node> meant;                // by the last press that counted; none once that stands for something else
  Ref<Node> found;                // what takes presses there by now
  std::optional<double> changed;  // since that press
  bool isRefused = false;         // the last press, under which a button only dips, and no longer reaches the thumb

  bool IsNear(Vec2 other) const { return Way(at, other) < (looked < last + quick ? slip : thumb); }
};
std::vector<Place> places;  // the newest at the end

bool IsPart(const Node& one, const Ref<Node>& whole) { return &one == whole.Get() || one.IsBelow(whole.Get()); }

// The scene stands for the field.
Ref<Node> WhatTakesPress(Vec2 at) {
  std::vector<Ref<Node>> touched;
  TouchedAt(at, touched);
  auto aimed = std::ranges::find_if(touched, [](auto& node) { return !node->template GetInParents<OnlyWaits>(); });
  const Components above = HandlersFrom(aimed == touched.end() ? nullptr : aimed->Get());
  auto taker = std::ranges::find_if(above, TakesPress);
  return taker == above.end() ? Scene() : (*taker)->node;
}

void Watch(Place& place) {
  const Ref<Node> found = WhatTakesPress(place.at);
  if (found != std::exchange(place.found, found)) place.changed = looked;
}

Place* PlaceNear(Vec2 at) {
  auto place = std::find_if(places.rbegin(), places.rend(), [&](const Place& one) { return one.IsNear(at); });
  return place == places.rend() ? nullptr : &*place;
}

// Who has tapped elsewhere since comes back on purpose.
bool IsOver(const Place& place) {
  constexpr double slowAnswer = 2.5;
  return looked >= place.last + (&place == &places.back() ? slowAnswer : pause);
}

bool IsMeant(const Place& place, const Ref<Node>& found) {
  if (!place.changed || found == place.meant) return true;
  const double paused = looked - place.last, shown = looked - *place.changed;
  const bool pays = found->Get<Agrees>();
  if (paused < quick) return found->Get<OnlyCloses>() && shown >= pause;
  if (paused < pause) return !pays || shown >= read;
  return shown >= (pays ? reaction : glance);
}

// Where nobody has tapped lately. Who knows his way expects what his last tap has brought.
bool IsSeen(const Agrees& price) {
  const bool isExpected = !places.empty() && looked < places.back().last + pause;
  return looked >= std::max(price.since, closed) + (isExpected ? glance : reaction);
}

void Remember(Vec2 at, bool isMeant) {
  const Ref<Node> found = WhatTakesPress(at);
  Place next{at, looked, found, found};
  if (!isMeant) {
    next.isRefused = true;
    const Place* before = PlaceNear(at);
    next.meant = before ? before->meant : nullptr;
    next.changed = before ? before->changed : looked - read;  // only a quick next one doesn't count either
  }
  std::erase_if(places, [&](const Place& one) { return one.IsNear(at); });
  places.push_back(next);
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
  hold = {.isTooEarly = opened == looked || IsTooEarlyAt(touch.start)};
  Remember(touch.start, !hold.isTooEarly);
  Node* touched = TouchedAt(touch.start);
  touch.touched = touched;
  Components above = hold.above = HandlersFrom(touched);

  auto isWritten = [](const Ref<Component>& one) { return dynamic_cast<KeyboardHandler*>(one.Get()); };
  if (std::ranges::none_of(above, isWritten)) GiveKeyboard(nullptr);
  for (const Ref<Component>& one : above) {
    Tell<TouchHandler>(one, "OnMayDrag", [&](auto& handler) { handler.OnMayDrag(touch); });
  }
  if (!hold.dragging) Press(touch, hold);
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
  touch.dragStart = touch.start + (touch.at - touch.start) * (longestTap / Way(touch.start, touch.at));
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
  constexpr double usualTap = 0.1;  // seconds; of a longer one its end counts
  for (Place& place : places) {
    if (place.at == touch.start) place.last = std::max(place.last, looked - usualTap);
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
  if (!hold.dragOffered && Way(touch.start, touch.at) > longestTap) OfferDrag(touch, hold);
  if (hold.dragging && Way(touch.start, touch.at) > thumb) {  // else a tap has slipped
    const Rect moved = TouchedRect(*hold.dragging->node);
    std::erase_if(places, [&](const Place& place) { return moved.Contains(place.at); });  // what comes there was meant
  }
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
  Tell<TouchHandler>(before, "OnEndDrag", [&](auto& handler) { handler.OnEndDrag(touch); });
  EndPresses(touch, hold, taker);
  Tell<TouchHandler>(hold.dragging, "OnBeginDrag", [&](auto& handler) { handler.OnBeginDrag(touch); });
}

void WatchTaps() {
  constexpr double longestLook = 0.1;
  looked += std::min<double>(Time().realDelta, longestLook);
  std::erase_if(places, IsOver);
  for (Place& place : places) {
    if (!place.isRefused || looked >= place.last + quick) Watch(place);
  }
}

bool IsTooEarlyAt(Vec2 at) {
  const Ref<Node> found = WhatTakesPress(at);
  if (Place* place = PlaceNear(at)) {
    Watch(*place);  // another finger may just have changed it
    return !IsMeant(*place, found);
  }
  const Agrees* price = found->Get<Agrees>();
  return price && !IsSeen(*price);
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
  for (Agrees* price : node->AllInChildren<Agrees>()) price->since = looked;
  for (Place& place : places) {
    if (place.found && IsPart(*place.found, node)) place.changed = looked;
    if (place.meant && IsPart(*place.meant, node)) place.meant = nullptr;
  }
}

// A finger that is being lifted may have opened it, and ends its press by itself. Another one that is lifted in the
// same frame clicks nothing any more.
void ScreenHasOpened() {
  opened = looked;
  for (Hold& hold : holds) hold.isTooEarly = true;
  for (Node* root : {Scene(), Always()}) EndHolds(root);
}

void ScreenHasClosed() { closed = looked; }

void Agrees::Activated() { since = looked; }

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
  for (const Ref<Component>& one : HandlersFrom(TouchedAt(PointerInCanvas()))) {
    if (Ask(one, "OnWheel", [&](auto& handler) { return handler.OnWheel(steps); })) return;
  }
}
