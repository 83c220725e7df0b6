/*
 * Works out the luck in event games: wheel, cards, dice board, catches and crops. The functions
 * read rows of the game tables, draw through Dice where chance decides, and return what was won
 * without paying it out. Progress stays with the caller: TurnCard and RollOn change the `turned`
 * bits and the BoardPlace handed to them. MayTurn has to pass before TurnCard, which does not
 * check the number again.
 */
#include "rules/Games.h"

#include <algorithm>
#include <bit>

#include "data/ResourceItem.h"
#include "rules/Dice.h"
#include "rules/ItemParams.h"

bool IsSpin(const ResourceItem& recipe) {
  const ResourceItem* event = recipe.type == ItemType::RECIPE ? ResourceItem::Get(recipe.eventID) : nullptr;
  return event && event->PopupName().starts_with("Popup_EventRoulette") &&
         std::ranges::count(event->eventChildItemIDs, recipe.id);
}

const AddItems& WheelOf(const ResourceItem& spin) {
  static const AddItems nothing;
  const AddItem* wheel = spin.addItems.GetSafe(0);
  const ResourceItem* row = wheel ? ResourceItem::Get(wheel->id) : nullptr;
  return row ? row->addItems : nothing;
}

int LuckOfWheel(const ResourceItem& event, int steps) {
  const DescGroup* luck = event.DescGroupByKey("EventBuff_Achievement_Desc");
  return luck && steps > 0 ? int(luck->param1.Get(steps)) : 0;
}

bool MayTurn(const ResourceItem& deck, int number, uint32_t turned) {
  // The cap of 32 keeps each card within the bits of `turned`, and testing the range first keeps
  // the shift valid.
  return number >= 1 && number <= std::min(deck.size, 32) && !(turned >> (number - 1) & 1);
}

const AddItemGroup* TurnCard(const ResourceItem& deck, int number, uint32_t& turned) {
  constexpr int losing = 1, winning = 2;  // groups of the deck
  // One in as many as still lie face down: of 9 cards with 3 open, 1 in 6. The last hidden card
  // wins for certain.
  const bool wins = Dice::Between(1, deck.size - std::popcount(turned)) == 1;
  turned = wins ? 0 : turned | 1u << (number - 1);
  return deck.AddItemGroupsByID(wins ? winning : losing);
}

BoardRoll RollOn(const ResourceItem& board, const ResourceItem& die, BoardPlace& place) {
  constexpr int leadsOn = -40, fullGauge = 100;
  const int cells = int(board.addItemGroups.size());
  BoardRoll roll;
  if (place.gauge >= fullGauge) {
    roll.multiplier = Dice::Between(2, 3);
    place.gauge = 0;
  }
  roll.steps = roll.multiplier * Dice::Between(FewestSteps(die), MostSteps(die));
  auto onlyLineAt = [&](int cell) {
    const AddItemGroup* group = board.AddItemGroupsByID(cell % cells);
    return group && group->addItems.Count() == 1 ? group->addItems.GetSafe(0) : nullptr;
  };
  const AddItem* stop = onlyLineAt(place.cell + roll.steps);
  roll.bonus = stop && stop->id == leadsOn ? stop->count : 0;
  const int end = place.cell + roll.steps + roll.bonus;
  auto payCell = [&](int cell) {
    if (const AddItemGroup* group = board.AddItemGroupsByID(cell)) roll.paid.push_back(group);
  };
  // On 20 cells, 18 plus 4 steps ends at 22, so the start is paid and then cell 2. An end at 20
  // pays the start just once, as cell 0 is left out below.
  if (end >= cells) payCell(0);
  // Looked up again because a bonus may have moved the end. A second cell that leads on neither
  // moves the place further nor pays.
  stop = onlyLineAt(end);
  if (stop && stop->id == board.id)
    place.gauge = std::min(place.gauge + stop->count, fullGauge);
  else if (end % cells != 0 && !(stop && stop->id == leadsOn))
    payCell(end % cells);
  place.cell = end % cells;
  return roll;
}

Catch DrawCatch(const AddItems& lines) {
  const AddItem* line = Dice::Pick(lines.Values(), [](const AddItem& one) { return one.weight; });
  const ResourceItem* kind = line ? ResourceItem::Get(line->id) : nullptr;
  if (!kind) return {};
  // The second level of the reward columns begins at the threshold itself.
  const int size = Dice::Between(line->minSize, line->maxSize), level = size >= kind->sizeThreshold ? 2 : 1;
  const bool isFish = kind->type == ItemType::FISH;
  return {kind, size, (isFish ? kind->fishRewardItemID : kind->plantRewardItemID).Get(level),
          (isFish ? kind->fishRewardItemCount : kind->plantRewardItemCount).Get(level),
          (isFish ? kind->fishRewardPoint : kind->plantRewardPoint).Get(level)};
}

const AddItemGroup* DrawCrop(const ResourceItem& seed) {
  return Dice::Pick(seed.addItemGroups, [](const AddItemGroup& crop) { return crop.percent; });
}

double GrowthLeft(double seconds, const ResourceItem& fertilizer, int64_t count) {
  // Two of 30 minutes each turn 5400 seconds into 1800.
  return std::max(seconds - double(count) * fertilizer.minutes * 60, 0.0);
}
