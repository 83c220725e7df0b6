#include "world/offered/RoomStateActive.h"

#include "engine/object/Node.h"
#include "world/Room.h"

REGISTER(RoomStateActive)

void RoomStateActive::Refresh() {
  if (!Room::Get()) return;
  const std::pair<int, bool> states[] = {{RoomState::IDLE, idle},
                                         {RoomState::FINAL_READY, finalReady},
                                         {RoomState::PLAYING, playing},
                                         {RoomState::WILL_ENDED, willEnded},
                                         {RoomState::ENDED, ended}};
  bool isShown = false;
  for (auto [state, isWanted] : states) isShown |= isWanted && state == Room::Get()->State();
  node->SetActive(isShown);
}
