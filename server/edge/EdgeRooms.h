#pragma once
#include <cstdint>
#include <list>
#include <vector>

#include "server/edge/EdgeRoom.h"

class EdgeRooms {
 public:
  // Both throw a Refusal when there is no such map.
  EdgeRoom& For(int mapID, EdgePlayer* guest = nullptr);  // where players meet, as long as there is space
  EdgeRoom& Open(int mapID);                              // a new one

  EdgeRoom* Find(int64_t roomID);            // null when there is none, like
  EdgePlayer* FindPlayer(int64_t playerID);  // this,
  EdgeRoom* FindAwaiting(int64_t playerID);  // and this: where a place is held for who has lost the line
  std::vector<EdgeRoom*> On(int mapID);

  void Update(double seconds);
  void EndTurn();
  void HandleStop();  // of the servers: settles what is played

 private:
  std::list<EdgeRoom> rooms;
  int64_t lastID = 0, lastUnitID = 0;
};
