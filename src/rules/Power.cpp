/*
 * Sums up stats and weapons as one number, from health, defence and the damage dealt in a minute.
 * PowerOf leaves the damage to DealtInAMinute, which builds a sheet for each weapon in hand and
 * passes it through AttackOf and CriticalFactor. Stats come in raw, and TotalOf applies their
 * percents when they are read, so sheets must be added up before that. Each vector has to reach as
 * far as the UnitStat values that are read.
 */
#include "rules/Power.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/WeaponGrowth.h"

using enum UnitStat;

// The stats that others raise by percents
constexpr std::pair<UnitStat, UnitStat> percents[] = {
    {HP, HP_PERCENT},
    {HP_REGEN, HP_REGEN_PERCENT},
    {MP, MP_PERCENT},
    {MP_REGEN, MP_REGEN_PERCENT},
    {MOVE_SPEED, MOVE_SPEED_PERCENT},
    {ATTACK, ATTACK_PERCENT},
    {ATTACK, SUB_ATTACK_2_PERCENT},
    {ATTACK_INTERVAL, ATTACK_INTERVAL_PERCENT},
    {DEFENSE, DEFENSE_PERCENT},
};

constexpr int elementCount = 5;  // as many stats and tags, in the same order

float TotalOf(const std::vector<float>& stats, UnitStat stat) {
  float total = stats[size_t(stat)];
  for (auto [raised, percent] : percents) {
    // Attack stands twice in the table, so its percents compound: 100 with 10 and 20 becomes 132.
    if (raised == stat) total = std::max(total * (1 + stats[size_t(percent)] / 100), 0.0f);
  }
  return total;
}

float AttackOf(const std::vector<float>& stats, const ResourceBase* means) {
  float attack = TotalOf(stats, ATTACK);
  for (int i = 0; means && i < elementCount; i++) {
    if (means->ContainsTag(Tag(int(Tag::ELEMENT_FIRE) + i))) attack += stats[size_t(ELEMENT_FIRE) + size_t(i)];
  }
  return attack;
}

void AddWeapon(std::vector<float>& stats, const network::TItem* weapon) {
  const ResourceItem* known = weapon ? ResourceItem::Get(weapon->data_id()) : nullptr;
  if (!known) return;
  // A record of level 0 counts as level 1, and awakening raises what the weapon adds by a
  // percentage.
  known->equipAddStats.ApplyMultiply(stats, std::max(weapon->level(), 1), 1, 1 + GetAwakenBonuses(*weapon).stats / 100);
}

// On average, by how much critical hits raise the damage beyond those that everybody has
static float CriticalFactor(const std::vector<float>& stats) {
  constexpr float usual = 1.025f;
  const float chance = std::clamp(TotalOf(stats, CRITICAL_PERCENT) / 100, 0.0f, 1.0f);
  // A chance of 20 percent for 50 percent more damage gives 1.1 / 1.025, about 1.07. Chances above
  // 100 percent gain nothing more.
  return (1 + chance * std::max(TotalOf(stats, CRITICAL_DAMAGE_PERCENT) / 100, 0.0f)) / usual;
}

// All that makes a single hit strong
constexpr UnitStat ofHits[] = {
    ATTACK,       ATTACK_PERCENT, SUB_ATTACK_2_PERCENT, CRITICAL_PERCENT, CRITICAL_DAMAGE_PERCENT,
    ELEMENT_FIRE, ELEMENT_WATER,  ELEMENT_WIND,         ELEMENT_ELECTRIC, ELEMENT_EARTH};

// To one enemy, without its defence
static float DealtInAMinute(const std::vector<float>& stats, const WeaponsInHand& weapons) {
  constexpr float shortest = 0.1f, minute = 60;
  const float interval = std::max(TotalOf(stats, ATTACK_INTERVAL), shortest);
  if (weapons.empty()) return TotalOf(stats, ATTACK) * CriticalFactor(stats) * minute / interval;
  std::vector<WeaponUse> uses;
  for (const network::TItem* weapon : weapons) uses.push_back(UseOf(*weapon, int(TotalOf(stats, MULTI_SHOT_CNT))));
  const auto thrown = std::ranges::count(uses, true, &WeaponUse::isThrown);
  float byThrowing = 0, byWaiting = 0, mana = 0;
  for (size_t i = 0; i < weapons.size(); i++) {
    const WeaponUse& use = uses[i];
    std::vector<float> added(stats.size()), sheet(stats.size());
    AddWeapon(added, weapons[i]);
    // Only what makes a hit strong is summed, and only for this weapon, so one weapon's stats
    // don't strengthen the others.
    for (UnitStat stat : ofHits) sheet[size_t(stat)] = stats[size_t(stat)] + added[size_t(stat)];
    const ResourceItem* row = ResourceItem::Get(weapons[i]->data_id());
    const float damage = AttackOf(sheet, row) * CriticalFactor(sheet) * use.force;
    if (use.isThrown) {
      // Thrown weapons take turns: with three and an interval of 0.5 seconds, each comes every 1.5
      // seconds, or later if its own pause is longer.
      byThrowing += damage * minute / std::max(interval * float(thrown), use.pause);
    } else {
      const float times = minute / std::max(use.pause * (1 - TotalOf(stats, COOLTIME_PERCENT) / 100), shortest);
      byWaiting += damage * times;
      mana += float(use.mana) * times;
    }
  }
  const float refilled = TotalOf(stats, MP) + TotalOf(stats, MP_REGEN) * minute;
  // If the waiting weapons ask for 200 mana and a minute offers 100, they deal half. Thrown ones
  // don't depend on mana here.
  return byThrowing + byWaiting * (mana > refilled ? refilled / mana : 1);
}

float PowerOf(const std::vector<float>& stats, const WeaponsInHand& weapons) {
  return TotalOf(stats, HP) * 0.25f + TotalOf(stats, DEFENSE) * 3 + DealtInAMinute(stats, weapons) * 0.06f;
}
