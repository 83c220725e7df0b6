#include "rules/Entry.h"

#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

Verdict MayEnter(const Owner& owner, const ResourceMap& map, const Verdict& mayPay) {
  if (!MissingGoals(owner, map).empty()) return {StatusCode::CANNOT_DO_NOW, "Refusal_MapLocked"};
  return mayPay ? HasLevelsFor(owner, map) : mayPay;
}

static Verdict HasLeast(const LevelBounds& level) {
  if (level.own >= level.least) return {};
  return {StatusCode::NOT_ENOUGH_LEVEL, std::string("Raid_BlockPlay_NOT_ENOUGH_MIN_") + level.name, {level.least}};
}

Verdict HasLeastLevelsFor(const Owner& owner, const ResourceMap& map) {
  for (auto& one : LevelsFor(owner, map)) {
    if (const Verdict hasLeast = HasLeast(one); !hasLeast) return hasLeast;
  }
  return {};
}

Verdict HasLevelsFor(const Owner& owner, const ResourceMap& map) {
  if (map.IsHuntable()) return {};
  for (auto& one : LevelsFor(owner, map)) {
    if (const Verdict hasLeast = HasLeast(one); !hasLeast) return hasLeast;
    auto [name, own, least, below] = one;
    if (below > 0 && own >= below)
      return {StatusCode::CANNOT_DO_NOW, std::string("Raid_BlockPlay_NOT_ENOUGH_MAX_") + name, {below}};
  }
  return {};
}

Verdict HasPowerFor(float power, const ResourceMap& map) {
  if (!map.ContainsTag(Tag::LOCK_POWER) || power >= float(map.battlePower)) return {};
  return {StatusCode::CANNOT_DO_NOW, "Refusal_TooWeak", {map.battlePower}};
}

std::vector<int> MissingGoals(const Owner& owner, const ResourceMap& map) {
  std::vector<int> missing(map.achievementIDs.begin(), map.achievementIDs.end());
  std::erase_if(missing, [&](int id) { return HasAchieved(owner, id); });
  return missing;
}

std::array<LevelBounds, 3> LevelsFor(const Owner& owner, const ResourceMap& map) {
  const network::TPlayerPublic& me = owner.PlayerRecord().public_();
  return {{{"LEVEL", me.level(), map.level, map.maxLevel},
           {"WORLD_LEVEL", me.world_level(), map.worldLevel, map.maxWorldLevel},
           {"REALM_LEVEL", me.realm_level(), map.realmLevel, map.maxRealmLevel}}};
}
