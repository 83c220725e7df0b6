#pragma once
// The records of items and goals have four numbers each, which hold what their kind needs. These are their names:
//   if (ExtraTickets(own) > 0) ExtraTickets.Set(own, 0);
#include <cstdint>

#include "net/messages/Names.h"

template <class Record>
struct Parameter {
  int number;  // 1 to 4

  int operator()(const Record& record) const { return (record.*get[number - 1])(); }
  bool IsIn(const Record& record) const { return (record.*has[number - 1])(); }
  void Set(Record& record, int value) const { (record.*set[number - 1])(value); }
  void Clear(Record& record) const { (record.*clear[number - 1])(); }

 private:
  using R = Record;
  static constexpr int32_t (R::* get[])() const = {&R::param1, &R::param2, &R::param3, &R::param4};
  static constexpr bool (R::* has[])() const = {&R::has_param1, &R::has_param2, &R::has_param3, &R::has_param4};
  static constexpr void (R::* set[])(int32_t) = {&R::set_param1, &R::set_param2, &R::set_param3, &R::set_param4};
  static constexpr void (R::* clear[])() = {&R::clear_param1, &R::clear_param2, &R::clear_param3, &R::clear_param4};
};
using ItemParameter = Parameter<network::TItem>;
using GoalParameter = Parameter<network::TAchievement>;

constexpr GoalParameter GoalProgress{1}, PassRewardTaken{3};  // 1 once the holder of the pass has taken what it adds

// Tickets: beyond the most that one may have; when the last one came back; of a tower
constexpr ItemParameter ExtraTickets{3}, RenewedAt{4}, FloorsClimbed{1};
// What is counted anew in each day, week or month: the number of that period, and the count in it
constexpr ItemParameter CounterPeriod{1}, CounterCount{2};
// The best that was reached on a map: rules/Best.h
constexpr ItemParameter BestResult{1};
// A sheet with a gift for each day: how many were taken, and the date of the last one
constexpr ItemParameter DaysAttended{1}, LastAttended{2};
// Focused hunting: what is left of the day `FocusDay`, and what each day has
constexpr ItemParameter FocusSecondsLeft{1}, FocusSecondsADay{2}, FocusDay{4};

// The bag
constexpr ItemParameter ItemSlots{1}, GearSlots{2};
// Equipment: 1 while its owner keeps it from being used up
constexpr ItemParameter EquipmentLock{1};
// The ticket that re-rolls options: the item, cut in two (rules/Items.h), its old option and the new one
constexpr ItemParameter RerolledItemLow{1}, RerolledItemHigh{4}, RerolledOption{2}, RerollResult{3};
// A crafted weapon that its owner may keep or draw again: the group of its row, the price of another draw, and how many
// there were
constexpr ItemParameter CandidateID{1}, CandidatePrice{2}, CandidatesDrawn{3};
// What is worn of a set of titles, of numbers over a hit, or before a title
constexpr ItemParameter ChosenLook{1};
// A node of the realm's tree
constexpr ItemParameter RegisteredSeal{1};
// A pet on a dispatch
constexpr ItemParameter DispatchMap{1}, DispatchSlot{2};

// Passes: a bit for each track that was bought, and how many rewards of the first three were taken
constexpr ItemParameter BoughtTracks{1}, TrackRewardsTaken[]{{2}, {3}, {4}};
// The stalls of the day: 1 once they were renewed; what a place of them offers
constexpr ItemParameter StallsRenewed{1}, StallItem{1}, StallCount{2}, StallPrice{3}, StallCashPrice{4};
constexpr ItemParameter PackageOfToday{1};
// Patrons: the level whose gift comes each day. A package that pays by level: a bit for each step that was sent
constexpr ItemParameter DailyGiftLevel{2}, StepsSent{1};

// Fish and crops: the largest so far, and the last one. What is landed says its size at once
constexpr ItemParameter BestSize{1}, LastSize{2}, LandedSize{1};
// A field of the farm: a seed, its group of crops, and how long they take
constexpr ItemParameter PlantedSeed{1}, GrowingCrops{2}, GrowthMinutes{3};
// The dice board: its gauge, and what a throw adds. The cards: the winning one, and a bit for each that was turned
constexpr ItemParameter BoardGauge{1}, ThrowBonus{1}, ThrowMultiplier{2}, WinningCard{1}, TurnedCards{2};

// The duel ladder: opponents who were paid for; between two seasons the points of the last one
constexpr ItemParameter PaidSearches{2}, LastSeasonPoints{2};
// Where one was last; the flag that one has set
constexpr ItemParameter LastTown{1}, FlagMap{1}, FlagX{2}, FlagY{3};
constexpr ItemParameter RespawnsAt{1};
constexpr ItemParameter BadgeLit{1};  // a badge that a server lights
