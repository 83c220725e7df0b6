/*
 * Records what drawables paint as plain quads and plays them back later in other colours. Take
 * gathers the active drawables of a node and its children, sorts them by order and passes each one
 * to Add, which lets it draw into an ImprintPainter. That painter appends to `pieces` and
 * `vertices`, which must stay in step: a piece owns the next 4 * quads vertices and stores no
 * offset, so KeepSolid and Draw walk both lists together.
 */
#include "engine/figures/Imprint.h"

#include <algorithm>

#include "engine/draw/Pixels.h"

// Keeps what is drawn instead of showing it.
class ImprintPainter : public Painter {
 public:
  // Starts behind the vertices already kept, which an earlier painter has placed and which must
  // not be moved twice.
  explicit ImprintPainter(Imprint& imprint) : imprint(imprint), placed(imprint.vertices.size()) {}
  ~ImprintPainter() override { Place(); }

  void Begin(const Matrix& newMatrix, float newOpacity) override {
    // A drawable fills its vertices only after Quads has returned, so they are placed when the
    // next Begin or the destructor comes.
    Place();
    matrix = newMatrix;
    opacity = newOpacity;
    addsLight = false;
  }
  Vertex* Quads(TextureId texture, int count) override {
    imprint.pieces.push_back({texture, addsLight, size_t(count)});
    return Room(imprint.vertices, 4 * count);
  }
  // Round gauges and the like are not worth keeping.
  Vertex* Triangles(TextureId, int vertexCount, std::span<const uint16_t>) override {
    // The caller still gets room to write into, but nothing reads it.
    unused.clear();
    return Room(unused, vertexCount);
  }
  void AddLight() override { addsLight = true; }
  void PushMask(bool) override {}
  void MaskReady() override {}
  void PopMask() override {}

 private:
  static Vertex* Room(std::vector<Vertex>& in, int count) {
    in.resize(in.size() + size_t(count));
    return in.data() + in.size() - count;
  }
  void Place() {
    for (; placed < imprint.vertices.size(); placed++) {
      Vertex& vertex = imprint.vertices[placed];
      vertex.at = matrix * vertex.at;
      vertex.color.a = Times(vertex.color.a, Color32(Color{0, 0, 0, opacity}).a);
    }
  }

  Imprint& imprint;
  Matrix matrix;
  float opacity = 1;
  bool addsLight = false;
  size_t placed;
  std::vector<Vertex> unused;
};

namespace {

struct Shown {
  Drawable* drawable;
  Matrix matrix;
  float opacity;
  std::pair<int, size_t> order;  // and the place in the tree
};

void Collect(const Node& node, const Matrix& matrix, float opacity, int order, std::vector<Shown>& shown) {
  for (Component* component : node.Components()) {
    Drawable* drawable = component->AsDrawable();
    if (drawable && component->IsActive() && !drawable->IsMask()) {
      // The running number breaks ties, since the sort alone does not keep equal orders in the
      // order of the tree.
      shown.push_back({drawable, matrix, opacity, {order, shown.size()}});
    }
  }
  for (const Node* child : node.Children()) {
    if (!child->IsActiveSelf() || child->layer != Layer::Inherited) continue;
    Collect(*child, matrix * child->LocalMatrix(), opacity * child->opacity,
            child->order == InheritedOrder ? order : child->order, shown);
  }
}

Color32 Product(Color32 a, Color32 b) { return {Times(a.r, b.r), Times(a.g, b.g), Times(a.b, b.b), Times(a.a, b.a)}; }

}  // namespace

void Imprint::Take(const Node& of, const std::function<bool(const Drawable&)>& accepts) {
  std::vector<Shown> shown;
  // Starts from the identity, so the node's own place is left out, but its opacity is taken in.
  Collect(of, {}, of.opacity, 0, shown);
  if (accepts) std::erase_if(shown, [&](const Shown& one) { return !accepts(*one.drawable); });
  std::ranges::sort(shown, {}, &Shown::order);
  Clear();
  for (const Shown& one : shown) Add(*one.drawable, one.matrix, one.opacity);
}

void Imprint::Clear() {
  pieces.clear();
  vertices.clear();
}

void Imprint::Add(Drawable& drawable, const Matrix& matrix, float opacity) {
  ImprintPainter painter(*this);
  painter.Begin(matrix, opacity);
  drawable.Draw(painter);
}

void Imprint::KeepSolid(const std::function<bool(const Vertex* corners)>& keeps) {
  const Vertex* from = vertices.data();
  // `to` never passes `from`, so the vertices close up in place: with pieces of 3 and 2 quads,
  // dropping one from the first leaves 2 and 2, and 16 of 20 vertices.
  Vertex* to = vertices.data();
  for (Piece& piece : pieces) {
    const size_t quads = std::exchange(piece.quads, 0);
    for (const Vertex* end = from + 4 * quads; from != end; from += 4) {
      if (piece.addsLight || !keeps(from)) continue;
      to = std::copy_n(from, 4, to);
      piece.quads++;
    }
  }
  vertices.resize(size_t(to - vertices.data()));
  std::erase_if(pieces, [](const Piece& piece) { return piece.quads == 0; });
}

void Imprint::Draw(Painter& painter, Color32 tint, Color32 dark) const {
  const Vertex* from = vertices.data();
  for (const Piece& piece : pieces) {
    if (piece.addsLight) painter.AddLight();
    Vertex* to = painter.Quads(piece.texture, int(piece.quads));
    for (const Vertex* end = from + 4 * piece.quads; from != end; from++, to++) {
      *to = *from;
      to->color = Product(from->color, tint);
      // Only the dark colour is replaced; its alpha stays as the drawable set it.
      to->dark = {dark.r, dark.g, dark.b, from->dark.a};
    }
  }
}

Rect Imprint::Area(const Matrix& place) const {
  if (vertices.empty()) return {};
  // Starts at a corner and not at zero, which would stretch the area to the origin.
  Vec2 min = place * vertices[0].at, max = min;
  for (const Vertex& vertex : vertices) {
    Vec2 at = place * vertex.at;
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
  }
  return Rect::Between(min, max);
}
