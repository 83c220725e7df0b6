#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "shell/player/PlayerAchievements.h"

// What the player is guided to do next: a quest and its current step. A tap opens the list of quests.
class QuestPanel : public EventBehaviour {
  FIELDS(EventBehaviour, txtQuest, txtStep, sliderProgress, txtProgress, goDone)
  ACTIONS(OnQuest)
  REDRAWS_ON(MAP_LOADED, MY_ACHIEVEMENT_UPDATED)
 public:
  void OnQuest();

  void Refresh() override;

  // The first step whose reward is not taken, or the quest itself when all its steps are done. Null when there is none.
  static const ResourceAchievement* Current();

 private:
  Ref<Label> txtQuest, txtStep, txtProgress;
  Ref<Bar> sliderProgress;
  Ref<Node> goDone;
};
