#include "engine/figures/Ghost.h"

#include <algorithm>

#include "engine/draw/Pixels.h"
#include "engine/frame/Ease.h"
#include "engine/frame/Time.h"

REGISTER(Ghost)

// Keeps what is drawn instead of showing it.
class GhostPainter : public Painter {
 public:
  explicit GhostPainter(Ghost& ghost) : ghost(ghost) {}
  ~GhostPainter() override { Place(); }

  void Begin(const Matrix& newMatrix, float newOpacity) override {
    Place();
    matrix = newMatrix;
    opacity = newOpacity;
    addsLight = false;
  }
  Vertex* Quads(TextureId texture, int count) override {
    ghost.pieces.push_back({texture, addsLight, size_t(count)});
    return Room(ghost.vertices, 4 * count);
  }
  // Round gauges and the like are not worth a ghost.
  Vertex* Triangles(TextureId, int vertexCount, std::span<const uint16_t>) override {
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
    for (; placed < ghost.vertices.size(); placed++) {
      Vertex& vertex = ghost.vertices[placed];
      vertex.at = matrix * vertex.at;
      vertex.color.a = Times(vertex.color.a, Color32(Color{0, 0, 0, opacity}).a);
    }
  }

  Ghost& ghost;
  Matrix matrix;
  float opacity = 1;
  bool addsLight = false;
  size_t placed = 0;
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

Ghost* Ghost::Leave(const Node& of, const GhostStyle& style, const std::function<bool(const Drawable&)>& accepts) {
  std::vector<Shown> shown;
  Collect(of, {}, of.opacity, 0, shown);
  if (accepts) std::erase_if(shown, [&](const Shown& one) { return !accepts(*one.drawable); });
  std::ranges::sort(shown, {}, &Shown::order);

  Node* node = Node::New("Ghost", of.Parent());
  node->SetPosition(of.Position());
  node->SetRotation(of.Rotation());
  node->SetScale(of.Scale());
  node->layer = of.layer;
  node->order = of.order == InheritedOrder ? InheritedOrder : of.order - 1;
  node->touchable = false;
  auto* ghost = node->Add<Ghost>();
  ghost->style = style;
  GhostPainter painter(*ghost);
  for (const Shown& one : shown) {
    painter.Begin(one.matrix, one.opacity);
    one.drawable->Draw(painter);
  }
  return ghost;
}

void Ghost::Update() {
  age += Time().delta;
  if (age >= style.seconds) node->Destroy();
}

void Ghost::Draw(Painter& painter) {
  float share = Eased(Ease::OutQuad, Clamp01(age / std::max(style.seconds, 1e-3f)));
  Color32 tint = Lerp(style.color, style.endColor, share), dark = Lerp(style.dark, style.endDark, share);
  const Vertex* from = vertices.data();
  for (const Piece& piece : pieces) {
    if (piece.addsLight) painter.AddLight();
    Vertex* to = painter.Quads(piece.texture, int(piece.quads));
    for (const Vertex* end = from + 4 * piece.quads; from != end; from++, to++) {
      *to = *from;
      to->color = Product(from->color, tint);
      to->dark = {dark.r, dark.g, dark.b, from->dark.a};
    }
  }
}
