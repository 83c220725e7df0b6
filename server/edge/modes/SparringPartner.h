#pragma once
// A resident who comes to the yard for duels while a player is alone there, and fights as players do.
#include <vector>

#include "server/Players.h"

class SparringPartner {
 public:
  SparringPartner(EdgeRoom& room, EdgePlayer& guest);  // of about the guest's level
  ~SparringPartner();

  EdgePlayer player;  // without a client

  void Fight(EdgeUnit& foe);  // ten times a second

 private:
  struct Weapon {
    int64_t itemID;  // 0: bare hands
    int skillID;
  };

  void Throw(const Weapon& weapon, EdgeUnit& foe);

  std::vector<Weapon> weapons;
  double restUntil = 0;  // as EdgeRoom::time
};
