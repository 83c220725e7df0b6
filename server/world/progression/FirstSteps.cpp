/*
 * Moves the goals of a player's first steps. At sign-in, gates already won are credited to the
 * guide quests about them; other code can finish a quest by its id or pass the whole beginning at
 * once. The marks of the guides are one group, set together to a single state.
 */
#include "server/world/progression/FirstSteps.h"

#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "rules/Owner.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"

constexpr int guidesGroup = 3000100;  // of their marks

static void SetGuides(Account& account, int state) {
  for (const ResourceAchievement* mark : ResourceManager::Get().GetAchievementsByType(AchievementType::SYSTEM)) {
    if (mark->group == guidesGroup) RestartGoal(account, *mark, state);
  }
}

// A gate is won once, maybe before there was a quest about it.
static void CountGates(Account& account) {
  // The list holds both the gates, of type SYSTEM, and the quests, of type GUIDE; an equal param1
  // joins them.
  const auto wins = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_WIN);
  for (const ResourceAchievement* gate : wins) {
    if (gate->type != AchievementType::SYSTEM || !HasAchieved(account, gate->id)) continue;
    for (const ResourceAchievement* quest : wins) {
      if (quest->type == AchievementType::GUIDE && quest->param1 == gate->param1) AdvanceGoal(account, *quest);
    }
  }
}

const OnSignIn onSignIn{CountGates};
const Prepared guided("guided", [](Account& account) { SetGuides(account, GoalState::DOING); });

void FinishQuest(Account& account, int id) {
  // An unknown id does nothing.
  if (const ResourceAchievement* quest = ResourceAchievement::Get(id)) AdvanceGoal(account, *quest);
}

void PassFirstSteps(Account& account) {
  // Sets the state directly, without going through AdvanceGoal.
  for (int id : {AchIDs::TUTORIAL_ENDED, AchIDs::TUTORIAL_UNLOCK_STATS})
    AchievementOf(account, id).set_state(GoalState::COMPLETED);
  SetGuides(account, GoalState::COMPLETED);
}
