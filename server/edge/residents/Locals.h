#pragma once
// The residents who are in one room, and what they have in common.
#include <map>
#include <memory>
#include <vector>

#include "server/edge/residents/Resident.h"
#include "server/edge/residents/Ways.h"

struct Locals {
  explicit Locals(EdgeRoom& room) : room(room) {}
  ~Locals();  // only with the room

  EdgeRoom& room;
  std::vector<std::unique_ptr<Resident>> all;
  Resident& Receive(LocalServers& servers, Account& one, Vec2 place);
  int CountAsked() const;  // by players to come
  void Reduce(int most);   // others need the room; who was asked goes last
  const Ways& GetWays();

  // For Talk.cpp, as EdgeRoom::time
  double talkAt = 0, greetedAt = 0;
  std::map<int64_t, int> levels;  // of players, as last seen

 private:
  std::unique_ptr<Ways> ways;  // once somebody goes somewhere
};
