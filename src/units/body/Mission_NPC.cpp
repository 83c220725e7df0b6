#include "units/body/Mission_NPC.h"

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "net/messages/players.pb.h"

REGISTER(Mission_NPC)

bool ConcernsMissions(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_ITEM_UPDATED) {
    const int64_t id = event.args[0].Number();
    return id == ItemIDs::MISSION_DAILY_LIMIT || id == ItemIDs::MISSION_PROMOTE_LIMIT;
  }
  auto* own = event.type == GameEventType::MY_ACHIEVEMENT_UPDATED ? event.args[0].As<network::TAchievement>() : nullptr;
  const ResourceAchievement* row = own ? ResourceAchievement::Get(own->id()) : nullptr;
  const ResourceAchievement* child = row ? ResourceAchievement::Get(row->childID) : nullptr;
  return row && (row->IsMission() || row->ContainsTag(Tag::ACH_PLAYER_MISSION_LEVEL) || (child && child->IsMission()));
}

void Mission_NPC::Refresh() {
  const MissionNews told = news();
  goCompleted->SetActive(told.completed);
  goInProgress->SetActive(told.doing && !told.completed);
  goReady->SetActive(told.ready && !told.doing && !told.completed);
}

void Mission_NPC::HandleEvent(const GameEvent& event) {
  isDirty |= ConcernsMissions(event) || event.type == GameEventType::MY_BADGES_UPDATED;
}

void Mission_NPC::LateUpdate() {
  if (std::exchange(isDirty, false)) Refresh();
}
