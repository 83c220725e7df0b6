/*
 * Finds the first reason that keeps a player out of a map and turns it into a status and a text
 * key. GetBlockPlayReason asks for goals, then payment, then levels, and MayEnter passes its
 * result to VerdictOn. LevelsOf and BoundsOf list level, world level and realm level in the same
 * order, because the checks pair them by index. HasPowerFor stands apart: MayEnter does not call
 * it.
 */
#include "rules/Entry.h"

#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

using enum BlockPlayReason;

Verdict VerdictOn(BlockPlayReason reason, const ResourceMap& map) {
  if (reason == NONE) return {};
  if (reason == ACHIEVEMENT_NOT_CLEAR) {
    const char* key = map.difficulty.empty() ? "Refusal_MapLocked" : "Raid_BlockPlay_PREVIOUS_LEVEL_NOT_CLEARED";
    return {StatusCode::CANNOT_DO_NOW, key};
  }
  // The key contains the name of the enum value, so renaming one also changes the text that is
  // looked up.
  const std::string key = "Raid_BlockPlay_" + std::string(NameOf(reason));
  // The bounds are searched for the reason so that the message can name the number that was
  // missed.
  for (auto [tooLow, tooHigh, least, below] : BoundsOf(map)) {
    if (reason == tooLow) return {StatusCode::NOT_ENOUGH_LEVEL, key, {least}};
    if (reason == tooHigh) return {StatusCode::CANNOT_DO_NOW, key, {below}};
  }
  return {reason == NOT_ENOUGH_TICKET ? StatusCode::NOT_ENOUGH_TICKET : StatusCode::CANNOT_DO_NOW, key};
}

BlockPlayReason GetBlockPlayReason(const Owner& owner, const ResourceMap& map, bool canPay) {
  if (!MissingGoals(owner, map).empty()) return ACHIEVEMENT_NOT_CLEAR;
  return canPay ? BlockedByLevels(owner, map) : NOT_ENOUGH_TICKET;
}

BlockPlayReason BlockedByLevels(const Owner& owner, const ResourceMap& map) {
  // Only the levels are waived for these maps; GetBlockPlayReason still asks for goals and
  // payment.
  if (map.IsHuntable()) return NONE;
  const std::array own = LevelsOf(owner);
  for (size_t i = 0; auto [tooLow, tooHigh, least, below] : BoundsOf(map)) {
    const int level = own[i++];
    if (level < least) return tooLow;
    // The upper bound is itself excluded: with 50, level 49 enters and level 50 does not.
    if (below > 0 && level >= below) return tooHigh;
  }
  return NONE;
}

BlockPlayReason BlockedByLeastLevels(const Owner& owner, const ResourceMap& map) {
  // Unlike BlockedByLevels, this ignores upper bounds and makes no exception for huntable maps.
  const std::array own = LevelsOf(owner);
  for (size_t i = 0; const LevelBounds& bounds : BoundsOf(map)) {
    if (own[i++] < bounds.least) return bounds.tooLow;
  }
  return NONE;
}

Verdict MayEnter(const Owner& owner, const ResourceMap& map, bool canPay) {
  return VerdictOn(GetBlockPlayReason(owner, map, canPay), map);
}

Verdict HasPowerFor(float power, const ResourceMap& map) {
  // Power equal to the map's is enough, and without the tag `battlePower` is not looked at.
  if (!map.ContainsTag(Tag::LOCK_POWER) || power >= float(map.battlePower)) return {};
  return {StatusCode::CANNOT_DO_NOW, "Refusal_TooWeak", {map.battlePower}};
}

std::vector<int> MissingGoals(const Owner& owner, const ResourceMap& map) {
  std::vector<int> missing(map.achievementIDs.begin(), map.achievementIDs.end());
  // What is left keeps the order of the map's list. A map without goals gives an empty list, which
  // counts as passed.
  std::erase_if(missing, [&](int id) { return HasAchieved(owner, id); });
  return missing;
}

std::array<int, 3> LevelsOf(const Owner& owner) {
  const network::TPlayerPublic& me = owner.PlayerRecord().public_();
  return {me.level(), me.world_level(), me.realm_level()};
}

std::array<LevelBounds, 3> BoundsOf(const ResourceMap& map) {
  return {{{NOT_ENOUGH_MIN_LEVEL, NOT_ENOUGH_MAX_LEVEL, map.level, map.maxLevel},
           {NOT_ENOUGH_MIN_WORLD_LEVEL, NOT_ENOUGH_MAX_WORLD_LEVEL, map.worldLevel, map.maxWorldLevel},
           {NOT_ENOUGH_MIN_REALM_LEVEL, NOT_ENOUGH_MAX_REALM_LEVEL, map.realmLevel, map.maxRealmLevel}}};
}
