#pragma once
// Asks what makes the red dots of the lobby's buttons show: see shell/BadgeSource.h.
#include <deque>

#include "core/EventBus.h"

class BadgeSource;

class MainBadges {
 public:
  static constexpr long long count = 14;

  void InitBadgeFlags();             // all dots go out
  bool AskAtStart(long long badge);  // one after the other; false beyond the last
  void HandleEvent(GameEventType type);
  void AskNext();  // one source, when there is one to ask

 private:
  void Await(const BadgeSource* source);

  std::deque<const BadgeSource*> waiting;
};
