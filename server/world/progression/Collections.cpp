// The goals of the collection book follow what is owned; their bonuses, the sets of titles and their prefixes.
#include "core/ItemIDs.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/TitleSets.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

namespace {

void Reach(Account& account, const ResourceAchievement& goal, int progress) {
  if (progress < 1) return;
  const int more = progress - GoalProgress(AchievementOf(account, goal.id));
  if (more > 0) AdvanceGoal(account, goal, more);
}

// Those that the player has ever had
void CountSkins(Account& account) {
  std::map<int, int> byGrade;
  for (const ResourceItem* skin : ResourceManager::Get().GetItemsByType(ItemType::AVATAR))
    byGrade[skin->grade] += skin->visible && account.FindItemByDataID(skin->id);
  for (const ResourceAchievement* step : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_NEW_AVATAR)) {
    if (step->param1 > 0) Reach(account, *step, byGrade[step->param1]);
  }
}

void HearOfSkin(Account& account, const Deed&) { CountSkins(account); }

bool IsInBook(const ResourceItem* row) { return row && row->wiki && IsPiece(*row); }

// Whatever gave it its level
void Record(Account& account, const network::TItem& piece) {
  for (int id : GetData(piece)->achievementIDs) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (goal) Reach(account, *goal, goal->ContainsTag(Tag::ACH_LEVEL_UP_ITEM_CONDITION) ? piece.level() : 1);
  }
}

void HearOfPiece(Account& account, const Deed& deed) {
  if (!IsInBook(ResourceItem::Get(deed.what))) return;
  for (const network::TItem& item : account.Player().private_bag().items()) {
    if (item.data_id() == deed.what) Record(account, item);
  }
}

// For what was there before its goal
void CatchUp(Account& account) {
  CountSkins(account);
  for (const network::TItem& item : account.Player().private_bag().items()) {
    if (IsInBook(GetData(item))) Record(account, item);
  }
}

// Any set may be worn; what it gives depends on the titles that are owned.
void WearSet(Using& use) {
  const int id = use.request.param1() ? int(use.row.id) : 0;
  network::TItem& worn = RecordOf(use.me, ItemIDs::TITLE_SET_0);
  worn.set_count(1);
  ChosenLook.Set(worn, id);
  use.me.Player().mutable_public_()->set_title_set_data_id(id);
}

void WearPrefix(Using& use) {
  if (CountOf(use.me, use.row.parentID) < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  ChosenLook.Set(RecordOf(use.me, use.row.parentID), use.request.param1() ? use.Owned().data_id() : 0);
}

void AddStatsOf(int dataID, std::vector<float>& stats) {
  if (const ResourceItem* row = ResourceItem::Get(dataID)) row->addStats.Apply(stats, 1, 1);
}

// The id of a set's group is that of the row with its stats.
void AddSet(Account& account, std::vector<float>& stats) {
  const ResourceItem* set = ResourceItem::Get(account.Player().public_().title_set_data_id());
  if (!set) return;
  int owned = 0, position = 0;
  for (int titleID : set->childItemIDs) {
    if (CountOf(account, titleID) < 1) continue;
    owned++;
    AddStatsOf(int(ChosenLook(*account.FindItemByDataID(titleID))), stats);
  }
  for (const DescGroup& group : set->descGroups) {
    if (IsSetGroupActive(position++, owned)) AddStatsOf(group.id, stats);
  }
}

void AddBonuses(Account& account, std::vector<float>& stats) {
  for (const network::TItem& item : account.Player().private_bag().items()) {
    const ResourceItem* row = GetData(item);
    if (row && row->type == ItemType::ACHIEVEMENT_STAT && item.count() > 0) row->addStats.Apply(stats, 1, 1);
  }
}

// Has the titles of the first set but one, with their first prefixes, and some of the hunt.
void PrepareCollector(Account& account) {
  for (int id : {2900401, 2900402, 2900403, 2900501, 2900502, 2300501, 2900301}) {
    AchievementOf(account, id).set_state(GoalState::GOT_REWARD);
    Give(account, id);
  }
  GoalProgress.Set(AchievementOf(account, 2300502), 640);
}

const RulesByKind rules{{ItemType::TITLE_SET, WearSet}, {ItemType::PREFIX, WearPrefix}};
const DeedListeners listeners{{Tag::ACH_GOT_NEW_AVATAR, HearOfSkin},
                              {Tag::ACH_GOT_ITEM, HearOfPiece},
                              {Tag::ACH_LEVEL_UP_ITEM_CONDITION, HearOfPiece}};
const OnSignIn onSignIn{CatchUp};
const StatSource bonuses{AddBonuses}, set{AddSet};
const Prepared collector("collector", PrepareCollector);

}  // namespace
