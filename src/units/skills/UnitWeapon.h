#pragma once
// The ammunition of a weapon that a unit holds.
#include <algorithm>

#include "data/ResourceItem.h"

struct UnitWeapon {
  explicit UnitWeapon(const ResourceItem* resItem) : resItem(resItem) { Refill(); }  // null: it holds none

  void Refill() { Set(clipCount = resItem ? resItem->maxCount : 0); }
  void Reload() {
    if (resItem && totalAmmoCount > 0) Set(clipCount);
  }
  void AddCount(int more) { Set(std::max(count + more, 0)); }
  void Reset() { timeTemp = chargedAt = 0; }
  bool IsRechargeable() const { return count < clipCount && totalAmmoCount > 0; }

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
