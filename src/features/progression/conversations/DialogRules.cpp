#include "features/progression/conversations/DialogRules.h"

#include "core/DateManager.h"
#include "core/Parse.h"
#include "core/Random.h"
#include "engine/base/Log.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int mostSteps = 1000;  // between two lines; more of them are a circle
constexpr int theEnd = -1;

using Statement = ResourceDialog::Statement;

int PickSubLine(const ResourceDialog& dialog, DialogMemory& memory) {
  std::vector<int> candidates(dialog.subIDs.begin(), dialog.subIDs.end());
  if (candidates.empty()) return theEnd;
  auto last = memory.lastPicks.find(dialog.id);
  if (last != memory.lastPicks.end() && std::erase(candidates, last->second) && candidates.empty()) return last->second;
  return memory.lastPicks[dialog.id] = Utility::PickOne(candidates);
}

// The first that holds, else the last.
template <class Branch>
int FollowBranches(std::vector<Branch> branches, auto holds) {
  std::ranges::stable_sort(branches, {}, &Branch::order);
  return std::find_if(branches.begin(), branches.end() - 1, holds)->childID;
}

bool IsInState(const ResourceDialog::IfAchievement& branch) {
  const AchievementPtr& achievement = MyPlayer::Get()->GetAchievementByDataID(branch.id);
  return achievement && achievement->state() == branch.state;
}

bool HasAsAsked(const ResourceDialog::IfGotItem& branch) {
  return branch.id == 0 || (MyPlayer::Get()->GetItemCount(branch.id) > 0) == (branch.state == 1);
}

// A way of comparing that this version does not know changes nothing.
bool Compare(double left, DialogCompare how, double right, bool soFar) {
  switch (how) {
    case DialogCompare::EQUAL:
      return left == right;
    case DialogCompare::NOT_EQUAL:
      return left != right;
    case DialogCompare::GREATER:
      return left > right;
    case DialogCompare::LESS:
      return left < right;
    case DialogCompare::GREATER_EQUAL:
      return left >= right;
    case DialogCompare::LESS_EQUAL:
      return left <= right;
  }
  return soFar;
}

// In the tables the value stands to the right of an achievement's state, but to the left of the earlier runs.
bool Holds(const ResourceDialog::Statement::Condition& condition, int earlierRuns, bool soFar) {
  double value = std::trunc(condition.floatValue);
  if (condition.type == DialogConditionType::DUPLICATE_DIALOG)
    return Compare(value, condition.compare, earlierRuns, soFar);
  // Not by floatKey, which rounds large ids.
  int id = Utility::TryParse<int>(condition.key).value_or(0);
  const AchievementPtr& achievement = MyPlayer::Get()->GetAchievementByDataID(id);
  if (!achievement) return condition.compare == DialogCompare::NOT_EQUAL;
  return Compare(achievement->state(), condition.compare, value, soFar);
}

bool Holds(const Statement& statement, int earlierRuns) {
  if (!Utility::CheckStartUntilAt(statement.startAt, statement.untilAt)) return false;
  if (statement.conditions.empty()) return true;
  int known = 0, holding = 0;
  for (const ResourceDialog::Statement::Condition& condition : statement.conditions) {
    if (condition.type != DialogConditionType::ACHIEVEMENT && condition.type != DialogConditionType::DUPLICATE_DIALOG)
      continue;
    known++;
    holding += Holds(condition, earlierRuns, holding > 0);
  }
  bool needsAll = std::ranges::count(statement.tags, Statement::Tag::AND) > 0;
  return holding > 0 && (!needsAll || holding == known);
}

// The child of the first statement that holds together with all its inner ones; that is the child of the innermost.
int FollowStatements(const ResourceDialog& dialog, int earlierRuns) {
  for (const Statement& outer : dialog.statements) {
    const Statement* statement = &outer;
    for (int step = 0; step < mostSteps && statement && Holds(*statement, earlierRuns); step++) {
      if (statement->innerStatementID < 0) return statement->childID;
      statement = dialog.innerStatements.Find(statement->innerStatementID);
    }
  }
  return theEnd;
}

int FollowNode(const ResourceDialog& dialog, int earlierRuns, DialogMemory& memory) {
  if (dialog.type == DialogType::RANDOM) return PickSubLine(dialog, memory);
  if (!dialog.ifAchievements.empty())
    return FollowBranches<ResourceDialog::IfAchievement>(dialog.ifAchievements, IsInState);
  if (!dialog.ifGotItems.empty()) return FollowBranches<ResourceDialog::IfGotItem>(dialog.ifGotItems, HasAsAsked);
  return FollowStatements(dialog, earlierRuns);
}

}  // namespace

const ResourceDialog* FindLine(int dialogID, DialogMemory& memory) {
  for (int step = 0; step < mostSteps; step++) {
    const ResourceDialog* dialog = ResourceDialog::Get(dialogID);
    if (!dialog) return nullptr;
    int earlierRuns = memory.runs[dialogID]++;
    if (dialog->type != DialogType::STATEMENT && dialog->type != DialogType::RANDOM) return dialog;
    dialogID = FollowNode(*dialog, earlierRuns, memory);
  }
  LogWarning("Dialog {} leads in a circle", dialogID);
  return nullptr;
}

static const ResourceUnit::ShowDialogGroup* PassSkipped(const ResourceUnit& unit,
                                                        const ResourceUnit::ShowDialogGroup* group) {
  for (int step = 0; group && step < mostSteps; step++) {
    if (group->skipAchID <= 0 || !MyPlayer::Get()->IsAchievementCompletedOrGotReward(group->skipAchID)) return group;
    group = group->skipTo > 0 ? unit.showDialogGroups.Find(group->skipTo) : nullptr;
  }
  return nullptr;
}

const ResourceUnit::ShowDialogGroup* FindFirstGroup(const ResourceUnit& unit) {
  auto first = std::ranges::find_if(unit.showDialogGroups, &ResourceUnit::ShowDialogGroup::initiator);
  return first == unit.showDialogGroups.end() ? nullptr : PassSkipped(unit, &*first);
}

const ResourceUnit::ShowDialogGroup* FindGroup(const ResourceUnit& unit, int groupID) {
  return groupID > 0 ? PassSkipped(unit, unit.showDialogGroups.Find(groupID)) : nullptr;
}
