/*
 * Finds the guide achievement to work on and shows its name and progress. Refresh asks Current
 * each time instead of keeping a step, so a taken reward moves the panel on with the next
 * achievement update.
 */
#include "lobby/board/QuestPanel.h"

#include <fmt/format.h>

#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Goals.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

REGISTER(QuestPanel)

static bool IsOpen(const ResourceAchievement& one) {
  // Needs a player; Current checks for one before it asks.
  const MyPlayer& me = *MyPlayer::Get();
  const bool isChapterOver = me.IsAchievementGotReward(one.mainID);
  return me.GetAchievementByDataID(one.id) && !me.IsAchievementGotReward(one.id) && !me.IsAchievementDisabled(one.id) &&
         !isChapterOver && !IsLockedByParent(me, one);
}

const ResourceAchievement* QuestPanel::Current() {
  if (!MyPlayer::Get()) return nullptr;
  const ResourceAchievement* quest = nullptr;
  for (const auto* one : ResourceManager::Get().GetAchievementsByType(AchievementType::GUIDE)) {
    // Relies on the achievements of a group standing together. An open quest with subIDs is only
    // remembered, while an open step is returned at once. If all steps of the remembered quest are
    // taken, the first entry of another group ends the search and the quest itself is returned.
    if (quest && one->group != quest->group) break;
    if (!IsOpen(*one)) continue;
    if (one->subIDs.empty()) return one;
    if (!quest) quest = one;
  }
  return quest;
}

void QuestPanel::Refresh() {
  const ResourceAchievement* step = Current();
  node->SetActive(step);
  if (!step) return;
  const ResourceAchievement* quest = ResourceAchievement::Get(step->mainID);
  int done = GoalProgress(*MyPlayer::Get()->GetAchievementByDataID(step->id));
  // Without a parent the achievement's own name serves as the heading, and its description takes
  // the place of the step.
  txtQuest->SetText(quest ? quest->name : step->name);
  txtStep->SetText(quest ? step->name : step->desc);
  sliderProgress->Set(Ratio(float(done), float(step->completeParam1)));
  txtProgress->SetText(Utility::SFormat("{0}/{1}", std::min(done, step->completeParam1), step->completeParam1));
  goDone->SetActive(MyPlayer::Get()->IsAchievementCompleted(step->id));
}

void QuestPanel::OnQuest() { OpenScreen("Popup_GuideQuest"); }
