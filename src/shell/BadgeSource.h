#pragma once
// Whoever can make a badge of the main menu show says so once, in a .cpp file:
//
//   const BadgeSource upgradable(&GameSettings::weaponBadgeFlag, "Weapon_Upgradable",
//                                {GameEventType::MY_PLAYER_UPDATED}, HasUpgradableWeapon);
//
// The lobby asks it when it begins and after each of its events, one source in a frame, and the badge goes on or off.
// MY_BADGES_UPDATED tells what no other event does: the player has looked at something, or a wait is over.
#include <algorithm>
#include <string>
#include <vector>

#include "core/EventBus.h"
#include "shell/GameManager.h"

class BadgeSource {
 public:
  // The badge shows while `hasNew` is true for one of its sources.
  BadgeSource(GameFlag GameSettings::* badge, const char* name, std::vector<GameEventType> events, bool (*hasNew)())
      : badge(badge), name(name), events(std::move(events)), hasNew(hasNew) {
    all.push_back(this);
  }
  BadgeSource(const BadgeSource&) = delete;

  bool DependsOn(GameEventType event) const { return std::ranges::find(events, event) != events.end(); }
  void Refresh() const { (GameManager::Get().*badge).Set(name, hasNew()); }

  static const std::vector<const BadgeSource*>& All() { return all; }

 private:
  static inline std::vector<const BadgeSource*> all;

  GameFlag GameSettings::* const badge;
  const std::string name;
  const std::vector<GameEventType> events;
  bool (*const hasNew)();
};
