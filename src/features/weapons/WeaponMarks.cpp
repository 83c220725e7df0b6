#include "features/weapons/WeaponMarks.h"

#include "data/ResourceManager.h"
#include "features/weapons/WeaponScreen.h"
#include "net/messages/items.pb.h"
#include "rules/WeaponGrowth.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

namespace {

const BadgeSource upgradable("Weapon", {GameEventType::MY_PLAYER_UPDATED, GameEventType::MY_PLAYER_ITEM_UPDATED},
                             HasUpgradableWeapon);

bool CanGrow(const network::TItem& weapon) {
  const MyPlayer& me = *MyPlayer::Get();
  return MayRaiseWeapon(me, weapon) || MayPromote(me, weapon);
}

}  // namespace

bool CheckNewItem(const ResourceItem& weapon, bool andOldItem) {
  bool isNew = newWeapons.Contains(weapon.id);
  if (andOldItem) newWeapons.Remove(weapon.id);
  return isNew;
}

bool HasOptionPoints(const network::TItem& weapon) { return weapon.option().shuriken_option().option_point() > 0; }

bool IsWorthRaising(const network::TItem& weapon) {
  if (weapon.level() < 1) return false;
  const bool isCarried = std::ranges::count(GetEquippedWeapons(), weapon.data_id(),
                                            [](auto& one) { return one ? one->data_id() : 0; }) > 0;
  return HasOptionPoints(weapon) || (isCarried && CanGrow(weapon));
}

bool HasUpgradableWeapon() {
  return std::ranges::any_of(GetVisibleWeapons(0, INT_MAX), [](const ResourceItem* row) {
    const ItemPtr& weapon = MyPlayer::Get()->GetItemByDataID(row->id);
    return weapon && IsWorthRaising(*weapon);
  });
}
