/*
 * Holds the rules for raising, promoting, awakening and resetting weapons, and for spending their
 * option points. The checks return a Verdict and change nothing; bills and returns are worked out
 * from the same tables. Awakening steps count from 1, while their records lie from index 0. The
 * option points of both kinds run through two tables of accessors, so that copying, summing,
 * clearing and raising share one code for all options.
 */
#include "rules/WeaponGrowth.h"

#include <ranges>

#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/GameData.h"
#include "data/ItemGrowth.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/WeaponOptions.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "rules/LevelUp.h"

using network::TItem;
using Awaken = network::TItemShurikenOption;
using Ultimate = network::TItemUltimateShurikenOption;

constexpr const char* noCopies = "Popup_WeaponInfo_NoCopies";

std::vector<const ResourceItem*> GetVisibleWeapons(int fromGrade, int toGrade) {
  std::vector<const ResourceItem*> weapons;
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::WEAPON)) {
    // Both grades are included, so passing the same one twice picks just that grade.
    if (row->visible && row->grade >= fromGrade && row->grade <= toGrade) weapons.push_back(row);
  }
  return weapons;
}

// --- Levels

int GetLevelCap(const TItem& weapon, const ResourceItem& row) {
  // Only weapons of awakenGrade with a table of their own have a cap that moves with awakening.
  if (row.grade != awakenGrade || row.awakenMaxLevel.Empty()) return row.maxLevel;
  // The table is read one past the awakenings done: none reads entry 1, two read entry 3. The cap
  // never goes above maxLevel.
  return std::min(row.maxLevel, row.awakenMaxLevel.Get(CountAwakenings(weapon) + 1));
}

constexpr int mostLevels = 1000;  // that are summed up, whatever a table or a record says

