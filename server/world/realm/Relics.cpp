// Of each line of relics a player has one, the highest form; any other turns into what its row decomposes to. They are
// drawn in shop/Draws.cpp, and add to the stats like every stat that has a level.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Bonuses.h"
#include "rules/Dice.h"
#include "rules/LevelUp.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

auto& Tagged(Tag tag) { return ResourceManager::Get().GetItemsByTag(tag); }

// The level decides, not the record: a relic that was replaced keeps its record at level 0 and
// must not be found here. Gives null when the player has none of the line.
TItem* OwnedOfLine(Account& account, int line) {
  for (const ResourceItem* relic : Tagged(Tag::STAT_RELIC)) {
    TItem* owned = relic->group == line ? account.FindItemByDataID(relic->id) : nullptr;
    if (owned && owned->level() > 0) return owned;
  }
  return nullptr;
}

// Keeps count and level in step: level 7 gives a count of 1, level 0 a count of 0.
void SetLevel(TItem& relic, int level) {  // 0: it is gone
  relic.set_count(std::min(level, 1));
  relic.set_level(level);
}

void TurnToDust(Account& account, const ResourceItem& row, int64_t count) {
  // The count is held to mostAtOnce before it is narrowed to int. A row without decompose groups
  // leaves nothing behind.
  if (!row.decomposeAddItemGroups.empty())
    Give(account, row.decomposeAddItemGroups[0].addItems, int(std::min<int64_t>(count, mostAtOnce)));
}

// Keeps the rule of one relic for each line. If three of a better form arrive, the former one
// turns to dust, one of the new becomes the relic at level 1, and two turn to dust. If the form is
// equal or lower, all three do.
void GiveRelic(Giving& giving) {
  const ResourceItem& row = giving.row;
  TItem* former = OwnedOfLine(giving.me, row.group);
  const bool isBetter = !former || RowOf(former->data_id()).grade < row.grade;
  if (former && isBetter) {
    TurnToDust(giving.me, RowOf(former->data_id()), 1);
    // Must happen as well as the dust, or two relics of one line would count as owned.
    SetLevel(*former, 0);
  }
  if (isBetter) SetLevel(RecordOf(giving.me, row.id), 1);
  // isBetter counts as 1 when one of them was kept, and as 0 otherwise.
  TurnToDust(giving.me, row, giving.count - isBetter);
  // Deed and answer name everything that came, including what has just turned to dust.
  CountDeed(giving.me, {Tag::ACH_GOT_ITEM, row.id, giving.count});
  *giving.given.Add() = GiftOf(row.id, giving.count);
}

void RaiseRelic(Raising& raise) {
  const ResourceItem& row = raise.row;
  TItem& relic = OwnedPiece(raise.me, raise.item.id());
  if (raise.request.cnt() > 1) throw Refusal{StatusCode::BAD_REQUEST};
  Demand(MayRaise(raise.me, relic));
  // Paid before the dice are rolled, so a failed attempt costs as much as a successful one and
  // leaves the level as it is.
  Pay(raise.me, LevelUpBill(row, relic.level()));
  const RelicChance chance(row, relic.level());
  // The extra chance is all or nothing: having any such bonus adds chance.bonus once, whatever the
  // size or number of the bonuses.
  if (Dice::Chance(chance.base + (BonusesOf(raise.me, Tag::BONUS_RELIC_UPGRADE_PROB).empty() ? 0 : chance.bonus)))
    GainLevel(raise.me, relic);
  else
    raise.result.set_prob_failed(true);
}

// The link goes from relic to recipe, so the relics are searched for the one that names this
// recipe. Null means the recipe awakens nothing, which is how IsAwakening picks the recipes for
// Awaken.
const ResourceItem* AwakenedBy(const ResourceItem& recipe) {
  auto& relics = Tagged(Tag::STAT_RELIC);
  auto found = std::ranges::find_if(relics, [&](const ResourceItem* relic) { return relic->recipeID == recipe.id; });
  return found == relics.end() ? nullptr : *found;
}

bool IsAwakening(const ResourceItem& row) { return AwakenedBy(row); }

void Awaken(Crafting& craft) {
  // Not null here, since the rule below sends only recipes that pass IsAwakening.
  const ResourceItem& row = *AwakenedBy(craft.row);
  TItem* relic = craft.me.FindItemByDataID(row.id);
  if (craft.request.cnt() != 1) throw Refusal{StatusCode::BAD_REQUEST};
  // A relic replaced earlier may still have a record, so the level is checked and not just whether
  // a record is there.
  if (!relic || !IsDefaultMaxLevel(*relic)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_BelowCap"};
  PayForCraft(craft);
  // Before the next form is given: GiveRelic would otherwise find this one as the former relic of
  // the line and pay dust for it as well.
  SetLevel(*relic, 0);
  craft.Show(Give(craft.me, RowOf(row.childID).id));
}

void PrepareVeteran(Account& account) {
  constexpr int dust = 2503001;
  constexpr std::pair<int, int> levels[] = {{2503111, 4}, {2503121, 10}, {2503132, 6}, {2503143, 10}, {2503151, 1}};
  for (auto [id, level] : levels) {
    Give(account, id);
    // Set after giving, because a relic that is given starts at level 1.
    RecordOf(account, id).set_level(level);
  }
  Give(account, dust, 600);
  Give(account, ItemIDs::SPAWN_RELIC_TICKET, 25);
}

const RulesByKind rules{{Tag::STAT_RELIC, GiveRelic}, {Tag::STAT_RELIC, RaiseRelic}, {IsAwakening, Awaken}};
const Prepared veteran("veteran", PrepareVeteran);

}  // namespace
