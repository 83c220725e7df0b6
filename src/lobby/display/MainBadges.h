#pragma once
// Asks what makes the red dots of the lobby's buttons show, one source in a frame: see shell/BadgeSource.h.
#include <deque>

#include "core/EventBus.h"

class BadgeSource;

class MainBadges {
 public:
  void Begin();  // all sources are asked anew
  void HandleEvent(GameEventType type);
  void AskNext();  // one source, when there is one to ask

 private:
  void Await(const BadgeSource* source);

  std::deque<const BadgeSource*> waiting;
};
