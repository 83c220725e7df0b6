#pragma once
// Whoever can make a badge of the main menu show says so once, in a .cpp file:
//
//   static const BadgeSource upgradable(&GameSettings::weaponBadgeFlag, "Weapon_Upgradable", HasUpgradableWeapon);
//
// The lobby asks them all when it begins, a few in each frame; later they call Refresh themselves.
#include <string>
#include <vector>

#include "shell/GameManager.h"

class BadgeSource {
 public:
  // The badge shows while `hasNew` is true for one of its sources.
  BadgeSource(GameFlag GameSettings::* badge, const char* name, bool (*hasNew)())
      : badge(badge), name(name), hasNew(hasNew) {
    all.push_back(this);
  }
  BadgeSource(const BadgeSource&) = delete;

  GameFlag GameSettings::* const badge;
  void Refresh() const { (GameManager::Get().*badge).Set(name, hasNew()); }

  static const std::vector<const BadgeSource*>& All() { return all; }

 private:
  static inline std::vector<const BadgeSource*> all;

  const std::string name;
  bool (*const hasNew)();
};
