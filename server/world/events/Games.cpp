// The wheel, the cards, the dice board and the farm.
#include "rules/Games.h"

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/Clans.h"
#include "rules/ItemParams.h"
#include "rules/Items.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/events/Events.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// --- The wheel. The Param1 of its recipe is the points of a spin.

void AddLuck(Account& account, const ResourceItem& event, Gifts& prizes) {
  const auto steps = std::ranges::count_if(event.achievementIDs, [&](int id) { return HasAchieved(account, id); });
  const int luck = LuckOfWheel(event, int(steps));
  for (TItem& prize : prizes) {
    if (luck > 0 && prize.data_id() == ItemIDs::COIN)
      prize = GiftOf(ItemIDs::COIN, GetItemCount(prize) * (100 + luck) / 100);
  }
}

void Spin(Crafting& spin) {
  const ResourceItem& event = OpenGameOf(spin.row);
  const int key = spin.row.targetItemID.Get(1);
  if (key != 0 && CountOf(spin.me, key) < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_EventRoulette_Locked"};
  PayForCraft(spin);
  Gifts prizes = Draw(spin.me, WheelOf(spin.row).Values(), spin.request.cnt());
  AddLuck(spin.me, event, prizes);
  spin.Show(Give(spin.me, prizes));
  AddEventPoints(spin.me, event, Saturate<int>(int64_t(PointsOfSpin(spin.row)) * spin.request.cnt()));
}

// --- The cards: the Param1 of a prize is the points

void Turn(Crafting& pick) {
  const ResourceItem& event = OpenGameOf(pick.row);
  const int number = pick.request.param1();
  auto turned = uint32_t(TurnedCards(RecordOf(pick.me, pick.row.id)));
  if (pick.request.cnt() != 1 || !MayTurn(pick.row, number, turned)) throw Refusal{StatusCode::BAD_REQUEST};
  PayForCraft(pick);
  const AddItemGroup* prize = TurnCard(pick.row, number, turned);
  TurnedCards.Set(RecordOf(pick.me, pick.row.id), int(turned));
  if (!prize) return;
  pick.Show(Give(pick.me, prize->addItems));
  AddEventPoints(pick.me, event, prize->param1);
}

// --- The dice board: `count` is the cell

void Roll(Using& use) {
  constexpr int resultID = -40;
  const ResourceItem& event = OpenGameOf(use.row);
  const ResourceItem& die = RowOf(use.request.param1());
  if (die.parentID != use.row.id || use.row.addItemGroups.empty()) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(use.me, die.id, 1);
  TItem& board = RecordOf(use.me, use.row.id);
  BoardPlace place{board.count(), BoardGauge(board)};
  const BoardRoll roll = RollOn(use.row, die, place);
  board.set_count(place.cell);
  BoardGauge.Set(board, place.gauge);
  for (const AddItemGroup* cell : roll.paid) use.Show(Give(use.me, cell->addItems, roll.multiplier));

  TItem& result = RecordOf(use.me, resultID);
  result.set_count(roll.steps);
  ThrowBonus.Set(result, roll.bonus);
  ThrowMultiplier.Set(result, roll.multiplier);
  AddEventPoints(use.me, event, roll.steps + roll.bonus);
}

// --- The farm

void OpenFields(Account& account) {
  for (const ResourceItem* field : ResourceManager::Get().GetItemsByType(ItemType::FARM)) {
    if (field->initialOpen || HasAchieved(account, field->availableAchievementID))
      RecordOf(account, field->id).set_count(1);
  }
}

void Sow(Account& account, TItem& field, const ResourceItem& seed) {
  const AddItemGroup* crops = DrawCrop(seed);
  if (PlantedSeed(field) != 0 || !crops || IsSunday(ServerDate())) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(account, seed.id, 1);
  PlantedSeed.Set(field, seed.id);
  GrowingCrops.Set(field, crops->id);
  GrowthMinutes.Set(field, seed.minutes);
  field.set_until_at(ServerSeconds() + uint32_t(seed.minutes) * 60);
}

void Feed(Account& account, TItem& field, const ResourceItem& fertilizer, int count) {
  if (PlantedSeed(field) == 0 || field.until_at() <= ServerSeconds()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(account, fertilizer.id, count);
  field.set_until_at(ServerSeconds() + uint32_t(GrowthLeft(field.until_at() - ServerSeconds(), fertilizer, count)));
}

void Harvest(Using& use, TItem& field) {
  const AddItemGroup* crops =
      PlantedSeed(field) ? RowOf(PlantedSeed(field)).AddItemGroupsByID(GrowingCrops(field)) : nullptr;
  if (!crops || field.until_at() > ServerSeconds()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  PlantedSeed.Set(field, 0);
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

const RulesByKind rules{{IsSpin, Spin}, {Tag::LOTTERY, Turn}, {ItemType::GAME_BOARD, Roll}, {ItemType::FARM, Farm}};
const OnSignIn onSignIn{OpenFields};

}  // namespace
