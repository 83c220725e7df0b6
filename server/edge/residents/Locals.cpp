#include "server/edge/residents/Locals.h"

#include <algorithm>

#include "server/edge/RoomRun.h"

Locals::~Locals() {
  for (auto& one : all) one->room = nullptr;  // which is about to go
}

Resident& Locals::Receive(LocalServers& servers, Account& one, Vec2 place) {
  return *all.emplace_back(room.run->Welcome(servers, one, place));
}

int Locals::CountAsked() const {
  return int(std::ranges::count_if(all, [](auto& one) { return one->wasAsked; }));
}

void Locals::Reduce(int most) {
  std::ranges::stable_partition(all, [](auto& one) { return one->wasAsked; });
  while (std::ssize(all) > std::max(most, 0)) all.pop_back();
}

const Ways& Locals::GetWays() {
  if (!ways) ways = std::make_unique<Ways>(room.place);
  return *ways;
}
