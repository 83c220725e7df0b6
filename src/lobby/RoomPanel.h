#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Label.h"
#include "ui/texts/TextTimeLeft.h"

// Where the player is and, in rooms that end, for how long. New waves are called out.
class RoomPanel : public EventBehaviour {
  FIELDS(EventBehaviour, txtMapName, timeLeft)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  void RefreshTimer();
  void CallWave();

  Ref<Label> txtMapName;
  Ref<TextTimeLeft> timeLeft;
  int shownWave = 0;
};
