#include "engine/stage/DrawList.h"

#include <algorithm>
#include <cstdint>

#include "engine/base/Guard.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shapes.h"
#include "engine/elements/Plain.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/HidesBelow.h"
#include "engine/stage/RimMask.h"

namespace {

constexpr float drawnBeyondBounds = 64;  // outlines, shadows and badges may reach this far, in canvas units

struct Place {
  Ref<Drawable> drawable;
  Matrix matrix;
  float opacity, grey;
  int mask;  // the innermost one around it; -1 = none
  bool onCanvas, touchable;
};

struct MaskPlace {
  int around;
  Place place;
  Rect visible;  // on the canvas; what lies outside need not be drawn
};

struct Entry {
  uint64_t major, minor;
  uint32_t place;
  auto operator<=>(const Entry&) const = default;
};

// What the nodes above decide about a subtree.
struct Above {
  Matrix matrix;
  float opacity = 1, grey = 0;
  int mask = -1;
  bool onCanvas = false, touchable = true;
  Layer layer = Layer::Default;
  int order = 0, orderInGroup = 0;
  uint32_t group = 0;  // 0 = none
};

std::vector<Place> places;
std::vector<MaskPlace> masks;
std::vector<Entry> entries;
uint32_t sequence;
Rect screenRect;  // on the canvas
Rect fieldRect;   // the same in the world

Rect Around(const Matrix& matrix, const Rect& rect) {
  Vec2 center = matrix * rect.Center();
  Vec2 half{(std::abs(matrix.right.x) * rect.width + std::abs(matrix.up.x) * rect.height) / 2,
            (std::abs(matrix.right.y) * rect.width + std::abs(matrix.up.y) * rect.height) / 2};
  return Rect::Between(center - half, center + half);
}

Rect Grown(const Rect& rect, float by) { return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by}; }

// On the field
bool MayTouch(const Rect& area, const Matrix& matrix, const Drawable& drawable) {
  const Rect bounds = drawable.Bounds();
  if (bounds == Drawable::Nowhere) return false;
  const bool isKnown = bounds.width > 0 && bounds.height > 0;
  return !isKnown || Around(matrix, bounds).Overlaps(area);
}

bool MayShow(const Drawable& drawable, const Above& here) {
  if (!here.onCanvas) return MayTouch(fieldRect, here.matrix, drawable);
  const Rect around = Grown(Around(here.matrix, drawable.Bounds()), drawnBeyondBounds);
  return around.Overlaps(here.mask < 0 ? screenRect : masks[here.mask].visible);
}

uint64_t Biased(int order) { return uint64_t(std::clamp(order + 32768, 0, 65535)); }

// 8 bits of layer, 16 of order, 32 of the group or of the thing itself
uint64_t Major(Layer layer, int order, uint32_t own) { return uint64_t(layer) << 48 | Biased(order) << 32 | own; }

Entry Sorted(const Above& here) {
  uint32_t own = ++sequence;
  return {Major(here.layer, here.order, here.group ? here.group : own), Biased(here.orderInGroup) << 32 | own,
          uint32_t(places.size())};
}

// Lets the memory bring what is read next while other work goes on.
void Prefetch(const void* object) {
  constexpr size_t cacheLine = 64, lines = 3;
  for (size_t i = 0; i < lines; i++) __builtin_prefetch(static_cast<const char*>(object) + i * cacheLine);
}

void Enter(const Node& node, Above& here) {
  here.matrix = here.matrix * node.LocalMatrix();
  here.opacity = node.ignoresParents ? node.opacity : here.opacity * node.opacity;
  here.grey = node.ignoresParents ? node.grey : std::max(here.grey, node.grey);
  here.touchable = (here.touchable || node.ignoresParents) && node.touchable;
  if (node.isLifted) {
    here.mask = -1;
    here.group = 0;
  }
  if (node.layer != Layer::Inherited) here.layer = node.layer;
  if (node.order != InheritedOrder) (here.group ? here.orderInGroup : here.order) = node.order;
  if (node.isGroup && !here.group) {
    here.group = ++sequence;
    here.orderInGroup = 0;
  }
}

// Lists what the node itself shows. Returns the mask for what is below it.
int Add(const Node& node, const Above& here) {
  int maskBelow = here.mask;
  for (Component* component : node.Components()) {
    Drawable* drawable = component->AsDrawable();
    if (!drawable || !component->IsActive()) continue;
    const bool isMask = drawable->IsMask();
    if (!isMask && !MayShow(*drawable, here)) continue;
    Place place{drawable,
                here.matrix,
                here.opacity,
                here.grey,
                here.mask,
                here.onCanvas,
                here.touchable && drawable->touchable};
    if (isMask) {
      Rect visible = here.mask < 0 ? screenRect : masks[here.mask].visible;
      if (!static_cast<Mask*>(drawable)->inverted) visible = visible.CommonPart(Around(here.matrix, node.LaidRect()));
      maskBelow = int(masks.size());
      masks.push_back({here.mask, place, visible});
    } else {
      entries.push_back(Sorted(here));
      places.push_back(place);
    }
  }
  return maskBelow;
}

