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

bool CanGrow(const network::TItem& weapon, const ResourceItem& row, int64_t gold) {
  const int level = weapon.level();
  if (level < row.maxLevel) {
    return level < GetLevelCap(weapon, row) && gold >= row.levelUpPrice.Get(level) &&
           weapon.count() >= row.levelUpCount.Get(level);
  }
  return ResourceManager::Get().IsWeaponUpgradable(row) && weapon.count() >= row.upgradeCount;
}

}  // namespace

bool CheckNewItem(const ResourceItem& weapon, bool andOldItem) {
  bool isNew = newWeapons.Contains(weapon.id);
  if (andOldItem) newWeapons.Remove(weapon.id);
  return isNew;
}

bool HasOptionPoints(const network::TItem& weapon) { return weapon.option().shuriken_option().option_point() > 0; }

bool IsWorthRaising(const network::TItem& weapon) {
  const ResourceItem* row = ResourceItem::Get(weapon.data_id());
  if (!row || weapon.level() < 1) return false;
  const bool isCarried = std::ranges::count(GetEquippedWeapons(), weapon.data_id(),
                                            [](auto& one) { return one ? one->data_id() : 0; }) > 0;
  return HasOptionPoints(weapon) || (isCarried && CanGrow(weapon, *row, MyPlayer::Get()->GameMoney()));
}

bool HasUpgradableWeapon() {
  return std::ranges::any_of(GetVisibleWeapons(0, INT_MAX), [](const ResourceItem* row) {
    const ItemPtr& weapon = MyPlayer::Get()->GetItemByDataID(row->id);
    return weapon && IsWorthRaising(*weapon);
  });
}
