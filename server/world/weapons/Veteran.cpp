#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "rules/WeaponGrowth.h"
#include "server/Prepared.h"
#include "server/Wayfarer.h"
#include "server/model/Items.h"
#include "server/world/weapons/Weapons.h"

static network::TItem& GiveAtLevel(Account& account, const ResourceItem& row, int level, int copies) {
  Give(account, row.id, copies);
  network::TItem& weapon = OwnedWeapon(account, row.id);
  while (weapon.level() < std::min(level, row.maxLevel)) GainWeaponLevel(account, weapon);
  return weapon;
}

// Master of the first grade, on the way with the next ones, and without the last weapon of each high grade. The best
// are in hand.
const Prepared veteran("veteran", [](Account& account) {
  constexpr int materials[] = {1700101, 1700102, 1700103, 1700104, 1700105, 1700106, 1700107};
  for (int grade = 1; grade <= awakenGrade; grade++) {
    auto rows = GetVisibleWeapons(grade, grade);
    if (grade > 4 && !rows.empty()) rows.pop_back();
    int copies = 30 - 3 * grade;
    for (const ResourceItem* row : rows) {
      GiveAtLevel(account, *row, grade == 1 ? row->maxLevel : std::max(10 - grade, 4), copies);
      copies = copies / 3 + 1;
    }
  }
  for (int dataID : materials) Give(account, dataID, 40);
  TakeBestWeapons(account);
});

// With the toys of the first day in hand
const Prepared toys("toys", [](Account& account) {
  constexpr int weapons[weaponSlotCount] = {ItemIDs::TUTORIAL_FIRST_EQUIP_WEAPON, 10202, 10203, 10204, 10206};
  for (int slot = 0; slot < weaponSlotCount; slot++) {
    network::TItem& held = *account.Player().mutable_game()->mutable_equip_items(slot);
    held = weapons[slot] != 0 ? OwnedWeapon(account, weapons[slot]) : network::TItem();
  }
});

// Master of all grades, with an ultimate weapon of each element in hand.
const Prepared ultimate("ultimate", [](Account& account) {
  int slot = 0;
  for (const ResourceItem* row : GetVisibleWeapons(1, awakenGrade)) {
    network::TItem& weapon = GiveAtLevel(account, *row, row->maxLevel, 3);
    if (row->grade != awakenGrade || slot == weaponSlotCount) continue;
    AwakenTo(weapon, row->requiredAwakenEXP.Count());
    *account.Player().mutable_game()->mutable_equip_items(slot++) = weapon;
  }
});