void Collect(const Node& node, Above here) {
  if (!here.onCanvas && node.Scale() == Vec2()) return;  // an effect that has shrunk away
  for (const Component* component : node.Components()) Prefetch(component);
  for (const Node* child : node.Children()) Prefetch(child);
  Enter(node, here);
  const int maskAround = here.mask, maskBelow = Add(node, here);
  for (Node* child : node.Children()) {
    here.mask = maskBelow != maskAround && child->Get<Uncut>() ? maskAround : maskBelow;
    if (child->IsActiveSelf() && child->MayDraw()) Collect(*child, here);
  }
}

void CollectRoot(const Node& root, const Node& canvas) {
  for (Node* child : root.Children()) {
    if (!child->IsActiveSelf()) continue;
    Above above;
    above.onCanvas = child == &canvas;
    Collect(*child, above);
  }
}

}  // namespace

void CollectStage() {
  places.clear();
  masks.clear();
  entries.clear();
  sequence = 0;
  Vec2 size = TheScreen().size;
  screenRect = {-size.x / 2, -size.y / 2, size.x, size.y};
  fieldRect = Grown(Rect::Between(ToWorld(screenRect.Min()), ToWorld(screenRect.Max())),
                    drawnBeyondBounds / CanvasUnitsPerWorldUnit);
  if (isSceneDrawn) CollectRoot(*Scene(), *SceneCanvas());
  CollectRoot(*Always(), *AlwaysCanvas());
  if (!std::ranges::is_sorted(entries)) std::ranges::sort(entries);
}

namespace {

// --- drawing

Matrix PixelsOfCanvas() {
  const Screen& screen = TheScreen();
  return Matrix::Placed(screen.pixels / 2, 0, {screen.scale, screen.scale});
}

Matrix PixelsOfWorld() {
  Vec2 origin = ToCanvas({0, 0}), unit = ToCanvas({1, 1}) - origin;
  return PixelsOfCanvas() * Matrix{{unit.x, 0}, {0, unit.y}, origin};
}

class Drawing {
 public:
  explicit Drawing(Renderer& renderer) : renderer(renderer) {}

  void Draw(const Place& place) {
    if (place.opacity <= 0) return;
    EnterMasks(place.mask);
    DrawOne(place);
  }
  void EnterMasks(int mask) {
    if (mask == entered) return;
    wanted.clear();
    for (int one = mask; one >= 0; one = masks[one].around) wanted.push_back(one);
    std::ranges::reverse(wanted);
    size_t shared = 0;
    while (shared < inside.size() && shared < wanted.size() && inside[shared] == wanted[shared]) shared++;
    for (; inside.size() > shared; inside.pop_back()) renderer.PopMask();
    for (; inside.size() < wanted.size(); inside.push_back(wanted[inside.size()])) {
      const Place& shape = masks[wanted[inside.size()]].place;
      renderer.PushMask(static_cast<const Mask&>(*shape.drawable).inverted);
      DrawOne(shape);
      renderer.MaskReady();
    }
    entered = mask;
  }

 private:
  void DrawOne(const Place& place) {
    if (place.onCanvas != onCanvas) {
      onCanvas = place.onCanvas;
      renderer.SetView(onCanvas ? PixelsOfCanvas() : PixelsOfWorld());
    }
    renderer.Begin(place.matrix, place.opacity);
    if (place.grey > 0) renderer.TakeColor(place.grey);
    Drawable& drawable = *place.drawable;
    Guard(drawable.TypeName(), "Draw", [&] { drawable.Draw(renderer); });
  }

