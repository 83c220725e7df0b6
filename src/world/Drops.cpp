// What lies and flies about on the field. Drops of the server stay until it takes them away; rewards are only shown.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "net/rules/Items.h"
#include "shell/GameManager.h"
#include "units/FieldButtons.h"
#include "units/FieldEffects.h"
#include "units/MyPlayerUnit.h"
#include "world/DropItem.h"
#include "world/GameContainer.h"

namespace {

constexpr int mostRewards = 32;  // at once; more than that nobody could tell apart

LazyLoad<Node> TemplateOf(int itemID) {
  const ResourceItem* item = ResourceItem::Get(itemID);
  return {item ? item->dropItemPrefab.name : SharedText(), "DropItem"};
}

}  // namespace

DropItem* GameContainer::GetDropItemByID(int64_t id) const {
  auto found = dropItems.find(id);
  return found == dropItems.end() ? nullptr : found->second.Get();
}

DropItem* GameContainer::CreateDropItem(const network::TDropItem& drop, bool erupt) {
  RemoveDropItem(drop.id());
  Node* made = TakePooled(TemplateOf(drop.item().data_id()), node, {drop.pos_x(), drop.pos_y()});
  if (!made) return nullptr;
  Ref<Node> taker = shotSkillButtons.empty() || !shotSkillButtons[0] ? nullptr : shotSkillButtons[0]->node;
  Ref<DropItem> item = made->GetOrAdd<DropItem>();
  dropItems[drop.id()] = item;
  item->Initialize(drop.item().data_id(), taker, erupt, [item] {
    PlaySound("DropItem_PickedUp", item->node->GlobalPosition());
    item->node->SetScale(0);
  });
  return item.Get();
}

void GameContainer::RemoveDropItem(int64_t id) {
  auto entry = dropItems.extract(id);
  if (!entry.empty() && entry.mapped()) GiveBack(entry.mapped()->node);
}

// They come out of the unit that has given them, even when that has just left.
void GameContainer::HandleGotItems(const network::ShowGotItems& got) {
  if (!got.show_log() || got.unit_id() < 0) return;
  std::optional<Vec2> from;
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) from = me->position;
  if (MovableUnit* giver = GetUnitByID(got.unit_id())) {
    from = giver->position;
  } else if (const Vec2* left = leftUnitPos.Find(got.unit_id())) {
    from = *left;
  }
  Run(SpawnDropItems(from, {got.items().begin(), got.items().end()}, 0));
}

Routine GameContainer::SpawnDropItems(std::optional<Vec2> from, std::vector<network::TItem> items, float endDelay) {
  constexpr double apart = 0.33;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!from || !me) {
    LogWarning("Drops have nowhere to come from, or nobody to go to");
    co_return;
  }
  Ref<Node> taker = me->node;
  auto flying = std::make_shared<int>(0);
  Utility::UpdateAddItems(items);
  for (const network::TItem& item : items) {
    Ref<Node> made = *flying < mostRewards && ResourceItem::Get(item.data_id())
                         ? TakePooled(TemplateOf(item.data_id()), node, *from)
                         : nullptr;
    if (!made) continue;
    ++*flying;
    made->GetOrAdd<DropItem>()->Initialize(item.data_id(), taker, true, [made, flying] {
      --*flying;
      GameManager::Get().PlayFX("DropItem_PickedUp");
      GiveBack(made.Get());
    });
    PlaySound("DropItem_Spawn", *from);
    co_await Seconds(apart);
  }
  co_await Until{[flying] { return *flying <= 0; }};
  co_await Seconds(endDelay);
}
