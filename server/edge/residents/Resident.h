#pragma once
// One of those who live here, out of the house: a player like any other, but that the servers lead it. It does what a
// player's client could ask for. What it is out for is a class below this one.
#include <string>
#include <vector>

#include "server/Players.h"
#include "server/edge/EdgeRoom.h"

struct ResourceSkill;

class Resident : public EdgePlayer {
 public:
  // Beside who is met there already
  Resident(LocalServers& servers, EdgeRoom& room, Account& account, Vec2 place);
  ~Resident() override;  // goes home

  bool IsPlayed() const override { return false; }
  virtual void Live() {}     // ten times a second
  bool IsDone();             // has been out for long enough,
  bool IsAboutToGo() const;  // or nearly
  bool wasAsked = false;     // to come, by a player: others go first

  // Throws the first weapon that is ready and reaches that far, or else goes nearer. Ten times a second.
  void Fight(EdgeUnit& foe);
  void DrinkWhenHurt();  // no more often than players may
  // A monster strikes at it: its client would say whether that has hit.
  void Expect(const EdgeUnit& attacker, const ResourceSkill& skill);

  void WalkTo(Vec2 place);  // around what stands in the way
  Vec2 Destination() const { return way.empty() ? unit->goal : way.front(); }
  bool IsWalking() const { return !way.empty() || unit->velocity != Vec2(); }
  void Show(int emotionID);
  void Say(const std::string& textKey, const std::string& name = "");  // to the room

 protected:
  void Ask(const google::protobuf::Message& request);  // of the edge server, as a client

 private:
  struct Weapon {
    int64_t itemID;  // 0: bare hands
    int skillID;
  };

  void FollowWay();
  void Throw(const Weapon& weapon, EdgeUnit& foe);

  std::vector<Weapon> weapons;
  std::vector<Vec2> way;                             // the next corner last
  double restUntil = 0, leavesAt = 0, drinksAt = 0;  // as EdgeRoom::time
  bool hasFallen = false;
};
