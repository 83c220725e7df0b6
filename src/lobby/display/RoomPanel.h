#pragma once
#include "core/EventBehaviour.h"
#include "core/ServerMoment.h"
#include "data/ResourceMap.h"
#include "engine/elements/Label.h"
#include "ui/texts/TextTimeLeft.h"

struct ResourceItem;

// What the variant of the map that the room plays is called. Null on the plain map.
const ResourceItem* VariantTitle();
std::string InColorOf(const ResourceItem& title, std::string_view text);

// Where the player is and, in rooms that end, for how long and in which wave.
class RoomPanel : public EventBehaviour {
  FIELDS(EventBehaviour, txtMapName, txtWave, timeLeft)
  REDRAWS_ON(MAP_LOADED, MY_ROOM_UPDATED)
 public:
  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  static void MapLoadedShowToast(const ResourceMap& map);
  void RefreshTimer(const ResourceMap& map, ServerMoment untilAt);

  Ref<Label> txtMapName, txtWave;
  Ref<TextTimeLeft> timeLeft;
};
