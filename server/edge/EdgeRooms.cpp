#include "server/edge/EdgeRooms.h"

#include <algorithm>
#include <set>

#include "engine/base/Guard.h"
#include "net/messages/rooms.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"

EdgeRoom& EdgeRooms::For(int mapID, EdgePlayer* guest) {
  for (EdgeRoom* room : On(mapID)) {
    if (guest && !room->run->IsFor(*guest)) continue;
    if (!room->IsFull() && !room->record->is_private() && room->run->IsOpen()) return *room;
  }
  return Open(mapID);
}

EdgeRoom& EdgeRooms::Open(int mapID) {
  std::optional<Place> place = FindPlace(mapID);
  if (!place) throw Refusal{StatusCode::NOT_EXIST_ROOM};
  return rooms.emplace_back(std::move(*place), ++lastID, lastUnitID);
}

EdgeRoom* EdgeRooms::Find(int64_t roomID) {
  auto found = std::ranges::find_if(rooms, [&](EdgeRoom& room) { return room.record->id() == roomID; });
  return found == rooms.end() ? nullptr : &*found;
}

EdgePlayer* EdgeRooms::FindPlayer(int64_t playerID) {
  for (EdgeRoom& room : rooms) {
    for (EdgePlayer* player : room.Players()) {
      if (player->Me().Player().id() == playerID) return player;
    }
  }
  return nullptr;
}

EdgeRoom* EdgeRooms::FindAwaiting(int64_t playerID) {
  auto found = std::ranges::find_if(rooms, [&](EdgeRoom& room) { return room.run->IsAway(playerID); });
  return found == rooms.end() ? nullptr : &*found;
}

std::vector<EdgeRoom*> EdgeRooms::On(int mapID) {
  std::vector<EdgeRoom*> found;
  for (EdgeRoom& room : rooms) {
    if (room.place.mapID == mapID) found.push_back(&room);
  }
  return found;
}

void EdgeRooms::Update(double seconds) {
  for (EdgeRoom& room : rooms) room.Update(seconds);
}

void EdgeRooms::HandleStop() {
  for (EdgeRoom& room : rooms) Guard("room", "its last moment", [&] { room.run->HandleStop(); });
}

void EdgeRooms::EndTurn() {
  for (EdgeRoom& room : rooms) room.EndTurn();
  std::set<int> waiting;  // the maps of which one room stands empty: that is enough
  rooms.remove_if(
      [&](EdgeRoom& room) { return room.IsOver() || (room.IsDeserted() && !waiting.insert(room.place.mapID).second); });
}
