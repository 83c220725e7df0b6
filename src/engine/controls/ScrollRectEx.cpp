#include "engine/controls/ScrollRectEx.h"

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"

REGISTER(ScrollRectEx)

constexpr float slowest = 10;         // units a second; then it stands
constexpr float fastToCatch = 100;    // a finger that stops a faster content does not press what lies there
constexpr float shortestBar = 0.06f;  // of its way, however long the content is
constexpr float measuredFor = 0.1f;   // the last seconds of a drag decide about its speed

// Content pulled past its end follows the finger less and less.
static float Stretched(float beyond, float room) {
  if (room <= 0) return 0;
  return std::copysign((1 - 1 / (std::abs(beyond) * 0.55f / room + 1)) * room, beyond);
}

// The corner from which it grows: what is seen of a list stays under the finger while more rows come.
static Vec2 FixedCorner(const Node& content) { return content.Position(); }

// --- measures

Vec2 ScrollRectEx::InView(Vec2 canvasPoint) const { return content->Parent()->GlobalMatrix().Inverse() * canvasPoint; }

Rect ScrollRectEx::ContentArea() const {
  Rect area = content->LocalRect();
  Matrix matrix = content->LocalMatrix();
  return Rect::Between(matrix * area.Min(), matrix * area.Max());
}

ScrollRectEx::Range ScrollRectEx::RangeOf(Axis axis) const {
  Rect view = ViewArea();
  float low = view.Min().*axis, room = view.Size().*axis - ContentArea().Size().*axis;
  if (room < 0) return {low + room, low};
  float rest = low + room * content->Pivot().*axis;
  return {rest, rest};
}

float ScrollRectEx::Beyond(Axis axis, Vec2 corner) const {
  Range range = RangeOf(axis);
  return corner.*axis - std::clamp(corner.*axis, range.low, range.high);
}

Vec2 ScrollRectEx::Position() const {
  if (!HasView()) return {};
  Vec2 position, corner = ContentArea().Min();
  for (Axis axis : {&Vec2::x, &Vec2::y}) {
    Range range = RangeOf(axis);
    position.*axis = Ratio(range.high - corner.*axis, range.high - range.low);
  }
  return position;
}

// --- by code

void ScrollRectEx::SetPosition(Axis axis, float position) {
  if (!HasView()) return;
  Stop();
  Range range = RangeOf(axis);
  Vec2 by;
  by.*axis = Lerp(range.high, range.low, position) - ContentArea().Min().*axis;
  MoveContent(by);
}

void ScrollRectEx::ScrollTo(const Node& element, Vec2 place) {
  if (!HasView()) return;
  Stop();
  Vec2 by = ViewArea().At(place) - InView(element.GlobalMatrix() * element.LocalRect().Center());
  MoveContent({horizontal ? by.x : 0, vertical ? by.y : 0});
  KeepInside();
}

void ScrollRectEx::MoveContent(Vec2 by) {
  if (by != Vec2{}) content->SetPosition(content->Position() + by);
  TellMoved();
}

void ScrollRectEx::KeepInside() {
  if (!HasView()) return;  // a listener may have taken it away
  Vec2 corner = ContentArea().Min(), by;
  for (Axis axis : {&Vec2::x, &Vec2::y}) {
    if (!Scrolls(axis) || Beyond(axis, corner) == 0) continue;
    by.*axis = -Beyond(axis, corner);
    velocity.*axis = 0;  // the spring's, which would throw it to the other end
  }
  MoveContent(by);
}

void ScrollRectEx::TellMoved() {
  if (!HasView()) return;
  Rect now = ContentArea(), view = ViewArea();
  if (now == toldContent && view == toldView) return;
  toldContent = now;
  toldView = view;
  ContentMoved();
  moved();
}

void ScrollRectEx::ShowBar(Node& bar, Axis axis) const {
  constexpr float hair = 1;  // by which sums of the same sizes may differ
  float view = ViewArea().Size().*axis, all = ContentArea().Size().*axis;
  float size = all > view + hair ? std::max(view / all, shortestBar) : 1;
  Vec2 min = bar.AnchorMin(), max = bar.AnchorMax();
  min.*axis = Clamp01(Position().*axis) * (1 - size);
  max.*axis = min.*axis + size;
  bar.SetAnchors(min, max);
  bar.SetActive(size < 1);
}

// --- by fingers

void ScrollRectEx::OnMayDrag(const Touch& touch) {
  if (isDragged) return;
  bool isFast = velocity.Length() > fastToCatch;
  Stop();
  if (isFast) TakeDrag(touch, this);
}

