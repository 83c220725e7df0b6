#include "world/DropItem.h"

#include "core/Geometry.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"

REGISTER(DropItem)

namespace {

Vec2 PlaceOf(const Node& target) {
  return IsOnCanvas(target) ? ToWorld(target.GlobalRect().Center()) : target.GlobalPosition();
}

}  // namespace

void DropItem::Initialize(int itemID, Ref<Node> target, bool erupt, std::function<void()> then) {
  pickupTarget = target;
  onEndPickup = std::move(then);
  const ResourceItem* item = ResourceItem::Get(itemID);
  if (!item) LogError("Unknown ResourceItem: {}", itemID);
  spriteRenderer->picture = item ? item->sprite.Get() : nullptr;
  node->SetScale(1);
  StopRoutines();
  Run(Live(erupt));
}

Routine DropItem::Live(bool erupt) {
  if (erupt) co_await Erupt();
  co_await Seconds(pickupWaitTime);
  co_await Pickup();
  if (auto arrived = std::exchange(onEndPickup, {})) arrived();
}

Routine DropItem::Erupt() {
  float angle = Utility::RandomRange(0.0f, 2 * std::numbers::pi_v<float>),
        distance = std::sqrt(Utility::RandomRange(0.0f, 1.0f));
  Vec2 start = node->Position(), end = start + Vec2{std::cos(angle), std::sin(angle)} * distance * eruptRandomRange;
  for (float t = 0; t < eruptTime; t += Time().delta) {
    node->SetPosition(Utility::Parabola(start, end, parabolaHeight, t / eruptTime));
    co_await Frames(1);
  }
  node->SetPosition(end);
}

// It draws back a little before it comes, and ever faster.
Routine DropItem::Pickup() {
  constexpr float shortest = 0.5f, drawsBack = 0.8f;
  const float seconds = std::max(pickupTime, shortest);
  for (float t = 0; t <= seconds && pickupTarget; t += Time().delta) {
    Vec2 way = PlaceOf(*pickupTarget) - node->GlobalPosition();
    if (way.Length() <= pickupEndDistance) break;
    node->SetPosition(node->Position() + way * Utility::EaseInBack(t / seconds, drawsBack));
    node->SetScale(1 - 0.5f * t / seconds);
    co_await Frames(1);
  }
}
