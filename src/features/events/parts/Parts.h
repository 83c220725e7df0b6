#pragma once
// What the screens of events share.
#include "engine/elements/Bar.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "features/events/EventRules.h"
#include "items/cells/RewardRow.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/TextTimeLeft.h"

// The player's place on an event's board; 0 when there is none, or no answer.
void AskMyRank(Component* owner, const ResourceItem* board, std::function<void(int rank)> done);

// Hides the timer's parent for what has no end. A screen that is given closes when the time is over.
void CountDownToEnd(TextTimeLeft& timer, const std::optional<DateTime>& untilAt, UIPopup* closes = nullptr);

// A goal of an event with its bar, its rewards and the button that takes them: <GoalRow/>
class GoalRow : public Component {
  FIELDS(Component, txtName, sliderProgress, rewards, btGetReward, goGotReward, goRepeat)

 public:
  void Show(const ResourceAchievement& goal, std::function<void()> claimed = {});

  Ref<Label> txtName;
  Ref<Bar> sliderProgress;
  Ref<AnimatedButton> btGetReward;

 private:
  Ref<RewardRow> rewards;
  Ref<Node> goGotReward, goRepeat;
};

// A catch or a crop: its size runs up, then what it has brought appears. <CatchCard/>
class CatchCard : public Component {
  FIELDS(Component, txtName, imgIcon, sliderSize, txtSize, goSizeParticle, goBig, goBottom, goGoods, goPoints,
         goRanking, txtTouchToClose)

 public:
  void Show(const ResourceItem& kind, bool isBig, const ResourceItem* pointItem, std::string_view touchToClose);
  void ShowRank(std::string_view label, std::string_view rank);
  Routine RunUp(int size, float barEnd, float seconds, bool isBig);
  Routine ShowRewards(bool isBig);

 private:
  Ref<Label> txtName, txtSize, txtTouchToClose;
  Ref<Image> imgIcon;
  Ref<Bar> sliderSize;
  Ref<Node> goSizeParticle, goBig, goBottom, goGoods, goPoints, goRanking;
};
std::string GetRankText(int rank);  // "???" for none
