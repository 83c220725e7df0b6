/*
 * Moves a control's targets from their present look to the one their state asks for. FindTargets
 * records each node's rest look once, before the first change. ShowState then builds the goal from
 * that rest look and the matching changes, and Show blends between the two as its argument goes
 * from 0 to 1. Sprites, clips and visibility switch at once and are not blended.
 */
#include "ui/controls/StateTransitions.h"

#include <algorithm>

#include "engine/elements/Image.h"
#include "engine/figures/Clips.h"

REGISTER(StateTransitions)

void StateTransitions::ShowState(std::string_view state) {
  if (targets.empty()) FindTargets();
  if (state == shown) return;
  shown = state;
  // Ends a running motion at its goal, so the next one starts from a finished look.
  if (motion.IsRunning()) Show(1);
  for (Target& target : targets) {
    if (!target.node) continue;
    target.from = LookOf(*target.node);
    // Starting from the rest look keeps changes of earlier states from adding up. Within one state
    // they do combine: scales 1.2 and 0.5 for one target give 0.6 of its rest scale.
    target.to = target.rest;
    bool isHidden = false;
    const Picture* sprite = nullptr;
    for (const Change& change : changes) {
      if (change.state != state || !(change.target == target.node)) continue;
      target.to.scale *= change.scale;
      target.to.position += change.shift;
      target.to.size += change.grow;
      target.to.opacity *= change.opacity;
      target.to.color = target.to.color * change.color;
      isHidden |= change.hidden;
      if (change.sprite) sprite = change.sprite;
      if (auto* clips = target.node->Get<Clips>(); clips && !change.clip.empty()) clips->Play(change.clip);
    }
    ShowSprite(target, sprite);
    target.node->SetActive(target.isActive && !isHidden);
  }
  motion.Stop();
  if (!IsActive()) return Show(1);
  motion = Animate(this, 0, 1, seconds, [this](float way) { Show(way); }).SetRealTime();
}

// None: its own.
void StateTransitions::ShowSprite(Target& target, const Picture* sprite) {
  auto* image = target.node->Get<Image>();
  if (!image || (!sprite && !target.ownSprite)) return;
  // Saved only at the first swap; a second sprite in a row must not be taken for the image's own.
  if (!target.ownSprite) target.ownSprite = image->picture;
  image->SetPicture(sprite ? sprite : *target.ownSprite);
  if (!sprite) target.ownSprite.reset();
}

void StateTransitions::FindTargets() {
  for (Change& change : changes) {
    if (!change.target) change.target = node;
    if (std::ranges::count(targets, change.target, &Target::node) > 0) continue;
    Look look = LookOf(*change.target);
    targets.push_back({change.target, change.target->IsActiveSelf(), look, look, look});
  }
}

StateTransitions::Look StateTransitions::LookOf(const Node& node) {
  auto* drawable = node.Get<Drawable>();
  return {node.Scale(), node.Position(), node.WantedSize(), node.opacity, drawable ? drawable->color : Color()};
}

void StateTransitions::Show(float way) {
  for (const Target& target : targets) {
    if (!target.node) continue;
    target.node->SetScale(Lerp(target.from.scale, target.to.scale, way));
    target.node->SetPosition(Lerp(target.from.position, target.to.position, way));
    target.node->SetSize(Lerp(target.from.size, target.to.size, way));
    target.node->opacity = Lerp(target.from.opacity, target.to.opacity, way);
    if (auto* drawable = target.node->Get<Drawable>()) {
      drawable->color = Lerp(target.from.color, target.to.color, way);
    }
  }
}
