#include "engine/stage/Stage.h"

namespace {

Screen screen;

// Marks a subtree that is measured in canvas units.
class Canvas : public Component {};

Node* MakeCanvas(Node* root) {
  Node* canvas = Node::New("Canvas");
  canvas->layer = Layer::UI;
  canvas->SetSize(screen.size);
  canvas->Add<Canvas>();
  canvas->SetParent(root);
  return canvas;
}

float CanvasUnitsInView() { return screen.size.y / 2 / std::max(fieldView.halfHeight, 0.001f); }

}  // namespace

Node* SceneCanvas() {
  static Ref<Node> canvas;
  if (!canvas) canvas = MakeCanvas(Scene());
  return canvas.Get();
}

Node* AlwaysCanvas() {
  static Node* canvas = MakeCanvas(Always());
  return canvas;
}

bool IsOnCanvas(const Node& node) { return node.GetInParents<Canvas>(); }

Rect SeenFrom(const Node& node, const Rect& canvas) {
  const Matrix inverse = node.GlobalMatrix().Inverse();
  return Rect::Between(inverse * canvas.Min(), inverse * canvas.Max());
}

const Screen& TheScreen() { return screen; }

void SetScreen(Vec2 pixels, Borders insets) {
  if (pixels.x < 1 || pixels.y < 1) return;
  float scale = std::min(pixels.x / smallestCanvas.x, pixels.y / smallestCanvas.y);
  screen = {pixels, insets, pixels / scale, scale};
  SceneCanvas()->SetSize(screen.size);
  AlwaysCanvas()->SetSize(screen.size);
}

Rect Screen::SafeArea() const {
  return Rect::Between(size * -0.5f + Vec2{insets.left, insets.bottom} / scale,
                       size * 0.5f - Vec2{insets.right, insets.top} / scale);
}

Vec2 ToCanvas(Vec2 world) { return (world - fieldView.center) * CanvasUnitsInView(); }
Vec2 ToWorld(Vec2 canvas) { return canvas / CanvasUnitsInView() + fieldView.center; }
