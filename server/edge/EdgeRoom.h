#pragma once
// A room of the edge server: a map with everybody and everything on it.
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <vector>

#include "core/Random.h"
#include "net/messages/Names.h"
#include "server/edge/EdgeUnit.h"

namespace google::protobuf {
class Message;
}
class RoomRun;

class EdgeRoom {
 public:
  EdgeRoom(Place place, int64_t id, int64_t& lastUnitID);  // of all rooms of the server
  ~EdgeRoom();

  const Place place;
  const std::unique_ptr<network::TRoom> record;  // without its players; UpdateRoom tells what has changed in it
  double time = 0;                               // seconds since it was opened
  std::unique_ptr<RoomRun> run;                  // what is played in it; never null
  SeededRandom luck;                             // by which its units walk and strike

  // --- Players. Who enters hears of the room at the end of the turn, after the reply to the request for it. That reply
  // may tell already which room it is: then it is what Introduce returns.
  void Enter(EdgePlayer& player, Vec2 position);
  network::JoinRoom_Result Introduce(EdgePlayer& player);
  void Leave(EdgePlayer& player);
  void Lose(EdgePlayer& player);     // whose line has broken: see RoomRun::holdsPlaces
  void Refresh(EdgePlayer& player);  // when the account may have changed
  const std::vector<EdgePlayer*>& Players() const { return players; }
  bool HasPlayers() const;  // else nobody is here, but for residents
  bool IsFull() const;      // residents make room
  bool IsDeserted() const;  // nobody is here or comes back, and no game goes on without them
  bool IsOver() const;      // everybody has left its game or private place, or been away for a while
  void ChooseMaster();      // when it may be another one
  // What a player has done and got in this room. Everybody in it sees that over the account's own record.
  network::TPlayerGame& GameOf(const EdgePlayer& player);
  network::TPlayerGame& GameOf(int64_t playerID);
  void ClearGame(int64_t playerID);  // but for the team

  // --- Units
  EdgeUnit& Add(const Inhabitant& one, Vec2 position);
  void Remove(EdgeUnit& unit);
  EdgeUnit* Find(int64_t unitID);     // null when there is none
  std::vector<EdgeUnit*> Monsters();  // that are alive
  std::vector<EdgeUnit*> Guarded();   // likewise
  void WalkTo(EdgeUnit& unit, Vec2 goal);
  void LookAt(EdgeUnit& unit, Vec2 point);
  Vec2 BesideOthers(Vec2 wanted, const EdgePlayer& who) const;

  // --- What players hear
  void Tell(const google::protobuf::Message& message, const EdgePlayer* except = nullptr);  // at once
  network::PackedUnitPackets& News() { return *news; }  // everybody gets all of it at the end of the turn
  void UpdateUnit(const EdgeUnit& unit, bool fixPosition = false);
  void UpdateRoom();
  void ShowState(EdgePlayer& player, int state);  // to this one, whatever the room's is

  void After(double seconds, std::function<void()> call);  // unless the room ends before

  void Update(double seconds);
  void EndTurn();

 private:
  struct Timer {
    double due;
    std::function<void()> call;
  };

  EdgeUnit& Add(Vec2 position);
  void Go(EdgePlayer& player, bool keepsPlace);
  void Keep(EdgeUnit& unit);  // for who comes back
  std::vector<EdgeUnit*> Alive(bool (EdgeUnit::*isOne)() const);
  network::TPlayer Shown(const EdgePlayer& player);  // as a member of the room
  network::TRoom Whole();
  void Welcome(EdgePlayer& player);
  void RunTimers();
  void Steer(EdgeUnit& unit);
  void Move(EdgeUnit& unit);
  void SendNews();

  int64_t& lastUnitID;
  std::vector<EdgePlayer*> players;
  std::map<int64_t, std::unique_ptr<network::TPlayerGame>> games;  // by player
  std::list<EdgeUnit> units;
  std::vector<Timer> timers;
  const std::unique_ptr<network::PackedUnitPackets> news;
  double leftAt = 0, untilStep = 0;
};
