#include "server/Goals.h"

#include <algorithm>

#include "data/ResourceManager.h"
#include "server/Accounts.h"
#include "server/accounts.pb.h"

namespace {

using State = ResourceAchievement::State;

network::TAchievement* Find(Account& account, int id) {
  auto& all = *account.Record().mutable_achievements();
  auto found = std::ranges::find(all, id, &network::TAchievement::id);
  return found == all.end() ? nullptr : &*found;
}

void Count(Account& account, const ResourceAchievement& goal, int64_t more) {
  const network::TAchievement* parent = Find(account, goal.parentID);
  if (goal.parentID != 0 && (!parent || parent->state() != State::GOT_REWARD)) return;
  network::TAchievement& own = AchievementOf(account, goal.id);
  if (own.state() != State::DOING) return;
  own.set_param1(int(std::min<int64_t>(own.param1() + more, goal.completeParam1)));
  if (own.param1() >= goal.completeParam1) own.set_state(State::COMPLETED);
}

// A goal that names no map, or no monster or item, takes any.
void CountAll(Account& account, Tag deed, int mapID, int what, int64_t more) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(deed)) {
    bool isKept = goal->type == AchievementType::GUIDE || goal->ContainsTag(Tag::CONQUER);
    bool fits = (goal->currentMapID == 0 || goal->currentMapID == mapID) && (goal->param1 == 0 || goal->param1 == what);
    if (isKept && fits) Count(account, *goal, more);
  }
}

}  // namespace

network::TAchievement& AchievementOf(Account& account, int id) {
  if (network::TAchievement* known = Find(account, id)) return *known;
  network::TAchievement& added = *account.Record().add_achievements();
  added.set_id(id);
  return added;
}

void CountDefeat(Account& account, int mapID, int unitID) {
  for (Tag deed : {Tag::ACH_DEFEAT_MONSTER, Tag::CONQUER}) CountAll(account, deed, mapID, unitID, 1);
}

void CountFind(Account& account, int mapID, int itemID, int64_t count) {
  CountAll(account, Tag::ACH_GOT_ITEM, mapID, itemID, count);
}

void CountStep(Account& account, int stepID) {
  const ResourceAchievement* step = ResourceAchievement::Get(stepID);
  if (auto* quest = step ? ResourceAchievement::Get(step->mainID) : nullptr) Count(account, *quest, 1);
}