bool ScrollRectEx::TakesDrag(const Touch& touch, bool isLeftOver) {
  Vec2 way = touch.at - touch.start;
  const float wider = std::abs(way.x) - std::abs(way.y);
  Axis axis = wider > 0 || (wider == 0 && !vertical) ? &Vec2::x : &Vec2::y;
  if (!HasView() || !Scrolls(axis)) return false;
  if (isLeftOver || !IsAtEnd(axis, way.*axis)) return true;
  for (Node* above = node->Parent(); above; above = above->Parent()) {
    auto* sheet = above->Get<ScrollRectEx>();
    if (sheet && sheet->GoesOnForOthers()) return false;
  }
  return true;
}

bool ScrollRectEx::IsAtEnd(Axis axis, float way) const {
  constexpr float almost = 1;
  float corner = ContentArea().Min().*axis;
  return way > 0 ? corner >= RangeOf(axis).high - almost : corner <= RangeOf(axis).low + almost;
}

void ScrollRectEx::OnBeginDrag(const Touch& touch) {
  if (!HasView()) return;
  Grab(touch.dragStart);
  isDragged = true;
  lastCorner = cornerThen;
  dragBegun();
}

void ScrollRectEx::Grab(Vec2 canvasPoint) {
  velocity = {};
  grabbedAt = InView(canvasPoint);
  cornerThen = FixedCorner(*content);
}

void ScrollRectEx::OnDrag(const Touch& touch) {
  if (!HasView()) return;
  const Vec2 way = cornerThen + InView(touch.at) - grabbedAt - FixedCorner(*content);
  Vec2 corner = ContentArea().Min(), wanted = corner + way, by;
  for (Axis axis : {&Vec2::x, &Vec2::y}) {
    if (!Scrolls(axis)) continue;
    float beyond = Beyond(axis, wanted);
    by.*axis = wanted.*axis - beyond - corner.*axis;
    if (movement == ScrollMovement::Elastic) by.*axis += Stretched(beyond, ViewArea().Size().*axis);
  }
  MoveContent(by);
}

void ScrollRectEx::OnEndDrag(const Touch& touch) {
  if (!std::exchange(isDragged, false)) return;
  dragEnded();
}

bool ScrollRectEx::OnWheel(Vec2 steps) {
  if (!HasView()) return false;
  Vec2 by{horizontal ? -steps.x * wheelStep : 0, vertical ? -steps.y * wheelStep : 0};
  if (by == Vec2{}) return false;
  Stop();
  MoveContent(by);
  KeepInside();
  return true;
}

// --- once a frame

void ScrollRectEx::LateUpdate() {
  if (!HasView()) return;
  const float seconds = Time().realDelta;
  // A phone that turns gives it sizes that do not last, and it would be flung back from ends that are none.
  if (!isDragged && ViewArea().Size() != toldView.Size()) {
    Stop();
  } else if (seconds > 0) {
    isDragged ? Measure(seconds) : Glide(seconds);
  }
  TellMoved();
}

// Only now the content has its size.
void ScrollRectEx::Follow() {
  if (!HasView()) return;
  if (horizontalBar) ShowBar(*horizontalBar, &Vec2::x);
  if (verticalBar) ShowBar(*verticalBar, &Vec2::y);
}

void ScrollRectEx::Measure(float seconds) {
  Vec2 corner = FixedCorner(*content);
  velocity = Lerp(velocity, (corner - lastCorner) / seconds, std::min(seconds / measuredFor, 1.0f));
  lastCorner = corner;
}

void ScrollRectEx::Glide(float seconds) {
  Vec2 corner = ContentArea().Min(), by;
  for (Axis axis : {&Vec2::x, &Vec2::y}) {
    if (!Scrolls(axis)) continue;
    float& speed = velocity.*axis;
    float beyond = Beyond(axis, corner);
    if (beyond != 0 && movement == ScrollMovement::Elastic) {
      // A spring that swings back once, exactly for any length of frame.
      float pull = 2 / std::max(elasticity, 0.001f), left = std::exp(-pull * seconds);
      float away = (beyond + (speed + pull * beyond) * seconds) * left;
      speed = (speed - (speed + pull * beyond) * pull * seconds) * left;
      if (away * beyond < 0) away = 0;  // thrown back inside, where it goes on
      if (std::abs(away) < 0.5f && std::abs(speed) < slowest) away = speed = 0;
      by.*axis = away - beyond;
    } else {
      speed *= std::pow(inertia, seconds);
      if (std::abs(speed) < slowest) speed = 0;
      by.*axis = speed * seconds;
    }
    if (movement == ScrollMovement::Elastic) continue;
    Vec2 next = corner + by;
    beyond = Beyond(axis, next);
    if (beyond != 0) speed = 0;
    by.*axis -= beyond;
  }
  MoveContent(by);
}
