#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Label.h"
#include "ui/texts/TextTimeLeft.h"

struct ResourceItem;

// What the variant of the map that the room plays is called. Null on the plain map.
const ResourceItem* VariantTitle();
std::string InColorOf(const ResourceItem& title, std::string_view text);

// Where the player is and, in rooms that end, for how long. New waves are called out.
class RoomPanel : public EventBehaviour {
  FIELDS(EventBehaviour, txtMapName, timeLeft)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  static void Greet();
  void RefreshTimer();
  void CallWave();

  Ref<Label> txtMapName;
  Ref<TextTimeLeft> timeLeft;
  int shownWave = 0;
};
