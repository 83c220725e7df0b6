#pragma once
// The ammunition of a weapon that a unit holds.
#include <algorithm>

#include "data/ResourceItem.h"
#include "shell/items/ItemRules.h"
#include "units/MovableUnit.h"

struct UnitWeapon {
  UnitWeapon(MovableUnit& unit, const ItemPtr& titem)  // null: it holds none
      : unit(&unit), titem(titem), resItem(titem ? GetData(*titem) : nullptr) {
    Refill();
  }

  void Refill() { Set(clipCount = resItem ? resItem->maxCount : 0); }
  void Reload() {
    if (resItem && totalAmmoCount > 0) Set(clipCount);
  }
  void AddCount(int more) { Set(std::max(count + more, 0)); }
  void Reset() { timeTemp = chargedAt = 0; }
  bool IsRechargeable() const { return count < clipCount && totalAmmoCount > 0; }

  Ref<MovableUnit> unit;
  ItemPtr titem;
  const ResourceItem* resItem;
  int count = 0, clipCount = 0;  // in the clip, and what that holds
  int totalAmmoCount = 0;        // to spare
  bool changed = false, reloadLocked = false;
  float timeTemp = 0, chargedAt = 0;

 private:
  void Set(int newCount) {
    count = newCount;
    changed = true;
  }
};
