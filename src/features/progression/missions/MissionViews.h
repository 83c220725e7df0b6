#pragma once
// The parts of the mission screen that only show something.
#include "data/AddItems.h"
#include "engine/elements/Bar.h"
#include "items/cells/RewardRow.h"
#include "ui/texts/TextTimeLeft.h"
#include "units/body/UnitFigure.h"

struct ResourceAchievement;

// The seal of a grade
class MissionSeal : public Component {
  FIELDS(Component, imgSeal, txtGrade)
 public:
  void Show(const Picture* seal, int grade);

 private:
  Ref<Image> imgSeal;
  Ref<Label> txtGrade;
};

// The giver of missions, who has a few pages to say about each tab, grade and state.
class MissionGuide : public Component {
  FIELDS(Component, figure, panelSpeech, txtGuide, txtPages, goPages)
  ACTIONS(OnPage)
 public:
  void Show(int tab, int grade, int missionState);

  void Created() override;

 private:
  void OnPage(int step);
  void Greet();

  Ref<UnitFigure> figure;
  Ref<Node> panelSpeech, goPages;
  Ref<Label> txtGuide, txtPages;
  std::tuple<int, int, int> subject;
  std::vector<std::string> lines;
  int page = 0;
};

// Grade and level, with the reward that a tap on the bar takes, and how many missions are done.
class MissionDashboard : public Component {
  FIELDS(Component, seal, txtGrade, txtScore, btExp, cellLevel, cellSpecial, cellDaily)
  ACTIONS(OnReward, OnRewardInfo, OnLevelInfo)
 public:
  void Refresh();

 private:
  void OnReward();
  void OnRewardInfo();
  void OnLevelInfo();

  Ref<MissionSeal> seal;
  Ref<Label> txtGrade, txtScore;
  Ref<AnimatedButton> btExp;
  Ref<Node> cellLevel, cellSpecial, cellDaily;
};

// One mission with its time, its goals and its rewards.
class MissionCard : public Component {
  FIELDS(Component, seal, txtTitle, goTime, txtTime, timeLeft, goCompleted, goContent, goGoal, rewards, goBlocked,
         txtNextGrade, txtCondition)
  ACTIONS(OnGradeList)
 public:
  // With `lacking` it shows what the player has to master first.
  void Show(const ResourceAchievement& mission, const ResourceItem* lacking = nullptr);

 private:
  void ShowTime(const ResourceAchievement& mission);
  void ShowGoals(const ResourceAchievement& mission);
  void OnGradeList();

  Ref<MissionSeal> seal;
  Ref<Label> txtTitle, txtTime, txtNextGrade, txtCondition;
  Ref<TextTimeLeft> timeLeft;
  Ref<Node> goTime, goCompleted, goContent, goBlocked;
  Ref<Node> goGoal;  // the template
  Ref<RewardRow> rewards;
};
