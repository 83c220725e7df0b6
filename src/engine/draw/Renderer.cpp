/*
 * Gathers what a frame draws into lists of vertices, indices and draw calls, and hands them to
 * Draw at the end. Quads and Triangles write their indices at once but return room in `waiting`,
 * which the caller fills afterwards. Place later turns these corners into pixels and final colours
 * with the view, matrix, opacity and light in force, so a method that changes one of these calls
 * Place first. NextCall closes a call when its texture slots are full or the clip changes. A mask
 * either narrows the clip's rectangle or takes a bit of the stencil.
 */
#include "engine/draw/Renderer.h"

#include <bit>
#include <utility>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/draw/NullRenderer.h"

namespace {

Renderer* active = nullptr;
uint32_t made = 0;

// Pixels count as covered when their centre is.
Vec2 FirstPixel(Vec2 corner) { return {std::ceil(corner.x - 0.5f), std::ceil(corner.y - 0.5f)}; }

// As one number
uint64_t ColorsOf(const Vertex& vertex) { return std::bit_cast<uint64_t>(std::array{vertex.color, vertex.dark}); }

}  // namespace

Renderer& ActiveRenderer() {
  if (!active) active = new NullRenderer;  // lives as long as whatever may still draw at the end
  return *active;
}

// Renderers have to be destroyed in the reverse order of their making, since each puts back the
// one it found.
Renderer::Renderer() : serial(++made), before(active) { active = this; }

Renderer::~Renderer() { active = before; }

void Renderer::BeginFrame(Vec2 size, const Matrix& view, Color background) {
  frame.size = size;
  frame.background = background;
  frame.vertices.clear();
  frame.indices.clear();
  frame.calls.clear();
  // Has to come before SetView, whose Place would otherwise put leftovers of an unfinished frame
  // into this one.
  waiting.clear();
  runs.clear();
  masks.clear();
  shapes = {};
  clip = {{0, 0, size.x, size.y}};
  call = {.clip = clip};
  SetView(view);
  Begin({}, 1);
}

void Renderer::SetView(const Matrix& newView) {
  Place();
  view = newView;
}

void Renderer::EndFrame() {
  Place();
  NextCall();
  Draw(frame);
}

void Renderer::Begin(const Matrix& newMatrix, float newOpacity) {
  Place();
  matrix = newMatrix;
  opacity = Color32(Color{0, 0, 0, newOpacity}).a;
  addsLight = false;
  grey = 0;
}

void Renderer::AddLight() {
  Place();
  addsLight = true;
}

void Renderer::TakeColor(float amount) {
  Place();
  grey = Color32(Color{0, 0, 0, amount}).a;
}

Vertex* Renderer::Quads(TextureId texture, int count) {
  // Waiting corners will be appended behind the placed ones, so both counts matter: with 100
  // placed and 8 waiting, the first quad gets 108 109 110 and 108 110 111.
  uint32_t first = uint32_t(frame.vertices.size() + waiting.size());
  // Comes before the indices grow, as it may begin a new call, which starts at their current end.
  // The pointer holds until `waiting` grows again or is placed.
  Vertex* vertices = Room(texture, 4 * count);
  size_t end = frame.indices.size();
  frame.indices.resize(end + 6 * size_t(count));
  for (uint32_t* index = frame.indices.data() + end; count > 0; count--, first += 4) {
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) *index++ = first + corner;
  }
  call.indexCount = uint32_t(frame.indices.size()) - call.firstIndex;
  return vertices;
}

Vertex* Renderer::Triangles(TextureId texture, int vertexCount, std::span<const uint16_t> indices) {
  uint32_t first = uint32_t(frame.vertices.size() + waiting.size());
  Vertex* vertices = Room(texture, vertexCount);
  uint32_t last = vertexCount > 0 ? vertexCount - 1 : 0;
  if (vertexCount > 0) {
    // An index that is too high becomes the last vertex, so it can't reach into the corners of
    // another object.
    for (uint32_t index : indices) frame.indices.push_back(first + std::min(index, last));
  }
  call.indexCount = uint32_t(frame.indices.size()) - call.firstIndex;
  return vertices;
}

Vertex* Renderer::Room(TextureId texture, int count) {
  runs.push_back({count, SlotOf(StackOf(texture)), uint8_t(LayerOf(texture))});
  size_t end = waiting.size();
  waiting.resize(end + count);
  return waiting.data() + end;
}

uint8_t Renderer::SlotOf(uint32_t stack) {
  for (int i = 0; i < call.stackCount; i++) {
    if (call.stacks[i] == stack) return uint8_t(i);
  }
  // `written` is carried over, since the shape of a mask may need more than one call.
  if (call.stackCount == maxStacks) NextCall(call.written);
  call.stacks[call.stackCount] = stack;
  return uint8_t(call.stackCount++);
}

