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

// The player's place on an event's board, 0 for none. Without an answer nothing comes.
void AskMyRank(Component* owner, const ResourceItem* board, int rankingID, std::function<void(int rank)> done,
               std::function<void()> failed = {});

// Hides the timer's parent for what has no end. A screen that is given closes when the time is over.
void CountDownToEnd(TextTimeLeft& timer, const ResourceItem& event, UIPopup* closes = nullptr);

struct GoalView {
  std::string name = {};  // in place of the goal's own
  std::string_view progress = "{0}/{1}", count = "{0}";
  int mostRewards = 1;
  bool isCapped = false;      // no more than the target
  bool marksRepeats = false;  // those that begin anew once they are rewarded
  bool isAlone = false;       // taps do nothing while another request holds back what the field hears
  ClaimOptions claim = {.view = ClaimView::List};
};

// A goal of an event with its bar and its rewards. A completed one is taken by the button "GetReward" if the row has
// one, else by a tap on a reward, and where the row is a button by that, too.
class GoalRow : public Component {
  FIELDS(Component, txtName, sliderProgress, rewards, btGetReward, goGotReward, goRepeat, hasButton)

 public:
  void Show(const ResourceAchievement& goal, const GoalView& view = {});

  Ref<AnimatedButton> btGetReward;

 private:
  void ShowRewards(const ResourceAchievement& goal, const GoalView& view, const std::function<void()>& take);

  Ref<Label> txtName;
  Ref<Bar> sliderProgress;
  Ref<RewardRow> rewards;
  Ref<Node> goGotReward, goRepeat;
  bool hasButton = false;
};

// A picture, what it stands for, and its value. <InfoCell/>
class InfoCell : public Component {
  FIELDS(Component, imgIcon, txtKey, txtValue)

 public:
  void Initialize(const Picture* sprite, std::string_view key, std::string_view value);

 private:
  Ref<Image> imgIcon;
  Ref<Label> txtKey, txtValue;
};

// A catch or a crop: its size runs up, then what it has brought appears. <CatchCard/>
class CatchCard : public Component {
  FIELDS(Component, txtName, imgIcon, sliderSize, txtSize, goSizeParticle, goBig, goBottom, cellGoods, cellPoints,
         cellRanking, txtTouchToClose)

 public:
  void Show(const ResourceItem& kind, bool isBig, const ResourceItem* pointItem, std::string_view touchToClose);
  void ShowRank(std::string_view label, std::string_view rank);
  Routine RunUp(int size, float barEnd, float seconds, bool isBig, float delay = 0);
  Routine ShowRewards(bool isBig);

 private:
  Ref<Label> txtName, txtSize, txtTouchToClose;
  Ref<Image> imgIcon;
  Ref<Bar> sliderSize;
  Ref<Node> goSizeParticle, goBig, goBottom;
  Ref<InfoCell> cellGoods, cellPoints, cellRanking;
};
std::string GetRankText(int rank);  // "???" for none
