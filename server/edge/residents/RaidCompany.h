#pragma once
// Who waits for a party's raid gets company after some seconds: residents of a fitting level on the places that are
// free. They fight as well as the players do: each adds a part of what is done by those who keep out of red ground.
// They take no reward and no revival, go after the result, and make room for whoever comes.
#include <map>

#include "server/edge/residents/Resident.h"

class RaidCompany {
 public:
  explicit RaidCompany(EdgeRoom& room) : room(room) {}

  void Receive(EdgePlayer& player);
  std::unique_ptr<Resident> MakeMate(LocalServers& servers, Account& one) const;
  void Begin();
  void HandleHit(const EdgeUnit& target, const EdgePlayer* by, int64_t damage);
  double Part() const;  // of the damage, for each of them

 private:
  void SeeToIt(LocalServers& servers);
  bool IsWished() const;

  EdgeRoom& room;
  bool isOn = false, isUnwelcome = false;
  double nextAt = 0;                   // as EdgeRoom::time
  std::map<int64_t, double> shakenAt;  // likewise, by player
  double example = 0;                  // damage by players who were not shaken
};
