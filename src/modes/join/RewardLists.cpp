#include "modes/join/RewardLists.h"

#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "items/cells/RewardRow.h"
#include "items/received/Received.h"
#include "net/messages/players.pb.h"
#include "rules/Maps.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"

namespace {

int NumberIn(const std::vector<std::string>& tokens, int index) {
  return Utility::TryParse<int>(Utility::GetSafe(tokens, index)).value_or(0);
}

}  // namespace

// "Popup_JoinYearOneBossRoom_Rewards:GRADE:ACHIEVEMENT"
class Popup_JoinYearOneBossRoom_Rewards : public UIPopup {
  FIELDS(UIPopup, txtTitle, items)
 public:
  void Initialize(int grade, const ResourceAchievement& achievement) {
    txtTitle->SetText(L("Popup_JoinYearOneBossRoom_Rewards_Title", grade));
    items->Initialize(achievement.addItems, [](const AddItem& line, Cell_Item& row) {
      if (!row.InitToReward(line)) return;
      std::string count = line.GetCountText();
      row.RefreshCountText("").txtDesc->SetText("");
      row.txtName->SetText(count.empty() ? row.resItem->name : row.resItem->name + " X " + count);
    });
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceAchievement* achievement = ResourceAchievement::Get(NumberIn(tokens, 1));
    achievement ? Initialize(NumberIn(tokens, 0), *achievement) : Hide();
  }

 private:
  Ref<Label> txtTitle;
  Ref<GameObjectGenerator> items;
};
REGISTER(Popup_JoinYearOneBossRoom_Rewards)

void ShowGradeRewards(int grade, const ResourceAchievement& achievement) {
  GameManager::Get().ShowPopup<Popup_JoinYearOneBossRoom_Rewards>()->Initialize(grade, achievement);
}

const Picture* WeeklyGrade::Prize() const {
  const ResourceItem* prize = last && !last->addItems.empty() ? ResourceItem::Get(last->addItems[0].id) : nullptr;
  return prize ? prize->sprite.Get() : nullptr;
}

WeeklyGrade GetWeeklyGrade(Tag tag) {
  auto& tagged = ResourceManager::Get().GetAchievementsByTag(tag);
  std::vector<const ResourceAchievement*> grades(tagged.begin(), tagged.end());
  std::ranges::sort(grades, {}, [](auto* one) { return int(one->id); });
  const MyPlayer& me = *MyPlayer::Get();
  WeeklyGrade week;
  for (const ResourceAchievement* one : grades) {
    const AchievementPtr& own = me.GetAchievementByDataID(one->id);
    week.last = grades.back();
    week.current = one;
    week.grade = one->id - grades[0]->id + 1;
    week.progress = own && own->state() >= 0 ? own->param1() : 0;
    if (!me.IsAchievementCompletedOrGotReward(one->id)) break;
    if (me.IsAchievementCompleted(one->id)) week.completed.emplace_back(one->id, week.grade);
  }
  return week;
}

void TakeGradeReward(UIPopup* owner, const WeeklyGrade& week, const char* titleKey,
                     std::function<void(const ItemList&)> taken) {
  if (!week.current) return;
  if (week.completed.empty()) return ShowGradeRewards(week.grade, *week.current);
  auto [goal, grade] = week.completed[0];
  network::GetAchievementReward request;
  request.set_id(goal);
  Ask(owner, request, [taken, title = L(titleKey, grade)](const network::GetAchievementReward::Result& result) {
    const ItemList items = ToPointers(result.add_items());
    ShowReceived(items, {.title = title});  // under the grade's name, so it is no Claim
    if (taken) taken(items);
  });
}

// The rewards of each wave of a room mode: "Popup_ModeRewardInfo:MODE"
class Popup_ModeRewardInfo : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Initialize(int mode) {
    auto& maps = ResourceManager::Get().GetMaps();
    auto found = std::ranges::find(maps, mode, &ResourceMap::mode);
    if (found == maps.end()) return Hide();
    std::vector<const AddItemGroup*> groups;
    for (const AddItemGroup& group : (*found)->addItemGroups) {
      if (group.id < chestGroups) groups.push_back(&group);
    }
    table->Initialize(this, int(groups.size()), [groups](int row, Node& cell) {
      constexpr int most = 4;
      const AddItemGroup& group = *At(groups, row);
      cell.Find<Label>("Wave")->SetText(std::to_string(group.id));
      cell.Find<RewardRow>("Rewards")->Show(group.addItems.Values() | std::views::take(most));
    });
  }
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { Initialize(NumberIn(tokens, 0)); }
  void Refresh() override { table->ReloadData(); }

 private:
  Ref<UITableView> table;
};
REGISTER(Popup_ModeRewardInfo)
