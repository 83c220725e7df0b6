// Weapons, pets, skins and relics are drawn by the rows whose chances the client shows.
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "rules/Bonuses.h"
#include "rules/Dice.h"
#include "rules/DrawKinds.h"
#include "rules/ItemParams.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

constexpr int mostSingleCards = 20;  // of more, the same ones lie on each other

const ResourceManager& Tables() { return ResourceManager::Get(); }

// Besides finding the record, this lifts its level to at least 1, so callers never see level 0.
// Null means the kind has no row for progress and so no levels.
TItem* ProgressOf(Account& account, const DrawKind& kind) {
  if (!ResourceItem::Get(kind.recordID)) return nullptr;
  TItem& record = RecordOf(account, kind.recordID);
  record.set_level(std::max(record.level(), 1));
  return &record;
}

// A line of the chances may be a box of one grade, which is opened at once.
Gifts DrawCards(Account& account, const ResourceItem& rates, int times) {
  Gifts cards;
  for (const TItem& drawn : Draw(account, rates.addItems.Values(), times)) {
    const ResourceItem& row = RowOf(drawn.data_id());
    // A box that carries INVENTORY_ITEM is meant to be kept and counts as a card itself.
    const bool isBox = row.type == ItemType::GACHA && !row.ContainsTag(Tag::INVENTORY_ITEM);
    // Opened as often as it was drawn, so a line with a count of 3 gives three draws from the box.
    // Boxes are opened one deep only: one that comes out of another stays closed.
    isBox ? cards.MergeFrom(Draw(account, row.addItems.Values(), drawn.count())) : void(*cards.Add() = drawn);
  }
  return cards;
}

// Each draw of several in one week makes it likelier that a card comes with another one.
int ExtraCards(Account& account, const DrawKind& kind, int cards) {
  if (!ProgressOf(account, kind)) return 0;
  // Read before this draw is counted, so a draw raises the chance of the next one and not its own.
  const float ratio = ExtraCardsBy(RowOf(kind.recordID)).Get(CountedIn(Period::WEEK, account, kind.recordID));
  if (cards > 1) CountIn(Period::WEEK, account, kind.recordID, 1);
  // Keeps the number of rolls at mostAtOnce or below. Up to mostAtOnce - 1 cards, each card has
  // its own roll; with 2 * mostAtOnce + 1 cards, one roll stands for 3.
  const int each = cards / mostAtOnce + 1;  // of many, each chance is for several
  int extra = 0;
  // The last roll may stand for fewer cards than the others, hence the minimum. The extra cards
  // can therefore at most double the draw.
  for (int left = cards; left > 0; left -= each) extra += Dice::Chance(ratio * 100) ? std::min(each, left) : 0;
  return extra;
}

// Not just a calculation: it may spend a ticket, so call it once for each purchase.
int EXPWithBonuses(Account& account, const DrawKind& kind, const ResourceItem& product) {
  int exp = product.exp;
  // A ticket is spent only where it brings more, so a product without a higher bonusEXP leaves it
  // alone.
  if (kind.product == Tag::SPAWN_SHURIKEN && product.bonusEXP > exp &&
      CountOf(account, ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET) > 0) {
    Pay(account, ItemIDs::SPAWN_SHURIKEN_BONUS_TICKET, 1);
    exp = product.bonusEXP;
  }
  const float percent = 100 + (kind.bonus ? BonusOf(account, *kind.bonus, &ResourceItem::bonusPercent) : 0);
  // The percentage applies on top of the ticket: with 10 raised to 20 by the ticket and a bonus of
  // 50, it is 20 * 150 / 100 = 30.
  return int(Dice::Whole(double(exp) * percent / 100));
}

