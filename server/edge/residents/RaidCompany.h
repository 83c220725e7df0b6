#pragma once
// Who waits for a party's raid gets company after some seconds: residents of a fitting level on the places that are
// free. They fight as long as the players do most of it, take no reward and no revival, go after the result, and make
// room for whoever comes.
#include "server/edge/residents/Resident.h"

class RaidCompany {
 public:
  explicit RaidCompany(EdgeRoom& room) : room(room) {}

  void Receive(EdgePlayer& player);

 private:
  void SeeToIt(LocalServers& servers);
  bool IsWished() const;

  EdgeRoom& room;
  bool isOn = false, isUnwelcome = false;
  double nextAt = 0;  // as EdgeRoom::time
};

std::unique_ptr<Resident> MakeRaidMate(LocalServers& servers, EdgeRoom& room, Account& one);
