// What players find: it lies on the field when the server puts it there, or bursts out of whom they have defeated.
#include "core/Geometry.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "net/messages/items.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/units.pb.h"
#include "rules/Items.h"
#include "shell/Sounds.h"
#include "ui/GlobalData.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "units/effects/FieldEffects.h"
#include "world/DropItem.h"
#include "world/GameContainer.h"

REGISTER(DropItem)
REGISTER(AutoPickupDropItem)

// --- One of them

void DropItem::Initialize(const network::TDropItem& drop, Ref<Node> pickupTarget, bool erupt) {
  node->depth = drop.pos_z();
  Initialize(drop.item(), {drop.pos_x(), drop.pos_y()}, pickupTarget, erupt);
}

void DropItem::Initialize(const network::TItem& item, Vec2 initPos, Ref<Node> target, bool erupt) {
  pickupTarget = target;
  node->SetPosition(initPos);
  landed->SetActive(false);
  const ResourceItem* known = ResourceItem::Get(item.data_id());
  picture->node->SetActive(known);
  beam->node->SetActive(known && known->grade > 1);
  if (!known) {
    LogError("ResourceItem is null! ID: {}", item.data_id());
    return OnEndPickup();
  }
  Show(*known);
  Run(Land(erupt));
}

void DropItem::Show(const ResourceItem& item) {
  picture->node->SetSize(spriteSizeFitter);
  picture->SetPicture(item.sprite.Get());
  beam->color = item.grade > 0 ? GlobalData::Get().GetGradeColor(item.grade).WithAlpha(1) : Color();
}

Routine DropItem::Land(bool erupt) {
  if (erupt) {
    float angle = Utility::RandomRange(0.0f, 2 * std::numbers::pi_v<float>);
    Vec2 inDisc = Vec2{std::cos(angle), std::sin(angle)} * std::sqrt(Utility::RandomRange(0.0f, 1.0f));
    co_await Erupt(node->Position(), node->Position() + inDisc * eruptRandomRange);
  } else {
    co_await Frames(1);
  }
  landed->SetActive(true);
  OnEndSpawn();
}

Routine DropItem::Erupt(Vec2 start, Vec2 end) {
  for (float t = 0; t <= eruptTime; t += Time().delta) {
    node->SetPosition(Utility::Parabola(start, end, parabolaHeight, Ratio(t, eruptTime)));
    co_await Frames(1);
  }
  node->SetPosition(end);
}

void AutoPickupDropItem::OnEndSpawn() {
  After(this, std::max(pickupWaitTime, 1.0f), [this] { Run(Pickup()); });
}

static Vec2 PlaceOf(const Node& target) {
  return IsOnCanvas(target) ? ToWorld(target.GlobalPosition()) : target.GlobalPosition();
}

// It backs away a little, and then takes more and more of the way that is left.
Routine DropItem::Pickup() {
  const float seconds = std::max(pickupTime, 0.5f);
  landed->SetActive(false);
  for (float t = 0; pickupTarget && t <= seconds; t += Time().delta) {
    const Vec2 left = PlaceOf(*pickupTarget) - node->GlobalPosition();
    if (left.Length() <= pickupEndDistance) break;
    node->SetPosition(node->Position() + left * Utility::EaseInBack(t / seconds, 0.8f));
    node->SetScale(1 - 0.5f * t / seconds);
    co_await Frames(1);
  }
  if (pickupTarget) node->SetGlobalPosition(PlaceOf(*pickupTarget));
  OnEndPickup();
  while (pickupTarget) {
    co_await Frames(1);
    if (pickupTarget) node->SetGlobalPosition(PlaceOf(*pickupTarget));
  }
}

void DropItem::OnEndPickup() {
  if (auto ended = std::exchange(onEndPickup, nullptr)) ended(*this);
}

void DropItem::Destroy() { GiveBack(node); }

// --- Those that the server puts on the field. It also takes them away again.

DropItem* GameContainer::GetDropItemByID(int64_t id) const {
  auto found = dropItems.find(id);
  return found == dropItems.end() ? nullptr : found->second.Get();
}

DropItem* GameContainer::CreateDropItem(const network::TDropItem& drop, bool erupt) {
  RemoveDropItem(drop.id());
  Ref<Node> attackButton;
  if (!shotSkillButtons.empty() && shotSkillButtons[0]) attackButton = shotSkillButtons[0]->node;
  auto* made = TakePooled("GroundDrop", node)->Get<DropItem>();
  made->onEndPickup = [](DropItem&) { LogInfo("OnEndPickup"); };
  made->Initialize(drop, attackButton, erupt);
  dropItems[drop.id()] = made;
  return made;
}

void GameContainer::RemoveDropItem(int64_t id) {
  if (DropItem* drop = GetDropItemByID(id)) drop->Destroy();
  dropItems.erase(id);
}

// --- Rewards

void GameContainer::HandleShowGotItems(const network::ShowGotItems& push) {
  if (!push.show_log() || push.unit_id() < 0) return;
  std::optional<Vec2> from;
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) from = me->position;
  if (MovableUnit* unit = GetUnitByID(push.unit_id())) {
    from = unit->position;
  } else if (const Vec2* place = leftUnitPos.TryGetValue(push.unit_id())) {
    from = *place;
    leftUnitPos.Remove(push.unit_id());
  }
  Run(SpawnDropItems(from, {push.items().begin(), push.items().end()}, 0));
}

// When too many fly, the oldest one makes room.
Node* GameContainer::TakeDrop(const LazyLoad<Node>& prefab) {
  constexpr int most = 32;  // of one template
  const Node* original = prefab.Get();
  Node* free = original ? TakePooled(prefab, node, {}, most) : nullptr;
  if (free || !original) return free;
  for (DropItem* old : node->AllInChildren<DropItem>()) {
    const bool isLying = std::ranges::any_of(dropItems, [old](auto& entry) { return entry.second.Get() == old; });
    if (isLying || old->node->name != original->name) continue;
    GiveBack(old->node);
    break;
  }
  return TakePooled(prefab, node, {}, most);
}

Routine GameContainer::SpawnDropItems(std::optional<Vec2> from, std::vector<network::TItem> items, float endDelay) {
  constexpr double dropItemEachSpawnDelay = 0.33;
  Ref<MyPlayerUnit> me = MyPlayerUnit::Get();
  if (!from || !me) {
    LogWarning("{}", from ? "Pickup target is invalid" : "Drop Item Init Pos is null");
    co_return;
  }
  Utility::UpdateAddItems(items);
  auto flying = std::make_shared<bool>();  // each drop holds it until it is gone, for whatever reason
  for (const network::TItem& one : items) {
    if (!me) break;  // the field is another one
    const ResourceItem* item = ResourceItem::Get(one.data_id());
    Node* made = item ? TakeDrop(item->dropItemPrefab) : nullptr;
    if (!made) continue;
    auto* drop = made->GetOrAdd<AutoPickupDropItem>();
    drop->onEndPickup = [made, flying](DropItem&) {
      PlayFX("DropItem_PickedUp");
      GiveBack(made);
    };
    drop->Initialize(one, *from, me->node, true);
    PlayFX("DropItem_Spawn");
    co_await Seconds(dropItemEachSpawnDelay);
  }
  co_await Until{[&flying] { return flying.use_count() == 1; }};
  if (endDelay > 0) co_await Seconds(endDelay);
}
