#include "features/weapons/WeaponMarks.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "rules/WeaponGrowth.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

const BadgeSource upgradable("Weapon", {GameEventType::MY_PLAYER_UPDATED, GameEventType::MY_PLAYER_ITEM_UPDATED},
                             [] { return Weapons::HasNew(); });

// A level, or at the highest one a promotion, can be paid.
static bool CanGrow(const network::TItem& weapon) {
  const ResourceItem& row = *GetData(weapon);
  if (weapon.level() >= row.maxLevel)
    return ResourceManager::Get().IsWeaponUpgradable(row) && weapon.count() >= row.upgradeCount;
  return MyPlayer::Get()->GetItemCount(ItemIDs::COIN) >= row.levelUpPrice.Get(weapon.level()) &&
         weapon.count() >= row.levelUpCount.Get(weapon.level());
}

bool Weapons::HasNew(const network::TItem& weapon) { return weapon.option().shuriken_option().option_point() > 0; }

bool Weapons::HasNew() {
  return std::ranges::any_of(GetVisibleWeapons(0, INT_MAX), [](const ResourceItem* row) {
    const ItemPtr& weapon = MyPlayer::Get()->GetItemByDataID(row->id);
    return weapon && (HasNew(*weapon) || CanGrow(*weapon));
  });
}
