/*
 * Turns experience into levels on three ladders that share one routine. A table row names the
 * item, the curve and the accessors of a ladder; AddExperience looks up the row, carries the
 * experience through the curve, stores the result, and for gained levels gives points and reports
 * to the goals. RaiseTo drives the same routine until the level is reached, and signing in reports
 * the current levels again.
 */
#include "server/model/Levels.h"

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Scores.h"

using Own = network::TPlayerPrivate;
using Known = network::TPlayerPublic;

// The accessors in one row have to belong to the same ladder: the types would not reveal a mix-up,
// since the rows share their signatures.
constexpr struct LevelLadder {
  int experienceID, pointID;
  const char* curve;  // in the tunables: from each level to the next
  int (Known::*level)() const;
  void (Known::*setLevel)(int);
  int64_t (Own::*experience)() const;
  void (Own::*setExperience)(int64_t);
  void (Own::*setNeeded)(int64_t);
} ladders[] = {
    {ItemIDs::EXP, ItemIDs::LEVEL_POINT, "EXPs", &Known::level, &Known::set_level, &Own::exp, &Own::set_exp,
     &Own::set_max_exp},
    {ItemIDs::WORLD_EXP, ItemIDs::WORLD_LEVEL_POINT, "WorldEXPs", &Known::world_level, &Known::set_world_level,
     &Own::world_exp, &Own::set_world_exp, &Own::set_max_world_exp},
    {ItemIDs::REALM_EXP, ItemIDs::REALM_LEVEL_POINT, "RealmEXPs", &Known::realm_level, &Known::set_realm_level,
     &Own::realm_exp, &Own::set_realm_exp, &Own::set_max_realm_exp},
};

// Yields the end of the table for other items, so check IsExperience before following the pointer.
static const LevelLadder* LadderOf(int dataID) {
  return std::ranges::find(ladders, dataID, &LevelLadder::experienceID);
}

// Reports the level itself, not the gain, so it can be repeated at sign-in.
static void TellGoals(Account& account, const LevelLadder& ladder) {
  const int level = (account.Player().public_().*ladder.level)();
  ReachInDeed(account, {Tag::ACH_LEVEL_UP_ITEM_CONDITION, ladder.experienceID, level});
}

// For goals that are newer than the level
const OnSignIn onSignIn{[](Account& account) {
  for (const LevelLadder& ladder : ladders) TellGoals(account, ladder);
}};

bool IsExperience(int dataID) { return LadderOf(dataID) != std::end(ladders); }

void AddExperience(Account& account, int dataID, int64_t count) {
  if (!IsExperience(dataID)) return;
  const LevelLadder& ladder = *LadderOf(dataID);
  const std::vector<int64_t>& curve = GameData::Get().GetLongArray(ladder.curve);
  Own& own = *account.Player().mutable_private_();
  Known& known = *account.Player().mutable_public_();

  if (dataID == ItemIDs::EXP) AddScore(account, RankingIDs::PLAYER_EXP, std::min<int64_t>(count, INT32_MAX));
  // A new account's level 0 counts as 1, so beginning the first level brings no level point.
  const int before = std::max((known.*ladder.level)(), 1);
  int level = before;
  auto needed = [&] { return Utility::GetSafe(curve, level - 1); };
  int64_t experience = (own.*ladder.experience)() + std::min(count, Constants::MAX_GAME_MONEY);
  // With a curve of 100, 200, 300 and 350 experience at level 1, 100 and then 200 are paid, which
  // leaves level 3 with 50. The curve's size is the highest level; there the last entry only caps
  // what is held.
  for (; level < std::ssize(curve) && experience >= needed(); level++) experience -= needed();
  (own.*ladder.setExperience)(curve.empty() ? experience : std::min(experience, needed()));
  // Only of the first kind does a client tell by 0 that no other level follows.
  const bool isHighest = dataID == ItemIDs::EXP && level >= std::ssize(curve);
  (own.*ladder.setNeeded)(isHighest ? 0 : needed());
  (known.*ladder.setLevel)(level);
  if (level == before) return;
  Give(account, ladder.pointID, level - before);
  TellGoals(account, ladder);
}

void RaiseTo(Account& account, int level) {
  const network::TPlayer& player = account.Player();
  level = std::min(level, GameData::Get().MaxLevel());
  if (player.public_().level() >= level) return;
  // Adds just what the current level lacks: at 40 of 100 that is 60. The target was limited to the
  // highest level above, because this loop ends only when the target is reached.
  while (player.public_().level() < level) {
    AddExperience(account, ItemIDs::EXP, player.private_().max_exp() - player.private_().exp());
  }
  // Has to follow the loop, as AddExperience adds to this score on each pass.
  SetScore(account, RankingIDs::PLAYER_EXP, 0);  // it was not earned
}
