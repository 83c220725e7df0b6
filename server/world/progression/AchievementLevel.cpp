// The points that achievements bring are the experience of one item. Using it takes the next level and its reward.
#include "core/ItemIDs.h"
#include "rules/ItemParams.h"
#include "server/Prepared.h"
#include "server/world/items/Requests.h"

// Points don't pile up as an item of their own: they become experience of ACHIEVEMENT_LEVEL.
static void AddPoints(Giving& giving) {
  network::TItem& own = RecordOf(giving.me, ItemIDs::ACHIEVEMENT_LEVEL);
  own.set_count(1);
  own.set_level(std::max(own.level(), 1));
  // Added as double and then saturated, so a large gift can't overflow the int.
  own.set_exp(Saturate<int>(double(own.exp()) + double(giving.count)));
  *giving.given.Add() = giving.gift;
}

static void TakeLevel(Using& use) {
  network::TItem& own = use.Owned();
  const int need = PointsForNext(use.row, own.level());
  // A need below 1 means that there is no next level to take.
  if (need < 1 || own.exp() < need) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
  // The rest is kept: 130 points at a need of 100 leave 30. Each use takes one level.
  own.set_exp(own.exp() - need);
  own.set_level(own.level() + 1);
  use.Show(Give(use.me, use.row.addItems));
}

static void PrepareVeteran(Account& account) {
  Give(account, ItemIDs::ACHIEVEMENT_EXP, 90);
  RecordOf(account, ItemIDs::ACHIEVEMENT_LEVEL).set_level(4);
}

const RulesByKind rules{{ItemIDs::ACHIEVEMENT_EXP, AddPoints}, {ItemIDs::ACHIEVEMENT_LEVEL, TakeLevel}};
const Prepared veteran("veteran", PrepareVeteran);
