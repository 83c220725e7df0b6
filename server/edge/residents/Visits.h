#pragma once
// Residents come to towns and hunting fields while few players are there: some stroll, some fish, some hunt. They keep
// away from what a player hunts, stay for some minutes, and go when enough others have come.
#include "server/edge/residents/Resident.h"

class Visits {
 public:
  explicit Visits(EdgeRoom& room) : room(room) {}

  void Receive(EdgePlayer& player);  // who is just coming finds them there

 private:
  void SeeToThem(LocalServers& servers);
  int CountWanted(const LocalServers& servers) const;
  void Invite(LocalServers& servers, std::optional<Vec2> beside = {});

  EdgeRoom& room;
  bool isOn = false;
  double nextAt = 0;  // as EdgeRoom::time
};

std::unique_ptr<Resident> MakeVisitor(LocalServers& servers, EdgeRoom& room, Account& one, Vec2 place);