// Books a finished draw on goals and on the level of its kind. Cards are those paid for, without
// the extra ones.
void Advance(Account& account, const DrawKind& kind, int cards, int exp) {
  if (kind.product == Tag::SPAWN_PET) CountDeed(account, {.tag = Tag::ACH_SPAWN_PET, .count = cards});
  const ResourceAchievement* skinCeiling = ResourceAchievement::Get(AchIDs::SKIN_SPAWN_CONFIRMED);
  // Before the record is asked for, so this goal advances even if the kind has no levels.
  if (kind.product == Tag::SPAWN_SKIN && skinCeiling) AdvanceGoal(account, *skinCeiling, cards);
  TItem* record = ProgressOf(account, kind);
  if (!record) return;
  // Added in 64 bits and then capped, so a huge gain cannot wrap around to a negative value.
  record->set_exp(Saturate<int>(int64_t(record->exp()) + exp));
  // Several levels may be gained at once. If level 1 needs 100 and level 2 needs 200, 250 points
  // lead to level 2 with 150 left. A need of 0 or less ends the climb, and further points just
  // pile up.
  for (int needed; (needed = kind.EXPNeeded(record->level())) > 0 && record->exp() >= needed;) {
    record->set_exp(record->exp() - needed);
    record->set_level(record->level() + 1);
  }
  if (kind.product == Tag::SPAWN_PET) ReachInDeed(account, {.tag = Tag::ACH_SPAWN_PET_LEVEL, .count = record->level()});
  if (kind.product != Tag::SPAWN_SHURIKEN) return;
  for (const ResourceAchievement* goal : Tables().GetAchievementsByTag(Tag::ACH_SPAWN_LEVEL_EXP)) {
    // Such a goal is reached by position, so its whole target is added at once as soon as level
    // and points have come to param1.
    if (goal->param1 <= DrawPosition(record->level(), record->exp())) AdvanceGoal(account, *goal, TargetOf(*goal));
  }
}

// The common path of purchases and tickets; callers pay first. Rates and extra cards go by the
// state before the draw, and Advance comes last, so a level gained here helps only the next draw.
Gifts Summon(Account& account, const DrawKind& kind, int cards, int exp) {
  const TItem* record = ProgressOf(account, kind);
  const ResourceItem* rates = kind.RatesAt(record ? record->level() : 1);
  if (!rates || cards < 1) throw Refusal{StatusCode::NOT_BUYABLE};
  const int all = Saturate<int>(int64_t(cards) + ExtraCards(account, kind, cards));
  // Up to 20 cards are given one by one, so that equal ones stay apart. With 21, a single round
  // gives them all.
  const int atOnce = all > mostSingleCards ? all : 1;
  Gifts given;
  for (int i = 0; i < all; i += atOnce) given.MergeFrom(Give(account, DrawCards(account, *rates, atOnce)));
  Advance(account, kind, cards, exp);
  return given;
}

void BuyDraw(Buying& purchase) {
  const ResourceItem& product = purchase.row;
  // A product with a recipe is paid for by crafting, through DrawForTickets, and cannot be bought
  // here.
  if (purchase.request.cnt() != 1 || product.recipeID != 0) throw Refusal{StatusCode::NOT_BUYABLE};
  PayForPurchase(purchase);
  const DrawKind& kind = *DrawKind::Of(product);
  // For a draw, the product's exp is also the number of cards. One from the ad shop earns just
  // that, and spends no bonus ticket.
  const int exp = product.ContainsTag(Tag::AD_SHOP) ? product.exp : EXPWithBonuses(purchase.me, kind, product);
  purchase.Show(Summon(purchase.me, kind, product.exp, exp));
}

// A recipe whose `targetItemID` is a draw pays for that with tickets.
const ResourceItem* DrawOf(const ResourceItem& recipe) {
  const ResourceItem* product = ResourceItem::Get(recipe.targetItemID.Get(1));
  // Both rows must name each other, so a recipe that merely points at a draw belonging to another
  // recipe is not taken for a ticket draw.
  return product && product->recipeID == recipe.id && DrawKind::Of(*product) ? product : nullptr;
}

void DrawForTickets(Crafting& craft) {
  PayForCraft(craft);
  const ResourceItem& product = *DrawOf(craft.row);
  // Three crafts of a product with 10 give 30 cards and, passed twice below, 30 points as well.
  // Bonuses on points do not apply to tickets.
  const int cards = Saturate<int>(int64_t(product.exp) * craft.request.cnt());
  craft.Show(Summon(craft.me, *DrawKind::Of(product), cards, cards));
}

void BeginLevels(Account& account) {
  // ProgressOf is called for its effect alone: the records exist at level 1 from sign-in on,
  // before anything has been drawn.
  for (Tag tag : {Tag::SPAWN_SHURIKEN, Tag::SPAWN_PET, Tag::SPAWN_RELIC}) ProgressOf(account, *DrawKind::Of(tag));
}

bool IsDraw(const ResourceItem& row) { return DrawKind::Of(row); }
bool IsTicketDraw(const ResourceItem& row) { return DrawOf(row); }

const RulesByKind rules{{IsDraw, BuyDraw}, {IsTicketDraw, DrawForTickets}};
const OnSignIn onSignIn{BeginLevels};

const Prepared veteran("veteran", [](Account& account) {
  for (int id : {ItemIDs::SPAWN_TICKET, ItemIDs::SPAWN_PET_TICKET, ItemIDs::SILK}) Give(account, id, 30);
});

}  // namespace
