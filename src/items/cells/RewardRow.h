#pragma once
// What there is to get, as small cells side by side. A tap explains each.
//
//   <RewardRow name="Rewards" most="4"/>        of more than `most` the last cell says "+3"; justify="Center"
//
//   rewards->Show(item.addItems.Values());      or any list of AddItem, TItem, ItemPtr: see Reward.h
//   rewards->Show({{ItemIDs::COIN, 500}});
//   rewards->ShowTaken(me->IsAchievementGotReward(id));
//
// <RewardGrid> is the same with large cells, five in a row. Items that the tables lack are left out.
#include "data/AddItems.h"
#include "items/cells/Cell_Item.h"

class RewardRow : public Component {
  FIELDS(Component, most, mostOnTablets, cell, goMore)
 public:
  int most = 0;           // 0: all
  int mostOnTablets = 0;  // on their side, where a window has the height for more; 0: as many as elsewhere

  void Show(std::vector<Reward> rewards);
  void ShowKinds(const AddItems& lines);  // by their pictures alone
  template <std::ranges::range Rewards>
  void Show(const Rewards& rewards) {
    Show(std::vector<Reward>(rewards.begin(), rewards.end()));
  }
  // After Show, which takes both back
  void ShowTaken(bool on);
  void ExplainInWords();  // a tap tells the item's name and description alone

  const std::vector<Ref<Cell_Item>>& Cells() const { return cells; }

 private:
  void ShowMore(std::span<const Reward> rest);

  Ref<Node> cell;  // the template
  Maybe<Node> goMore;
  std::vector<Ref<Cell_Item>> cells;
};
