#pragma once
#include "features/ranking/Rankings.h"
#include "items/cells/RewardRow.h"

// What a band of places on a board earns.
class Cell_PlaceReward : public Component {
  FIELDS(Component, mark, txtPlaces, rewards)
 public:
  void Show(const ResourceItem& board, int group, int myPlace = 0);

 private:
  Ref<RankMark> mark;
  Ref<Label> txtPlaces;
  Ref<RewardRow> rewards;
};

// What holds on the player's chain. Titles stand in a frame, and what lasts only some days says that in place of its
// count: "7d", in the middle.
void ShowPrizes(RewardRow& row, const AddItems& lines);
