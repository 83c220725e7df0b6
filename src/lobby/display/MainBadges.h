#pragma once
// Asks what makes the red dots of the lobby's buttons show: see shell/BadgeSource.h.
#include <deque>
#include <string_view>

#include "core/EventBus.h"

class BadgeSource;

class MainBadges {
 public:
  static constexpr std::string_view first[] = {  // to be asked when the lobby shows, one after the other
      "Friends", "Achievements", "Clan",    "Stats",   "Weapon", "Inventory", "Event",
      "Gacha",   "Shop",         "Mailbox", "Mission", "Pet",    "RankHonor", "Collection"};
  static void Ask(std::string_view badge);

  void InitBadgeFlags();  // all dots go out
  void HandleEvent(GameEventType type);
  void AskNext();  // one source, when there is one to ask

 private:
  void Await(const BadgeSource* source);

  std::deque<const BadgeSource*> waiting;
};
