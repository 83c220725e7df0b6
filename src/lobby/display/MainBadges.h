#pragma once
// The red dots of the lobby's buttons. What makes them show is up to features: see shell/BadgeSource.h.
#include <deque>

#include "core/EventBus.h"
#include "engine/base/Enum.h"

class BadgeSource;

ENUM(MainBadge, None, Friends, Mailbox, Clan, Event, Achievements, Pet, Collection, Mission, Gacha, Shop, Stats, Weapon,
     Inventory, RankHonor)

class MainBadges {
 public:
  static bool IsShown(MainBadge badge);  // as the player's settings want it
  static bool IsMenuShown();             // something in the menu wears a dot

  void Begin();  // all sources are asked anew
  void HandleEvent(GameEventType type);
  void AskNext();  // one source, when there is one to ask

 private:
  static inline bool hasMenuNotice = false;  // see MenuNotices

  std::deque<const BadgeSource*> waiting;
  double noticesDueAt = 0;  // Time().real; 0: nothing has changed
};
