#pragma once
// Param1 to Param4 of an item's row, by what they mean. content/tables/Tags.md tells which rows have them.
#include <algorithm>

#include "data/ResourceItem.h"

// So many of a ticket, the last ones, cost an advert each
inline int TicketsForAdverts(const ResourceItem& ticket) { return Saturate<int>(ticket.param1.Get(1)); }
inline int StakesADay(const ResourceItem& stake) { return Saturate<int>(stake.param1.Get(1)); }
inline int SlotsAtFirst(const ResourceItem& slots) { return Saturate<int>(slots.param1.Get(1)); }  // for dispatches
inline int FoundingPrice(const ResourceItem& clans) { return Saturate<int>(clans.param1.Get(1)); }
inline int GiftsADay(const ResourceItem& gifts) { return Saturate<int>(gifts.param3.Get(1)); }
inline int GiftsReceivedADay(const ResourceItem& gifts) {
  return gifts.param4.Empty() ? INT_MAX : Saturate<int>(gifts.param4.Get(1));
}
inline int PointsForNext(const ResourceItem& achievementLevel, int level) {
  return Saturate<int>(achievementLevel.param1.Get(level));
}
// The share of cards that bring another one, by how many draws of several there were in the week
inline const ConditionValue<float>& ExtraCardsBy(const ResourceItem& draws) { return draws.param1; }
inline int PointsOfSpin(const ResourceItem& wheel) { return Saturate<int>(wheel.param1.Get(1)); }
inline int FewestSteps(const ResourceItem& die) { return Saturate<int>(die.param2.Get(1)); }
inline int MostSteps(const ResourceItem& die) { return Saturate<int>(die.param3.Get(1)); }
inline int DaysOf(const ResourceItem& package) { return std::max(Saturate<int>(package.param1.Get(1)), 1); }
inline int RerollPrice(const ResourceItem& candidate) { return Saturate<int>(candidate.param2.Get(1)); }  // rubies
// Of the best of the residents
inline int BestScore(const ResourceItem& board) {
  return board.param4.Empty() ? 1000 : Saturate<int>(board.param4.Get(1));
}