void Renderer::Place() {
  if (waiting.empty()) return;
  Matrix toPixels = view * matrix;
  size_t end = frame.vertices.size();
  frame.vertices.resize(end + waiting.size());
  PlacedVertex* to = frame.vertices.data() + end;
  const Vertex* from = waiting.data();
  // The inverse can't equal the first corner's colours, so those are worked out without a special
  // case.
  uint64_t known = ~ColorsOf(*from), placed = 0;  // of the corner before, which mostly has the same
  for (const Run run : runs) {
    for (const Vertex* runEnd = from + run.count; from != runEnd; from++, to++) {
      if (const uint64_t colors = ColorsOf(*from); colors != known) {
        known = colors;
        // A corner of alpha 128 at opacity 128 gets alpha 64, and its red of 255 becomes 64 as
        // well.
        const uint8_t alpha = Times(from->color.a, opacity);
        Color32 color = Premultiplied(from->color, alpha), dark = Premultiplied(from->dark, alpha);
        // A premultiplied colour with alpha 0 hides nothing beneath it: it is added.
        if (addsLight) color.a = 0;
        // Replaces the alpha that Premultiplied has just set: this byte carries the corner's own
        // value or TakeColor's amount, whichever is greater.
        dark.a = std::max(from->dark.a, grey);
        placed = std::bit_cast<uint64_t>(std::array{color, dark});
      }
      const auto [color, dark] = std::bit_cast<std::array<Color32, 2>>(placed);
      *to = {toPixels * from->at, from->uv, color, dark, run.slot, run.layer};
    }
  }
  waiting.clear();
  runs.clear();
}

void Renderer::NextCall(uint8_t written) {
  // A call without indices is dropped, so calling this twice in a row does no harm.
  if (call.indexCount > 0) frame.calls.push_back(call);
  call = {.firstIndex = uint32_t(frame.indices.size()), .clip = clip, .written = written};
}

// Every mask has a bit of the stencil, so that a mask inside another one needs both bits, and an inverted one
// needs its bit to be clear. A shape stays there until another mask takes its bit.
void Renderer::PushMask(bool inverted) {
  Place();
  NextCall();
  // The bits in use are the lowest ones: 0b011 gives 0b100. With all eight taken the sum wraps to
  // 0.
  uint8_t bit = uint8_t(clip.tested + 1);
  if (bit) {
    Erase(std::exchange(shapes[std::countr_zero(bit)], {}));
  } else {
    LogWarning("masks are nested too deeply: one is ignored");
  }
  // Noted after Erase, so that MaskReady can drop the shape's calls and still keep the erasing
  // ones.
  masks.push_back({clip, inverted, bit, frame.calls.size(), frame.vertices.size()});
  NextCall(bit);
}

void Renderer::Erase(Calls shape) {
  for (size_t i = shape.first; i < shape.end; i++) {
    // A copy, because push_back may move the list.
    DrawCall erasing = frame.calls[i];
    erasing.erases = true;
    frame.calls.push_back(erasing);
  }
}

void Renderer::MaskReady() {
  if (masks.empty()) return;
  Place();
  NextCall();
  const Mask& mask = masks.back();
  // Either way the shape isn't drawn. With no bit left the clip stays as it was, so the mask has
  // no effect.
  if (ClipToRectangle(mask) || !mask.bit) {
    frame.calls.resize(mask.firstCall);
  } else {
    shapes[std::countr_zero(mask.bit)] = {mask.firstCall, frame.calls.size()};
    clip.tested |= mask.bit;
    // An inverted mask with bit 2 inside a plain one with bit 1 makes `tested` 3 and `expected` 1.
    if (!mask.inverted) clip.expected |= mask.bit;
  }
  // NextCall above has already given the new call the old clip.
  call.clip = clip;
}

// An upright white rectangle needs no stencil.
bool Renderer::ClipToRectangle(const Mask& mask) {
  if (mask.inverted || frame.calls.size() != mask.firstCall + 1) return false;
  const DrawCall& shape = frame.calls.back();
  if (shape.indexCount != 6 || frame.vertices.size() != mask.firstVertex + 4) return false;
  const PlacedVertex* corner = frame.vertices.data() + mask.firstVertex;
  Vec2 a = corner[0].at, b = corner[2].at;
  // Compared exactly. A mirrored rectangle passes; one turned by 90 degrees has corners 1 and 3
  // exchanged and goes to the stencil.
  bool isUpright = corner[1].at == Vec2{a.x, b.y} && corner[3].at == Vec2{b.x, a.y};
  if (!isUpright || shape.stacks[0] != 0 || corner->layer != 0) return false;
  Vec2 min{std::min(a.x, b.x), std::min(a.y, b.y)}, max{std::max(a.x, b.x), std::max(a.y, b.y)};
  // Edges at 10.4 and 20.5 become 10 and 20, which covers pixels 10 to 19. A neighbour that starts
  // at 20.5 begins with pixel 20, so they share none.
  clip.rect = clip.rect.CommonPart(Rect::Between(FirstPixel(min), FirstPixel(max)));
  return true;
}

void Renderer::PopMask() {
  if (masks.empty()) return;
  Place();
  clip = masks.back().outside;
  masks.pop_back();
  // The finished call keeps its own copy of the inner clip; the new one starts with the outer.
  NextCall();
}
