// Using things in the field. Potions that heal share one cool-down, whoever uses them.
#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/units.pb.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/PlayState.h"
#include "ui/PopupHost.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"

bool UseItemButton::HealsHP(const ResourceItem& item) { return item.addHP > 0 || item.maxHPPercentAddHP > 0; }
bool UseItemButton::HealsMP(const ResourceItem& item) { return item.addMP > 0 || item.maxMPPercentAddMP > 0; }

namespace {

bool IsPotion(const ResourceItem& item) {
  return item.type == ItemType::POTION && (UseItemButton::HealsHP(item) || UseItemButton::HealsMP(item));
}

bool IsNeeded(const ResourceItem& potion, const network::TUnit& me) {
  return (UseItemButton::HealsHP(potion) && me.hp() != me.max_hp()) ||
         (UseItemButton::HealsMP(potion) && me.mp() != me.max_mp());
}

// False when it can't be used now. Else the next one has to wait.
bool BeginCooldown(const ResourceItem& item) {
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  const ResourceMap* map = playState.map;
  const bool isPotion = IsPotion(item);
  double& readyAt = isPotion ? *UseItemButton::PotionCooldownAt : *UseItemButton::CooldownAt;
  if (!me || me->IsDead() || me->TUnit().move_speed() <= 0 || readyAt > worldClock.ServerTime()) return false;
  if (isPotion && ((map && map->ContainsTag(Tag::NO_POTION)) || !IsNeeded(item, me->TUnit()))) return false;
  readyAt = worldClock.ServerTime() + (map ? map->potionCooltime : 0);
  return true;
}

network::UseEdgeCashItem EffectOf(int dataID) {
  network::UseEdgeCashItem use;
  use.set_data_id(dataID);
  return use;
}

// The world server takes the item and gives a proof, with which the edge server lets it take effect.
void Spend(int dataID) {
  constexpr double longest = 15, spare = 0.1;
  double& worksAt = *UseItemButton::worksAt;
  const double sentAt = worldClock.ServerTime();
  worksAt = sentAt + longest;
  network::UseCashItem request;
  request.set_item_data_id(dataID);
  request.set_request_hash(true);
  auto reply = [dataID, sentAt](const network::UseCashItem::Result& result) {
    const double now = worldClock.ServerTime();
    *UseItemButton::worksAt = now;
    if (!StatusCode::IsSuccess(result.status())) return;
    *UseItemButton::worksAt += 1.5 * (now - sentAt) + spare;  // the way to the other server is about as long
    if (result.add_items_size() > 0) showGotItems({ToPointers(result.add_items())});
    network::UseEdgeCashItem use = EffectOf(dataID);
    use.set_hash(result.hash());
    EdgeClient::Get().SendPacket(use);
  };
  auto failed = [](int) { *UseItemButton::worksAt = 0; };
  WorldClient::Get().SendPacket(nullptr, request, std::move(reply), {.failed = failed});
}

}  // namespace

void UseItemButton::UseItem(const ResourceItem* resItem, UseOptions options) {
  if (!resItem || (options.checkCondition && !BeginCooldown(*resItem))) return;
  if (!resItem->addBuffs.empty()) PopupHost::Get().ShowToast(L("UseItem_Buff", resItem->name));
  if (options.useHash)
    Spend(resItem->id);
  else
    EdgeClient::Get().SendPacket(EffectOf(resItem->id));
}