Verdict MayRaiseWeapon(const Owner& owner, const TItem& weapon) {
  const ResourceItem* row = GetData(weapon);
  if (!row) return {StatusCode::INVALID_ITEM_DATA};
  // The highest level is asked before the cap, so that nobody is sent to awaken a weapon that
  // could not rise anyway.
  if (weapon.level() >= row->maxLevel) return {StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  if (weapon.level() >= GetLevelCap(weapon, *row)) return {StatusCode::CANNOT_DO_NOW, "Popup_WeaponInfo_AwakenFirst"};
  for (const Charge& charge : LevelUpBill(*row, weapon.level()) | std::views::reverse) {  // copies are told first
    // Each charge is asked for by itself, so that the refusal can name the one that is lacking.
    const Verdict isPaid = MayPay(owner, {charge});
    if (isPaid) continue;
    return charge.dataID == row->id         ? Verdict{isPaid.status, noCopies}
           : charge.dataID == ItemIDs::COIN ? Verdict{isPaid.status, "Popup_WeaponInfo_NoGold"}
                                            : isPaid;
  }
  return {};
}

Verdict MayPromote(const Owner& owner, const TItem& weapon, int times) {
  const ResourceItem* row = GetData(weapon);
  if (!row || !ResourceManager::Get().IsWeaponUpgradable(*row) || row->upgradeCount < 1)
    return {StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  // Unlike MayRaiseWeapon this asks for the full maxLevel, not for the cap that awakening sets.
  if (weapon.level() < row->maxLevel) return {StatusCode::CANNOT_DO_NOW, "Popup_WeaponInfo_AlertMaxLevel"};
  const Verdict isPaid = MayPay(owner, {{row->id, row->upgradeCount}}, times);
  return isPaid ? isPaid : Verdict{isPaid.status, noCopies};
}

// Entry n is the price of going from level n to n + 1, so level 4 sums entries 1, 2 and 3, and
// level 1 or less gives 0.
int CopiesUpTo(int level, const ResourceItem& row) {
  int copies = 0;
  for (int below = 1; below < std::min(level, mostLevels); below++) copies += row.levelUpCount.Get(below);
  return copies;
}

// --- Awakening

int CountAwakenings(const TItem& weapon) { return weapon.option().shuriken_option().awaken_options_size(); }

int GetAwakenStage(const TItem& weapon) {
  // One ahead of the awakenings: 1 means that the weapon has the option record but no awakening
  // yet, 0 that it lacks the record.
  return weapon.option().has_shuriken_option() ? CountAwakenings(weapon) + 1 : 0;
}

bool IsUltimate(const TItem& weapon) {
  const ResourceItem* row = ResourceItem::Get(weapon.data_id());
  // The record alone is not enough; the table must allow the ultimate option for this weapon too.
  return row && row->ultimateShurikenOptionEnabled && weapon.option().ultimate_shuriken_option().level() > 0;
}

bool HasNextUltimateLevel(const TItem& weapon, const ResourceItem& row) {
  // Entry n pays for the rise from level n. With 4 entries a weapon at level 4 can still rise to
  // 5, and there it ends.
  return IsUltimate(weapon) && weapon.option().ultimate_shuriken_option().level() <= row.levelUpUltimateCount.Count();
}

std::vector<const ResourceItem*> GetAwakenMaterials(const ResourceItem& row, int step) {
  std::vector<ItemID> own = row.AwakenMaterialIDs(step);
  auto& usual = ResourceManager::Get().GetItemsByTag(Tag::APPLY_AWAKEN_OPTION);
  // The tagged materials stand in only when the step names none. If it names IDs that have no
  // rows, the list comes out empty instead.
  if (own.empty()) return {usual.begin(), usual.end()};
  std::vector<const ResourceItem*> materials;
  for (int id : own) {
    if (const ResourceItem* material = ResourceItem::Get(id)) materials.push_back(material);
  }
  return materials;
}

ItemAmounts GetUsedMaterials(const TItem& weapon, int step) {
  ItemAmounts used;
  // Steps that have not been done yield nothing; the test also keeps step - 1 a valid index.
  if (step < 1 || step > CountAwakenings(weapon)) return used;
  for (const TItem& material : weapon.option().shuriken_option().awaken_options(step - 1).material_items()) {
    // The same material may be recorded more than once in a step, so counts are added up.
    used.Of(material.data_id()) += material.count();
  }
  return used;
}

int64_t GetAwakenEXP(const ItemAmounts& materials) {
  int64_t sum = 0;
  for (auto [dataID, count] : materials) {
    const ResourceItem* material = ResourceItem::Get(dataID);
    // Each further piece has an entry of its own: three pieces give entries 1 + 2 + 3, not three
    // times the first. A material without a row gives nothing.
    for (int nth = 1; material && nth <= count; nth++) sum += material->awakenEXP.Get(nth);
  }
  return sum;
}

Verdict IsAwakeningOpen(const TItem& weapon, int step) {
  const auto refused = [](const char* why) {
    return Verdict{StatusCode::CANNOT_DO_NOW, std::string("Popup_Awaken_Content_NotAvailable_") + why};
  };
  const ResourceItem* row = ResourceItem::Get(weapon.data_id());
  // Without this setting the last step is 0, and no awakening is open.
  const int last = GameData::Get().GetInt("Popup_Awaken_MaxAwakenStep", 0);
  // A weapon without a row is refused here, which MayAwaken relies on when it dereferences the
  // row.
  if (!row || step < 1 || step > std::min(row->requiredAwakenEXP.Count(), last)) return refused("ComingSoon");
  // With two awakenings step 3 passes and step 4 does not. Steps 1 and 2, already done, pass this
  // test as well.
  if (step > CountAwakenings(weapon) + 1) return refused("PrevAwakeAvailable");
  return weapon.level() < row->awakenMinLevel.Get(step) ? refused("NotEnoughLevel") : Verdict();
}

Bill AwakenBill(const ResourceItem& row, const ItemAmounts& materials) {
  Bill bill{{ItemIDs::RUBY, row.awakenCashPrice}};
  for (auto [dataID, count] : materials) bill.push_back({dataID, count});
  return bill;
}

Verdict MayAwaken(const Owner& owner, const TItem& weapon, int step, const ItemAmounts& materials) {
  if (Verdict open = IsAwakeningOpen(weapon, step); !open) return open;
  const ResourceItem& row = *ResourceItem::Get(weapon.data_id());
  const auto taken = GetAwakenMaterials(row, step);
  for (auto [dataID, count] : materials) {
    // The screen offers only what GetAwakenMaterials lists, so anything else is answered as a bad
    // request, without a text.
    if (std::ranges::count(taken, dataID, &ResourceItem::id) == 0) return {StatusCode::BAD_REQUEST};
  }
  // The materials must reach the EXP of the step before their price is looked at.
  if (GetAwakenEXP(materials) < row.requiredAwakenEXP.Get(step)) return {StatusCode::NOT_ENOUGH_ITEM};
  return MayPay(owner, AwakenBill(row, materials));
}

AwakenBonuses& AwakenBonuses::Add(const ItemAmounts& materials) {
  for (auto [dataID, count] : materials) {
    const ResourceItem* material = ResourceItem::Get(dataID);
    if (!material || count == 0) continue;
    // The bonus tables are read one past the count: 3 pieces read entry 4.
    const int level = int(count + 1);
    damage += material->awakenAdditionalDamagePercent.Get(level);
    stats += material->awakenAdditionalStatPercent.Get(level);
    heal += material->awakenMaxHPPercentHeal.Get(level);
    fixedDamage += material->awakenPartiallyFixedDamagePercent.Get(level);
  }
  return *this;
}

AwakenBonuses GetAwakenBonuses(const TItem& weapon) {
  AwakenBonuses bonuses;
  for (auto& step : weapon.option().shuriken_option().awaken_options()) {
    // Each recorded entry is looked up alone, not summed over the steps: 2 pieces in one step and
    // 3 in another read entries 3 and 4, never entry 6.
    for (const TItem& used : step.material_items()) bonuses.Add(ItemAmounts{{{used.data_id(), used.count()}}});
  }
  return bonuses;
}

// Adds to what is already in `returns`: the materials of each step, and what the ultimate levels
// cost. The rubies of awakenCashPrice are not given back. A weapon without awakenings is left out
// altogether, its ultimate level included.
void AddAwakenReturns(ItemAmounts& returns, const TItem& weapon, const ResourceItem& row) {
  if (CountAwakenings(weapon) == 0) return;
  for (int step = 1; step <= CountAwakenings(weapon); step++) {
    for (auto [dataID, count] : GetUsedMaterials(weapon, step)) returns.Of(dataID) += count;
  }
  // A weapon at ultimate level 3 gives back entries 1 and 2, the rises that led there.
  for (int level = 1; level < std::min(weapon.option().ultimate_shuriken_option().level(), mostLevels); level++) {
    returns.Of(row.levelUpUltimateItemID.Get(level)) += row.levelUpUltimateCount.Get(level);
  }
}

// Only works out the returns; the records stay as they are. `recordOf` must give a record for each
// visible weapon of awakenGrade, also for one that the player lacks, since it returns a reference.
ItemAmounts GetResetReturns(const ResourceItem& utility, const std::function<const TItem&(int)>& recordOf) {
  const auto weapons = GetVisibleWeapons(awakenGrade, awakenGrade);
  int64_t copies = 0;
  for (const ResourceItem* row : weapons) {
    // Copies in stock count along with those spent on levels: 4 in stock at level 3, with entries
    // of 2 and 3, make 9. A line that adds 10 then returns 90.
    copies += recordOf(row->id).count() + CopiesUpTo(recordOf(row->id).level(), *row);
  }
  ItemAmounts returns;
  for (const AddItem& line : utility.addItems.Values()) returns.Of(line.id) += line.count * copies;
  for (const ResourceItem* row : weapons) AddAwakenReturns(returns, recordOf(row->id), *row);
  return returns;
}

// --- Option points

namespace {

// Wraps a table column in a plain function, so that it fits the `value` pointer below. The field
// is a template argument because such a pointer can carry no state.
template <auto field>
float ValueIn(const ResourceItem& row, int level) {
  return float((row.*field).Get(level));
}
// For options whose level is itself the number shown.
float LevelItself(const ResourceItem&, int level) { return float(level); }

// The one list of awakening options: one that is added here is copied, summed, cleared and raised
// with the others. The position of an entry is the index of its WeaponOptionLine, so both have to
// agree between making a line and raising it.
const struct {
  const char* key;
  int (Awaken::*level)() const;
  void (Awaken::*setLevel)(int);
  int ItemGrowth::* max;
  float (*value)(const ResourceItem&, int level);
} awakenOptions[] = {
    {"AWAKEN_SHURIKEN_OPTION_MULTI_SHOT_COUNT", &Awaken::multi_shot_cnt, &Awaken::set_multi_shot_cnt,
     &ItemGrowth::shurikenOptionMultiShotCntMax, LevelItself},
    {"AWAKEN_SHURIKEN_OPTION_MULTI_SHOT_ANGLE", &Awaken::multi_shot_angle, &Awaken::set_multi_shot_angle,
     &ItemGrowth::shurikenOptionMultiShotAngleMax, ValueIn<&ItemGrowth::shurikenOptionMultiShotAngleDelta>},
    {"AWAKEN_SHURIKEN_OPTION_PENETRATION_CNT_MAX", &Awaken::penetration_cnt, &Awaken::set_penetration_cnt,
     &ItemGrowth::shurikenOptionPenetrationCntMax, ValueIn<&ItemGrowth::shurikenOptionPenetrationIgnoreDefenseDelta>},
    {"AWAKEN_SHURIKEN_OPTION_VELOCITY_MAX", &Awaken::velocity, &Awaken::set_velocity,
     &ItemGrowth::shurikenOptionVelocityMax, ValueIn<&ItemGrowth::shurikenOptionVelocityDelta>},
    {"AWAKEN_SHURIKEN_OPTION_PREFAB_SIZE_MAX", &Awaken::prefab_size, &Awaken::set_prefab_size,
     &ItemGrowth::shurikenOptionPrefabSizeMax, ValueIn<&ItemGrowth::shurikenOptionPrefabSizeDelta>},
    {"AWAKEN_SHURIKEN_OPTION_MP_COST_MAX", &Awaken::mp_cost, &Awaken::set_mp_cost, &ItemGrowth::shurikenOptionMPCostMax,
     ValueIn<&ItemGrowth::shurikenOptionMPCostDelta>},
    {"AWAKEN_SHURIKEN_OPTION_STACK_MAX", &Awaken::stack, &Awaken::set_stack, &ItemGrowth::shurikenOptionStackMax,
     LevelItself},
};

// What the weapon's table says of an ultimate option at a level.
struct Offer {
  // These zeros are what a weapon without an ultimateShurikenOption offers: no levels, no cost, no
  // value.
  int max = 0, cost = 0;
  float value = 0;
};
template <auto field>
Offer OfferIn(const ResourceItem& row, int level) {
  if (!row.ultimateShurikenOption) return {};
  auto& entry = (*row.ultimateShurikenOption).*field;
  // The cost at a level is that of reaching it, so callers ask with the next level for the price
  // of a rise.
  return {entry.max, entry.cost.Get(level), float(entry.displayValue.Get(level))};
}

using Table = UltimateShurikenOption;
// As awakenOptions, except that cost varies by level and comes together with maximum and value
// from one `offer`.
const struct {
  const char* key;
  int (Ultimate::*level)() const;
  void (Ultimate::*setLevel)(int);
  Offer (*offer)(const ResourceItem&, int level);
} ultimateOptions[] = {
    {"ULTIMATE_SHURIKEN_OPTION_MULTI_SHOT_COUNT", &Ultimate::multi_shot_cnt, &Ultimate::set_multi_shot_cnt,
     OfferIn<&Table::multiShotCnt>},
    {"ULTIMATE_SHURIKEN_OPTION_PENETRATION_COUNT", &Ultimate::penetration_cnt, &Ultimate::set_penetration_cnt,
     OfferIn<&Table::penetrationCnt>},
    {"ULTIMATE_SHURIKEN_OPTION_PREFAB_SIZE", &Ultimate::prefab_size, &Ultimate::set_prefab_size,
     OfferIn<&Table::prefabSize>},
    {"ULTIMATE_SHURIKEN_OPTION_MP_COST", &Ultimate::mp_cost, &Ultimate::set_mp_cost, OfferIn<&Table::mpCost>},
    {"ULTIMATE_SHURIKEN_OPTION_DAMAGE", &Ultimate::damage, &Ultimate::set_damage, OfferIn<&Table::damage>},
    {"ULTIMATE_SHURIKEN_OPTION_ULTIMATE_CRITICAL_SKILL_PROB", &Ultimate::ultimate_critical_skill_prob,
     &Ultimate::set_ultimate_critical_skill_prob, OfferIn<&Table::ultimateCriticalSkillProb>},
    {"ULTIMATE_SHURIKEN_OPTION_ULTIMATE_CRITICAL_SKILL_DAMAGE", &Ultimate::ultimate_critical_skill_damage,
     &Ultimate::set_ultimate_critical_skill_damage, OfferIn<&Table::ultimateCriticalSkillDamage>},
    {"ULTIMATE_SHURIKEN_OPTION_ULTIMATE_SKILL_DAMAGE", &Ultimate::ultimate_skill_damage,
     &Ultimate::set_ultimate_skill_damage, OfferIn<&Table::ultimateSkillDamage>},
    {"ULTIMATE_SHURIKEN_OPTION_ULTIMATE_SKILL_ELEMENT_POINT", &Ultimate::ultimate_skill_element_point,
     &Ultimate::set_ultimate_skill_element_point, OfferIn<&Table::ultimateSkillElementPoint>},
};

// Carries over only the points left and the options of the table. Other fields of the record, such
// as awaken_options, stay behind.
template <class Record>
Record CopyPoints(const Record& from, const auto& options) {
  Record copy;
  copy.set_option_point(from.option_point());
  for (auto& one : options) (copy.*one.setLevel)((from.*one.level)());
  return copy;
}

// Points left plus levels, not what the levels cost. Both are the same for awakening options,
// where each level costs 1.
int SumPoints(const auto& record, const auto& options) {
  int64_t sum = record.option_point();
  for (auto& one : options) sum += (record.*one.level)();
  return int(sum);
}

// The points left go to 0 as well, so whoever gives points back has to sum them before clearing.
void ClearPoints(auto& record, const auto& options) {
  record.set_option_point(0);
  for (auto& one : options) (record.*one.setLevel)(0);
}

// Trusts the line: neither the maximum nor the points left are tested here, so the caller does
// that first. The new level comes from the line, not from the record, so the line must be made
// from the record as it is now.
void Raise(auto& record, const auto& option, const WeaponOptionLine& line) {
  record.set_option_point(record.option_point() - line.cost);
  (record.*option.setLevel)(line.level + 1);
}

// Cutting before adding keeps a huge level from overflowing; 5 gives 6, and anything from 1000 up
// gives 1001.
int Next(int level) { return std::min(level, mostLevels) + 1; }

}  // namespace

std::vector<WeaponOptionLine> GetOptionLines(const Awaken& option, const ResourceItem& row) {
  std::vector<WeaponOptionLine> lines;
  for (auto& one : awakenOptions) {
    int level = (option.*one.level)();
    // The size before the push is the index of this line. At level 0 the value is 0 without asking
    // the table, since levels start at 1.
    lines.push_back({one.key, int(lines.size()), level, row.*one.max, 1, level > 0 ? one.value(row, level) : 0,
                     one.value(row, Next(level))});
  }
  return lines;
}

std::vector<WeaponOptionLine> GetOptionLines(const Ultimate& option, const ResourceItem& row) {
  std::vector<WeaponOptionLine> lines;
  for (auto& one : ultimateOptions) {
    int level = (option.*one.level)();
    // Maximum and cost come from the next level: an option at level 2 shows the price of level 3,
    // beside the value of level 2 and that of 3.
    Offer next = one.offer(row, Next(level));
    lines.push_back({one.key, int(lines.size()), level, next.max, next.cost,
                     level > 0 ? one.offer(row, level).value : 0, next.value});
  }
  return lines;
}

// The index is used unchecked, and the two tables differ, so a line may only go back to the kind
// of option that it was made from.
void RaiseOption(Awaken& option, const WeaponOptionLine& line) { Raise(option, awakenOptions[line.index], line); }
void RaiseOption(Ultimate& option, const WeaponOptionLine& line) { Raise(option, ultimateOptions[line.index], line); }

namespace Utility {

Awaken Clone(const Awaken& option) { return CopyPoints(option, awakenOptions); }

Ultimate Clone(const Ultimate& option) {
  Ultimate copy = CopyPoints(option, ultimateOptions);
  // The level is no option of the table, so CopyPoints leaves it out.
  copy.set_level(option.level());
  return copy;
}

int GetOptionPointSum(const Awaken& option) { return SumPoints(option, awakenOptions); }
int GetOptionPointSum(const Ultimate& option) { return SumPoints(option, ultimateOptions); }

// All the points an ultimate option stands for: those left, and the cost of each level bought.
// With 5 left and one option at level 3 that cost 1, 2 and 4 the sum is 12, where
// GetOptionPointSum says 8.
int GetOptionPointCostSum(const Ultimate& option, const ResourceItem& row) {
  int64_t sum = option.option_point();
  for (auto& one : ultimateOptions) {
    for (int level = std::min((option.*one.level)(), mostLevels); level > 0; level--) sum += one.offer(row, level).cost;
  }
  return int(sum);
}

void ClearOptionPoint(Awaken& option) { ClearPoints(option, awakenOptions); }
// The level of the ultimate option itself remains; only its points and what they bought are
// cleared.
void ClearOptionPoint(Ultimate& option) { ClearPoints(option, ultimateOptions); }

}  // namespace Utility
