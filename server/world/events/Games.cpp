// The wheel, the cards, the dice board and the farm.
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "rules/Items.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/model/Dice.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/events/Events.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// --- The wheel: a recipe whose product is opened at once. Its Param1 is the points of a spin.

bool IsWheel(const ResourceItem& row) {
  const ResourceItem* event = row.type == ItemType::RECIPE ? ResourceItem::Get(row.eventID) : nullptr;
  return event && event->PopupName().starts_with("Popup_EventRoulette") &&
         std::ranges::count(event->eventChildItemIDs, row.id);
}

// Each step of the event's ladder brings so many percents more coins.
void AddLuck(Account& account, const ResourceItem& event, Gifts& prizes) {
  const DescGroup* luck = event.descGroups.Find("EventBuff_Achievement_Desc");
  const auto steps = std::ranges::count_if(event.achievementIDs, [&](int id) { return HasAchieved(account, id); });
  for (TItem& prize : prizes) {
    if (luck && steps > 0 && prize.data_id() == ItemIDs::COIN)
      prize = GiftOf(ItemIDs::COIN, GetItemCount(prize) * (100 + int(luck->param1.Get(int(steps)))) / 100);
  }
}

void Spin(Crafting& spin) {
  const ResourceItem& event = OpenGameOf(spin.row);
  const int key = spin.row.targetItemID.Get(1);
  if (key != 0 && CountOf(spin.me, key) < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_EventRoulette_Locked"};
  PayForCraft(spin);
  Gifts prizes = Draw(spin.me, RowOf(At(spin.row.addItems.Values(), 0).id).addItems.Values(), spin.request.cnt());
  AddLuck(spin.me, event, prizes);
  spin.Show(Give(spin.me, prizes));
  AddEventPoints(spin.me, event, int(spin.row.param1.Get(1)) * spin.request.cnt());
}

// --- The cards. Which one wins is drawn only as they are turned, so the client cannot be told.

void TurnCard(Crafting& pick) {
  constexpr int losing = 1, winning = 2;  // groups of the recipe; their Param1 is the points
  const ResourceItem& event = OpenGameOf(pick.row);
  const int number = pick.request.param1();
  const auto turned = uint32_t(RecordOf(pick.me, pick.row.id).param2());
  if (pick.request.cnt() != 1 || number < 1 || number > std::min(pick.row.size, 32) || turned >> (number - 1) & 1)
    throw Refusal{StatusCode::BAD_REQUEST};
  PayForCraft(pick);
  const bool wins = Dice::Between(1, pick.row.size - std::popcount(turned)) == 1;
  RecordOf(pick.me, pick.row.id).set_param2(wins ? 0 : int(turned | 1u << (number - 1)));
  if (const AddItemGroup* prize = pick.row.addItemGroups.Find(wins ? winning : losing)) {
    pick.Show(Give(pick.me, prize->addItems));
    AddEventPoints(pick.me, event, prize->param1);
  }
}

// --- The dice board: `count` is the cell, `param1` the gauge. A ticket rolls from its Param2 to its Param3.

void Roll(Using& roll) {
  constexpr int resultID = -40, fullGauge = 100;
  const ResourceItem& event = OpenGameOf(roll.row);
  const ResourceItem& ticket = RowOf(roll.request.param1());
  const int cells = int(roll.row.addItemGroups.size());
  if (ticket.parentID != roll.row.id || cells == 0) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(roll.me, ticket.id, 1);
  TItem& board = RecordOf(roll.me, roll.row.id);
  const int multiplier = board.param1() >= fullGauge ? Dice::Between(2, 3) : 1;
  if (multiplier > 1) board.set_param1(0);
  const int steps = multiplier * Dice::Between(int(ticket.param2.Get(1)), int(ticket.param3.Get(1)));
  auto onlyLineAt = [&](int place) {
    const AddItemGroup* cell = roll.row.addItemGroups.Find(place % cells);
    return cell && cell->addItems.Count() == 1 ? cell->addItems.GetSafe(0) : nullptr;
  };
  const AddItem* stop = onlyLineAt(board.count() + steps);
  const int bonus = stop && stop->id == resultID ? stop->count : 0, end = board.count() + steps + bonus;
  auto payCell = [&](int place) {
    if (const AddItemGroup* cell = roll.row.addItemGroups.Find(place))
      roll.Show(Give(roll.me, cell->addItems, multiplier));
  };
  if (end >= cells) payCell(0);
  stop = onlyLineAt(end);
  if (stop && stop->id == roll.row.id)
    board.set_param1(std::min(board.param1() + stop->count, fullGauge));
  else if (end % cells != 0 && !(stop && stop->id == resultID))
    payCell(end % cells);
  board.set_count(end % cells);

  TItem& result = RecordOf(roll.me, resultID);
  result.set_count(steps);
  result.set_param1(bonus);
  result.set_param2(multiplier);
  AddEventPoints(roll.me, event, steps + bonus);
}

// --- The farm

void OpenFields(Account& account) {
  for (const ResourceItem* field : ResourceManager::Get().GetItemsByType(ItemType::FARM)) {
    if (field->initialOpen || HasAchieved(account, field->availableAchievementID))
      RecordOf(account, field->id).set_count(1);
  }
}

void Sow(Account& account, TItem& field, const ResourceItem& seed) {
  const bool isSunday =
      std::chrono::weekday(std::chrono::floor<std::chrono::days>(ServerDate())) == std::chrono::Sunday;
  const AddItemGroup* crops = Dice::Pick(seed.addItemGroups, [](const AddItemGroup& group) { return group.percent; });
  if (field.param1() != 0 || !crops || isSunday) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(account, seed.id, 1);
  field.set_param1(seed.id);
  field.set_param2(crops->id);
  field.set_param3(seed.minutes);
  field.set_until_at(ServerSeconds() + uint32_t(seed.minutes) * 60);
}

void Feed(Account& account, TItem& field, const ResourceItem& fertilizer, int count) {
  if (field.param1() == 0 || field.until_at() <= ServerSeconds()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(account, fertilizer.id, count);
  field.set_until_at(
      uint32_t(std::max<int64_t>(field.until_at() - int64_t(count) * fertilizer.minutes * 60, ServerSeconds())));
}

void Harvest(Using& use, TItem& field) {
  const AddItemGroup* crops = field.param1() ? RowOf(field.param1()).addItemGroups.Find(field.param2()) : nullptr;
  if (!crops || field.until_at() > ServerSeconds()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  field.set_param1(0);
  field.set_until_at(0);
  use.Show(Gather(use.me, crops->addItems));
  OpenFields(use.me);
}

void Farm(Using& use) {
  RunningEventOf(use.row);
  TItem& field = use.Owned();
  if (use.request.target_item_id() == 0) return Harvest(use, field);
  const ResourceItem& brought = RowOf(OwnedItem(use.me, use.request.target_item_id()).data_id());
  if (brought.ContainsTag(Tag::SEED)) {
    OpenGameOf(use.row);  // what grows meanwhile can still be brought in
    return Sow(use.me, field, brought);
  }
  if (!brought.ContainsTag(Tag::FERTILIZER)) throw Refusal{StatusCode::BAD_REQUEST};
  Feed(use.me, field, brought, use.request.cnt());
}

const RulesByKind rules{
    {IsWheel, Spin}, {Tag::LOTTERY, TurnCard}, {ItemType::GAME_BOARD, Roll}, {ItemType::FARM, Farm}};
const OnSignIn onSignIn{OpenFields};

}  // namespace