  Renderer& renderer;
  bool onCanvas = true;
  int entered = -1;
  std::vector<int> inside, wanted;
};

struct Hiding {
  size_t entry;
  float inset;
};
std::vector<Hiding> hidings;  // the foremost things that hide what lies behind them, from the front

void FindHidings() {
  constexpr size_t most = 3;  // each takes one of the few masks
  hidings.clear();
  const std::vector<HidesBelow*>& shown = HidesBelow::Shown();
  for (size_t i = shown.empty() ? 0 : entries.size(); i-- > 0 && hidings.size() < std::min(most, shown.size());) {
    const Place& place = places[entries[i].place];
    if (!place.onCanvas || place.opacity < 1 || place.mask >= 0) continue;
    const bool isRearmost = i == 0 || places[entries[i - 1].place].drawable->node != place.drawable->node;
    if (!isRearmost) continue;  // a node may be a picture and a touch area
    auto one = std::ranges::find(shown, place.drawable->node, &HidesBelow::node);
    if (one != shown.end()) hidings.push_back({i, (*one)->inset});
  }
}

// Ground of one colour, behind all else: a frame that begins with it need not draw it.
const Box* FindGround() {
  if (entries.empty()) return nullptr;
  const Place& place = places[entries[0].place];
  const auto* box = dynamic_cast<const Box*>(place.drawable.Get());
  const bool isPlain = box && box->tones == Tones() && box->color.a == 1 && place.opacity == 1 && place.grey == 0;
  if (!isPlain || place.onCanvas || place.mask >= 0) return nullptr;
  const Rect area = Around(place.matrix, box->node->LaidRect());
  return area.Contains(fieldRect.Min()) && area.Contains(fieldRect.Max()) ? box : nullptr;
}

void MaskOut(Renderer& renderer, const Place& place, float inset) {
  renderer.PushMask(true);
  renderer.Begin(place.matrix, 1);
  DrawRectangle(renderer, Grown(place.drawable->node->LaidRect(), -inset), Color32{255, 255, 255, 255});
  renderer.MaskReady();
}

}  // namespace

void DrawStage(Renderer& renderer) {
  CollectStage();
  const Box* ground = FindGround();
  renderer.BeginFrame(TheScreen().pixels, PixelsOfCanvas(), ground ? ground->color : Color{0, 0, 0});
  FindHidings();
  for (auto [entry, inset] : hidings) MaskOut(renderer, places[entries[entry].place], inset);
  Drawing drawing(renderer);
  for (size_t i = ground ? 1 : 0; i < entries.size(); i++) {
    if (!hidings.empty() && i == hidings.back().entry) {
      drawing.EnterMasks(-1);
      renderer.PopMask();
      hidings.pop_back();
    }
    drawing.Draw(places[entries[i].place]);
  }
  drawing.EnterMasks(-1);
  renderer.EndFrame();
}

void FindBetween(const Node& back, const Node& front, const Rect& area, std::vector<InFront>& found) {
  found.clear();
  const Entry behind{.major = Major(back.layer, back.order, UINT32_MAX)};
  const uint64_t end = Major(front.layer, front.order, 0);
  for (auto entry = std::ranges::upper_bound(entries, behind); entry != entries.end() && entry->major < end; entry++) {
    const Place& place = places[entry->place];
    if (!place.drawable || place.onCanvas || place.opacity <= 0) continue;
    if (MayTouch(area, place.matrix, *place.drawable))
      found.push_back({place.drawable.Get(), place.matrix, place.opacity});
  }
}

void WalkSeen(const std::function<bool(const Seen& one)>& walk) {
  for (size_t i = entries.size(); i-- > 0;) {
    const Place& place = places[entries[i].place];
    if (!place.onCanvas || place.opacity <= 0 || !place.drawable || !place.drawable->IsActive()) continue;
    const Rect visible = place.mask < 0 ? screenRect : masks[place.mask].visible;
    const Rect area = visible.CommonPart(Around(place.matrix, place.drawable->node->LaidRect()));
    if (!walk({*place.drawable, area, place.opacity})) return;
  }
}

// --- presses

// What has shrunk to nothing is nowhere, though all points of the canvas would be its middle.
static bool IsIn(const Place& place, Vec2 point) {
  return place.matrix.Determinant() != 0 && place.drawable->IsHit(place.matrix.Inverse() * point);
}

static bool IsVisibleThrough(int mask, Vec2 point) {
  for (; mask >= 0; mask = masks[mask].around) {
    const Place& shape = masks[mask].place;
    if (!shape.drawable || IsIn(shape, point) == static_cast<const Mask&>(*shape.drawable).inverted) return false;
  }
  return true;
}

// Calls `found` for what lies at the point, from the front, until it answers false.
template <class Found>
static void WalkTouched(Vec2 point, Found&& found) {
  for (size_t i = entries.size(); i-- > 0;) {
    const Place& place = places[entries[i].place];
    if (!place.onCanvas || !place.touchable || !place.drawable || !place.drawable->IsActive()) continue;
    if (IsIn(place, point) && IsVisibleThrough(place.mask, point) && !found(place.drawable->node)) return;
  }
}

Node* TouchedAt(Vec2 canvasPoint) {
  Node* touched = nullptr;
  WalkTouched(canvasPoint, [&](Node* node) {
    touched = node;
    return false;
  });
  return touched;
}

void TouchedAt(Vec2 canvasPoint, std::vector<Ref<Node>>& nodes) {
  nodes.clear();
  WalkTouched(canvasPoint, [&](Node* node) {
    nodes.push_back(node);
    return true;
  });
}
