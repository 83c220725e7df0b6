#pragma once
// What the screens of game passes and season passes have in common: the head with the next goal, the ladder, claiming.
#include "engine/elements/Bar.h"
#include "features/shop/passes/PassRules.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimeLeft.h"

class PassScreen : public UIPopup {
  FIELDS(UIPopup, tabPass, imgPassBanner, imgPassIcon, txtPassName, txtPassDesc, goTimerPass, txtTimeLeft, goProgress,
         txtProgressLevel, txtProgressInfo, txtSucceed, sliderProgress, tablePassReward, btReceiveAll)
  ACTIONS(OnTabSelected, OnClickReceiveAll)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED, BUY_ITEM_SUCCESS)
 public:
  bool IsBusy() const override { return IsAsking(this); }  // rewards come one by one
  void Started() override;

 protected:
  virtual PassPtr CurrentPass() = 0;  // null when none runs
  virtual void OnTabSelected() { Refresh(); }
  virtual void OnClickReceiveAll() = 0;
  virtual bool OnClickReward(const PassData& pass, int step, int track) = 0;  // false: the reward is explained

  void ShowPass(const PassPtr& pass, int steps);
  void ShowProgress(std::string_view level, std::string_view goal, std::string_view amounts, float share);
  // True when nothing is left to do for it. Without `words` its name shows.
  bool ShowMission(const PassData& pass, bool isDone, std::string_view level, std::string_view words);
  static bool IsMissionDone(const PassData& pass);  // the one that shows
  void ScrollToStep();

  Ref<UITabBar_Old> tabPass;
  Ref<Label> txtPassName, txtPassDesc, txtProgressInfo, txtSucceed;
  Ref<TextTimeLeft> txtTimeLeft;

 private:
  void ShowRow(const PassPtr& pass, int step, Node& row);

  Ref<Image> imgPassBanner, imgPassIcon;
  Ref<Node> goTimerPass, goProgress;
  Ref<Label> txtProgressLevel;
  Ref<Bar> sliderProgress;
  Ref<UITableView> tablePassReward;
  Ref<AnimatedButton> btReceiveAll;
};
