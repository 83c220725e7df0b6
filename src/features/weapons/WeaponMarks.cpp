#include "features/weapons/WeaponMarks.h"

#include "data/ResourceManager.h"
#include "data/WeaponGrowth.h"
#include "net/messages/items.pb.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

namespace {

const BadgeSource upgradable(&GameSettings::weaponBadgeFlag, "Weapon_Upgradable", {GameEventType::MY_PLAYER_UPDATED},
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

bool HasUpgradableWeapon() {
  MyPlayer* me = MyPlayer::Get();
  return me && std::ranges::any_of(GetVisibleWeapons(0, INT_MAX), [&](const ResourceItem* row) {
           const ItemPtr& weapon = me->GetItemByDataID(row->id);
           return weapon && weapon->level() > 0 &&
                  (HasOptionPoints(*weapon) || CanGrow(*weapon, *row, me->GameMoney()));
         });
}
