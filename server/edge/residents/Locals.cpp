#include "server/edge/residents/Locals.h"

Locals::~Locals() {
  for (auto& one : all) one->room = nullptr;  // which is about to go
}

const Ways& Locals::GetWays() {
  if (!ways) ways = std::make_unique<Ways>(room.place);
  return *ways;
}
