#pragma once
#include "features/ranking/Rankings.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/TextTimeLeft.h"

struct Standings {
  std::vector<int> ranks;
  std::shared_ptr<const network::GetRankings_Result> result;
};

// A board: the best three on a podium, what it is about and when it ends, all rows, and the player's own.
class RankingSheet : public Component {
  FIELDS(Component, goPodium, goAbout, txtAbout, txtUntilAt, btRewardInfo, table, goMyInfo)
  ACTIONS(OnRewardInfo)
 public:
  // Null hides the rows until they are known.
  void Show(const ResourceItem& board, const std::shared_ptr<const Standings>& standings);
  void ScrollsToTop() { table->ScrollsToTop(); }

  std::function<void()> onPeriodEnded;

 private:
  void ShowAbout(int64_t scoreSum);
  void ShowCountdown();
  void ShowPodium(const network::GetRankings_Result& result, const std::vector<int>& ranks);
  void OnRewardInfo();

  Ref<Node> goPodium, goAbout, goMyInfo;
  Ref<Label> txtAbout;
  Ref<TextTimeLeft> txtUntilAt;
  Ref<AnimatedButton> btRewardInfo;
  Ref<UITableView> table;

  const ResourceItem* board = nullptr;
};
