/*
 * Leaves a still copy of a node's pictures under the same parent, blends its colours from start to
 * end by age, and destroys the copy's own node when its time is up.
 */
#include "engine/figures/Ghost.h"

#include <algorithm>

#include "engine/frame/Ease.h"
#include "engine/frame/Time.h"

REGISTER(Ghost)

Ghost* Ghost::Leave(const Node& of, const GhostStyle& style, const std::function<bool(const Drawable&)>& accepts) {
  Node* node = Node::New("Ghost", of.Parent());
  node->SetPosition(of.Position());
  node->SetRotation(of.Rotation());
  node->SetScale(of.Scale());
  node->layer = of.layer;
  node->order = of.order == InheritedOrder ? InheritedOrder : of.order - 1;
  node->touchable = false;
  auto* ghost = node->Add<Ghost>();
  ghost->style = style;
  ghost->imprint.Take(of, accepts);
  return ghost;
}

void Ghost::Update() {
  age += Time().delta;
  if (age >= style.seconds) node->Destroy();
}

void Ghost::Draw(Painter& painter) {
  // Halfway through its time the share is already 0.75. The floor keeps zero seconds from dividing
  // by zero.
  float share = Eased(Ease::OutQuad, Clamp01(age / std::max(style.seconds, 1e-3f)));
  imprint.Draw(painter, Lerp(style.color, style.endColor, share), Lerp(style.dark, style.endDark, share));
}
