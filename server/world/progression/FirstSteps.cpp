#include "server/world/progression/FirstSteps.h"

#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "server/Prepared.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"

namespace {

constexpr int guidesGroup = 3000100;  // of their marks

void SetGuides(Account& account, int state) {
  for (const ResourceAchievement* mark : ResourceManager::Get().GetAchievementsByType(AchievementType::SYSTEM)) {
    if (mark->group == guidesGroup) RestartGoal(account, *mark, state);
  }
}

const Prepared guided("guided", [](Account& account) { SetGuides(account, GoalState::DOING); });

}  // namespace

void FinishQuest(Account& account, int id) {
  if (const ResourceAchievement* quest = ResourceAchievement::Get(id)) AdvanceGoal(account, *quest);
}

void PassFirstSteps(Account& account) {
  for (int id : {AchIDs::TUTORIAL_ENDED, AchIDs::TUTORIAL_UNLOCK_STATS})
    AchievementOf(account, id).set_state(GoalState::COMPLETED);
  SetGuides(account, GoalState::COMPLETED);
}
