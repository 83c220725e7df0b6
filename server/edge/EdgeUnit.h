#pragma once
// A unit on the field: a player's character, one of the townspeople, a monster.
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "core/UnitStat.h"
#include "net/messages/Names.h"
#include "server/edge/Places.h"

class Account;
class EdgePlayer;

// The side that a field's boss shares with whom it has felled, until he challenges it. Auto goes for whatever is near,
// but for no ally: else who can't stand up to the boss would fall to it all night.
constexpr uint32_t truce = 16;

struct EdgeUnit {
  explicit EdgeUnit(int64_t id);
  ~EdgeUnit();

  const std::unique_ptr<network::TUnit> record;  // what clients know of it, but for where it is:
  Vec2 position, velocity, facing{-1, 0};
  std::vector<float> stats;  // by UnitStat, without weapons and buffs

  EdgePlayer* player = nullptr;  // whose character it is,
  Inhabitant nature;             // or what it does by itself
  Vec2 goal;
  double restUntil = 0;                                     // as EdgeRoom::time
  int64_t preyID = 0;                                       // whom it hunts,
  bool strikes = false;                                     // and whether it is among those who do so now
  double fleesUntil = 0;                                    // as EdgeRoom::time
  std::map<int, double> readyAt;                            // its skills, as EdgeRoom::time
  std::map<std::pair<int64_t, int>, double> hitsPaidUntil;  // by attacker and skill, for HitLimits.cpp
  std::set<int64_t> hitBy;                                  // the ids of the players who have, since it was whole
  double sparedUntil = 0;                                   // by the many on a hunting field, who take turns
  size_t linesSaid = 0;
  double silentUntil = 0;  // as EdgeRoom::time

  bool hasMoved = false, isGone = false;  // what EdgeRoom still has to tell or to do
  double toldAt = 0;

  std::map<int64_t, int64_t> pets;  // the units that a player has called, by their items

  int64_t ID() const;
  bool IsMonster() const { return !player && nature.team == Constants::TeamTag::ENEMY; }
  // By the players, who lose with the last of them: on maps tagged MULTIPLE_TARGET
  bool IsGuarded() const { return !player && !nature.ownerID && nature.team == Constants::TeamTag::PLAYER; }
  // With all buffs, and with what a weapon adds to its own skill. On the sheet nothing is multiplied yet by its
  // percents.
  std::vector<float> Sheet(const network::TItem* weapon = nullptr) const;
  float Stat(UnitStat stat, const network::TItem* weapon = nullptr) const;
  void Become(const Inhabitant& one);
  void Become(Account& account);  // also when the player's level or clothes have changed
  void TakeStats();               // shows what its stats and buffs make of it
  void Heal();                    // fully

  network::TUnit Whole() const;
  network::TUnit Vitals() const;  // health and the like, all of which clients take from a UnitPartUpdated
  network::UnitMove Movement() const;
};
