#pragma once
// Using things in the field. Potions that heal share one cool-down, whoever uses them.

#include "shell/scenes/AccountWatch.h"

struct ResourceItem;

struct Potions {
  static inline OfAccount<double> cooldownAt;       // when the next potion can be used, and
  static inline OfAccount<double> otherCooldownAt;  // the next of all else; in the world server's time
  static inline OfAccount<double> worksAt;          // by when the last one has had its effect, which takes two servers

  static bool HealsHP(const ResourceItem& item);
  static bool HealsMP(const ResourceItem& item);

  // False, and nothing happens, while the player's unit cannot use it or has no need of it.
  static bool Use(const ResourceItem& item, bool useHash = true);
  // Without any such check, and without a cool-down. `useHash`: the world server takes the item first.
  static void UseAnyway(const ResourceItem& item, bool useHash = true);
};
