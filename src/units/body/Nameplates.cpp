#include "units/body/Nameplates.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

REGISTER(Nameplates)

void Nameplates::LateUpdate() {
  constexpr double betweenLooks = 0.05;  // seconds; the plates glide meanwhile
  constexpr float highest = 1.6f;        // world units
  if (Time().game < nextAt) return;
  nextAt = Time().game + betweenLooks;

  plates.clear();
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    const Rect room = unit->starter->PlateRoom();
    if (room.height > 0)
      plates.push_back({unit->starter.Get(), room, {unit->starter->Importance(), -int(plates.size())}});
  }
  std::ranges::sort(plates, std::greater(), &Plate::rank);
  size_t placed = 0;
  for (Plate plate : plates) {
    const float rise = FindRoom({plates.data(), placed}, plate.room);
    plate.owner->GiveWay(rise <= highest ? rise : 0, rise > highest);
    if (rise > highest) continue;
    plate.room.y += rise;
    plates[placed++] = plate;
  }
}

// How far it has to rise.
float Nameplates::FindRoom(std::span<const Plate> placed, Rect room) {
  const float home = room.y;
  auto isInTheWay = [&room](const Plate& other) { return other.room.Overlaps(room); };
  for (auto other = placed.begin(); (other = std::ranges::find_if(placed, isInTheWay)) != placed.end();)
    room.y = other->room.Max().y;
  return room.y - home;
}
