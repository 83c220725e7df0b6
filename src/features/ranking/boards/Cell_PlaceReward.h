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

// The lines that hold on the player's chain; what lasts only some days says that in place of its count.
std::vector<Reward> ToPrizes(const AddItems& lines);
