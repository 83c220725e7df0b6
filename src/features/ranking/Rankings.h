#pragma once
// The boards on which players and clans are ranked. A board is an item row of the type RANKING or CLAN_RANKING.
//
// Links: Popup_Ranking (all general boards), Popup_Ranking:RANKING_ID, Popup_RankRewardInfo:ITEM_ID. In a list of
// your own, <RankMark/> shows a place.
#include <functional>

#include "engine/elements/Label.h"
#include "features/ranking/RankingRules.h"

void ShowRankings(const BoardChoice& choice = {});

// Asks with the loading indicator, and shows what goes wrong. `ranks` has the place of each row: 1, 2, 2, 4.
using RankingsCallback = std::function<void(const std::vector<int>& ranks, const network::GetRankings_Result& result)>;
void GetRankings(Component* owner, const network::GetRankings& request, RankingsCallback done, bool scoreFloat = false);

// A medal for the first three, a number for the others, "-" for who has no place.
class RankMark : public Component {
  FIELDS(Component, txtRank)
 public:
  void Show(int rank);

  Ref<Label> txtRank;
};
