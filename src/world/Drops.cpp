// What players find: it lies on the field when the server puts it there, or bursts out of whom they have defeated.
#include "core/Geometry.h"
#include "core/ItemIDs.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "net/rules/Items.h"
#include "units/FieldButtons.h"
#include "units/FieldEffects.h"
#include "units/MyPlayerUnit.h"
#include "world/DropItem.h"
#include "world/GameContainer.h"

REGISTER(DropItem)

// --- One of them

DropItem* DropItem::Spawn(Node* field, const network::TItem& item, Vec2 from, bool erupt, Ref<Node> target,
                          std::function<void()> done) {
  constexpr int most = 32;
  const ResourceItem* data = ResourceItem::Get(item.data_id());
  if (!data) {
    LogError("ResourceItem is null! ID: {}", item.data_id());
    return nullptr;
  }
  Node* node =
      data->dropItemPrefab ? TakePooled(data->dropItemPrefab, field, from) : TakePooled("Drop", field, from, 0, most);
  auto* drop = node ? node->Get<DropItem>() : nullptr;
  if (!drop) return nullptr;
  drop->picture->picture = FindPicture(data->id == ItemIDs::COIN ? "drop-coins" : "drop-bag");
  drop->Run(drop->Live(from, erupt, target, std::move(done)));
  return drop;
}

Routine DropItem::Live(Vec2 from, bool erupt, Ref<Node> target, std::function<void()> done) {
  float angle = Utility::RandomRange(0.0f, 2 * std::numbers::pi_v<float>), way = Utility::RandomRange(0.3f, 1.0f);
  Vec2 landing = from + Vec2{std::cos(angle) * eruptRandomRange.x, std::sin(angle) * eruptRandomRange.y} * way;
  for (float t = 0; erupt && t <= eruptTime; t += Time().delta) {
    node->SetPosition(Utility::Parabola(from, landing, parabolaHeight, Ratio(t, eruptTime)));
    co_await Frames(1);
  }
  co_await Seconds(pickupWaitTime);
  for (float t = 0; target && t <= pickupTime; t += Time().delta) {
    Vec2 goal = target->GlobalPosition();
    Vec2 left = (IsOnCanvas(*target) ? ToWorld(goal) : goal) - node->GlobalPosition();
    if (left.Length() <= pickupEndDistance) break;
    float share = Ratio(t, pickupTime);
    node->SetPosition(node->Position() + left * Utility::EaseInBack(share, 0.8f));
    node->SetScale(1 - 0.5f * share);
    co_await Frames(1);
  }
  GiveBack(node);
  if (done) done();
}

// --- Those that the server puts on the field. It also takes them away again.

DropItem* GameContainer::GetDropItemByID(int64_t id) const {
  auto found = dropItems.find(id);
  return found == dropItems.end() ? nullptr : found->second.Get();
}

DropItem* GameContainer::CreateDropItem(const network::TDropItem& drop, bool erupt) {
  RemoveDropItem(drop.id());
  Ref<Node> bag;
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) bag = me->node;
  if (!shotSkillButtons.empty() && shotSkillButtons[0]) bag = shotSkillButtons[0]->node;
  // Once it has arrived, it may already be another one.
  auto forget = [container = Ref(this), id = drop.id()] { container->dropItems.erase(id); };
  DropItem* made = DropItem::Spawn(node, drop.item(), {drop.pos_x(), drop.pos_y()}, erupt, bag, forget);
  if (made) dropItems[drop.id()] = made;
  return made;
}

void GameContainer::RemoveDropItem(int64_t id) {
  if (DropItem* drop = GetDropItemByID(id)) GiveBack(drop->node);
  dropItems.erase(id);
}

// --- Rewards

void GameContainer::HandleShowGotItems(const network::ShowGotItems& push) {
  if (!push.show_log() || push.unit_id() < 0) return;
  std::optional<Vec2> from;
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) from = me->position;
  if (MovableUnit* unit = GetUnitByID(push.unit_id())) {
    from = unit->position;
  } else if (const Vec2* place = leftUnitPos.Find(push.unit_id())) {
    from = *place;
    leftUnitPos.Remove(push.unit_id());
  }
  Run(SpawnDropItems(from, {push.items().begin(), push.items().end()}, 0));
}

Routine GameContainer::SpawnDropItems(std::optional<Vec2> from, std::vector<network::TItem> items, float endDelay) {
  constexpr double apart = 0.33;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!from || !me) co_return;
  Ref<Node> target = me->node;
  Utility::UpdateAddItems(items);
  auto flying = std::make_shared<int>(0);
  for (const network::TItem& item : items) {
    auto arrive = [flying, target] {
      --*flying;
      if (target) PlaySound("DropItem_PickedUp", target->GlobalPosition());
    };
    ++*flying;
    if (!DropItem::Spawn(node, item, *from, true, target, arrive)) {
      --*flying;
      continue;
    }
    PlaySound("DropItem_Spawn", *from);
    co_await Seconds(apart);
  }
  co_await Until{[flying] { return *flying <= 0; }};
  co_await Seconds(endDelay);
}
