// What players find: it lies on the field when the server puts it there, or bursts out of whom they have defeated.
#include "core/Geometry.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "net/messages/items.pb.h"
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

// --- One of them

void DropItem::Initialize(const ResourceItem& item, Ref<Node> pickupTarget, bool erupt,
                          std::function<void()> onEndPickup) {
  Show(item);
  Run(Live(pickupTarget, erupt, std::move(onEndPickup)));
}

void DropItem::Show(const ResourceItem& item) {
  Color color = item.grade > 0 ? GlobalData::Get().GetGradeColor(item.grade).WithAlpha(1) : Color();
  picture->SetPicture(item.sprite.Get());
  beam->node->SetActive(item.grade > 1);
  beam->color = color;
  landed->SetActive(false);
}

Routine DropItem::Live(Ref<Node> pickupTarget, bool erupt, std::function<void()> onEndPickup) {
  if (erupt) {
    float angle = Utility::RandomRange(0.0f, 2 * std::numbers::pi_v<float>);
    Vec2 inDisc = Vec2{std::cos(angle), std::sin(angle)} * std::sqrt(Utility::RandomRange(0.0f, 1.0f));
    co_await Erupt(node->Position(), node->Position() + inDisc * eruptRandomRange);
  }
  landed->SetActive(true);
  co_await Seconds(std::max(pickupWaitTime, 1.0f));
  landed->SetActive(false);
  co_await Pickup(pickupTarget);
  onEndPickup();
}

Routine DropItem::Erupt(Vec2 start, Vec2 end) {
  for (float t = 0; t <= eruptTime; t += Time().delta) {
    node->SetPosition(Utility::Parabola(start, end, parabolaHeight, Ratio(t, eruptTime)));
    co_await Frames(1);
  }
  node->SetPosition(end);
}

// It backs away a little, and then takes more and more of the way that is left.
Routine DropItem::Pickup(Ref<Node> target) {
  const float seconds = std::max(pickupTime, 0.5f);
  for (float t = 0; target && target->IsActive() && t <= seconds; t += Time().delta) {
    Vec2 goal = target->GlobalPosition();
    Vec2 left = (IsOnCanvas(*target) ? ToWorld(goal) : goal) - node->GlobalPosition();
    if (left.Length() <= pickupEndDistance) break;
    node->SetPosition(node->Position() + left * Utility::EaseInBack(t / seconds, 0.8f));
    node->SetScale(1 - 0.5f * t / seconds);
    co_await Frames(1);
  }
}

// --- Those that the server puts on the field. It also takes them away again.

DropItem* GameContainer::GetDropItemByID(int64_t id) const {
  auto found = dropItems.find(id);
  return found == dropItems.end() ? nullptr : found->second.Get();
}

DropItem* GameContainer::CreateDropItem(const network::TDropItem& drop, bool erupt) {
  RemoveDropItem(drop.id());
  const ResourceItem* item = ResourceItem::Get(drop.item().data_id());
  if (!item) {
    LogError("ResourceItem is null! ID: {}", drop.item().data_id());
    return nullptr;
  }
  Ref<Node> bag;
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) bag = me->node;
  if (!shotSkillButtons.empty() && shotSkillButtons[0]) bag = shotSkillButtons[0]->node;
  auto* made = TakePooled("GroundDrop", node, {drop.pos_x(), drop.pos_y()})->Get<DropItem>();
  made->node->depth = drop.pos_z();
  made->Initialize(*item, bag, erupt, [made] { made->node->SetActive(false); });
  dropItems[drop.id()] = made;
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
  } else if (const Vec2* place = leftUnitPos.TryGetValue(push.unit_id())) {
    from = *place;
    leftUnitPos.Remove(push.unit_id());
  }
  Run(SpawnDropItems(from, {push.items().begin(), push.items().end()}, 0));
}

Routine GameContainer::SpawnDropItems(std::optional<Vec2> from, std::vector<network::TItem> items, float endDelay) {
  constexpr double dropItemEachSpawnDelay = 0.33;
  constexpr int most = 32;  // of one template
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
    Node* made = item ? TakePooled(item->dropItemPrefab, node, *from, most) : nullptr;
    if (!made) continue;
    made->GetOrAdd<DropItem>()->Initialize(*item, me->node, true, [made, flying] {
      PlayFX("DropItem_PickedUp");
      GiveBack(made);
    });
    PlayFX("DropItem_Spawn");
    co_await Seconds(dropItemEachSpawnDelay);
  }
  co_await Until{[&flying] { return flying.use_count() == 1; }};
  if (endDelay > 0) co_await Seconds(endDelay);
}
