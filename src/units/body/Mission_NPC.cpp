#include "units/body/Mission_NPC.h"

REGISTER(Mission_NPC)

void Mission_NPC::Refresh() {
  const MissionNews told = news();
  goCompleted->SetActive(told.completed);
  goInProgress->SetActive(told.doing && !told.completed);
  goReady->SetActive(told.ready && !told.doing && !told.completed);
}
