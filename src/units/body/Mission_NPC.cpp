#include "units/body/Mission_NPC.h"

#include "engine/stage/Drawable.h"

REGISTER(Mission_NPC)

void Mission_NPC::Created() {
  constexpr int overNames = 5;  // and below what somebody says
  EventBehaviour::Created();
  Lift(node, Layer::Game_UI, overNames);
}

void Mission_NPC::Refresh() {
  const MissionNews told = news();
  goCompleted->SetActive(told.completed);
  goInProgress->SetActive(told.doing && !told.completed);
  goReady->SetActive(told.ready && !told.doing && !told.completed);
}
