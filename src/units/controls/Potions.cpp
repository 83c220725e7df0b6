#include "units/controls/Potions.h"

#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/PlayState.h"
#include "ui/PopupHost.h"
#include "units/MyPlayerUnit.h"

bool Potions::HealsHP(const ResourceItem& item) { return item.addHP > 0 || item.maxHPPercentAddHP > 0; }
bool Potions::HealsMP(const ResourceItem& item) { return item.addMP > 0 || item.maxMPPercentAddMP > 0; }

namespace {

bool IsPotion(const ResourceItem& item) {
  return item.type == ItemType::POTION && (Potions::HealsHP(item) || Potions::HealsMP(item));
}

bool IsNeeded(const ResourceItem& potion, const network::TUnit& me) {
  return (Potions::HealsHP(potion) && me.hp() != me.max_hp()) || (Potions::HealsMP(potion) && me.mp() != me.max_mp());
}

network::UseEdgeCashItem EffectOf(int dataID) {
  network::UseEdgeCashItem use;
  use.set_data_id(dataID);
  return use;
}

// The world server takes the item and gives a proof, with which the edge server lets it take effect.
void Spend(int dataID) {
  constexpr double longest = 15, spare = 0.1;
  const double sentAt = worldClock.Time();
  *Potions::worksAt = sentAt + longest;
  network::UseCashItem request;
  request.set_item_data_id(dataID);
  request.set_request_hash(true);
  auto reply = [dataID, sentAt](const network::UseCashItem::Result& result) {
    const double now = worldClock.Time();
    *Potions::worksAt = now;
    if (!StatusCode::IsSuccess(result.status())) return;
    *Potions::worksAt += 1.5 * (now - sentAt) + spare;  // the way to the other server is about as long
    if (result.add_items_size() > 0) showGotItems({ToPointers(result.add_items())});
    network::UseEdgeCashItem use = EffectOf(dataID);
    use.set_hash(result.hash());
    EdgeClient::Get().SendPacket(use);
  };
  WorldClient::Get().SendPacket(nullptr, request, std::move(reply), {.failed = [](int) { *Potions::worksAt = 0; }});
}

}  // namespace

bool Potions::Use(const ResourceItem& item, bool useHash) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  const ResourceMap* map = playState.map;
  bool isPotion = IsPotion(item);
  double& readyAt = isPotion ? *cooldownAt : *otherCooldownAt;
  if (!me || me->IsDead() || me->TUnit().move_speed() <= 0 || readyAt > worldClock.Time()) return false;
  if (isPotion && ((map && map->ContainsTag(Tag::NO_POTION)) || !IsNeeded(item, me->TUnit()))) return false;
  readyAt = worldClock.Time() + (map ? map->potionCooltime : 0);
  UseAnyway(item, useHash);
  return true;
}

void Potions::UseAnyway(const ResourceItem& item, bool useHash) {
  if (!item.addBuffs.empty()) PopupHost::Get().ShowToast(L("UseItem_Buff", item.name));
  if (IsPotion(item)) PopupHost::Get().PlayFX("drink");
  if (useHash)
    Spend(item.id);
  else
    EdgeClient::Get().SendPacket(EffectOf(item.id));
}
