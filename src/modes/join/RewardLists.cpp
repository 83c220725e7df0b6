/*
 * Lists rewards in two popups, one for a single grade of a ladder and one for the waves of a room
 * mode. Both can be opened by a link, whose tokens are read as numbers and passed to Initialize.
 * Either closes itself when the numbers lead to no achievement or no map. Other code reaches the
 * grade popup through ShowGradeRewards, which skips the tokens.
 */
#include "modes/join/RewardLists.h"

#include "core/Parse.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "items/cells/RewardRow.h"
#include "net/messages/items.pb.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"

static int NumberIn(const std::vector<std::string>& tokens, int index) {
  // A token that is absent or unreadable counts as 0, so callers need no check of the token count.
  return Utility::TryParse<int>(Utility::GetSafe(tokens, index)).value_or(0);
}

// "Popup_JoinYearOneBossRoom_Rewards:GRADE:ACHIEVEMENT"
class Popup_JoinYearOneBossRoom_Rewards : public UIPopup {
  FIELDS(UIPopup, txtTitle, items)
 public:
  void Initialize(int grade, const ResourceAchievement& achievement) {
    txtTitle->SetText(L("Popup_JoinYearOneBossRoom_Rewards_Title", grade));
    SetRewards(achievement.addItems);
  }

  void SetRewards(const auto& lines) {
    items->Initialize(lines, [](const AddItem& line, Cell_Item& row) {
      row.Refresh(ResourceItem::Get(line.id)).txtDesc->SetText("");
      // Only with an item, since the id of a line may match none and there is no name to build on
      // then.
      if (row.resItem) row.txtName->SetText(row.resItem->name + " X " + line.GetCountText());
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

// The rewards of each wave of a room mode: "Popup_ModeRewardInfo:MODE"
class Popup_ModeRewardInfo : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Initialize(int mode) {
    auto& maps = ResourceManager::Get().Maps();
    // The first map of the mode stands for all of its maps.
    auto found = std::ranges::find(maps, mode, &ResourceMap::mode);
    if (found == maps.end()) return Hide();
    std::vector<const AddItemGroup*> groups;
    for (const AddItemGroup& group : (*found)->addItemGroups) {
      // Groups from chestGroups upwards are no waves and get no row. The id of those that remain
      // is shown as the wave number.
      if (group.id < chestGroups) groups.push_back(&group);
    }
    // The list is captured by value because the table fills its rows after this method has
    // returned. Its pointers lead into the resource tables.
    table->Initialize(this, int(groups.size()), [groups](int row, Node& cell) {
      constexpr int most = 4;
      const AddItemGroup& group = *At(groups, row);
      cell.Find<Label>("Wave")->SetText(std::to_string(group.id));
      std::vector<Reward> rewards;
      // A row shows the first four lines of its group and drops the rest.
      for (const AddItem& line : group.addItems.Values() | std::views::take(most)) {
        auto least = std::make_shared<network::TItem>();  // which its tooltip explains
        least->set_data_id(line.id);
        // A line that pays at least 2 gets a tooltip item with a count of 2, while the cell itself
        // is still built from the whole line.
        least->set_count(line.minCount);
        rewards.emplace_back(line).item = least;
      }
      cell.Find<RewardRow>("Rewards")->Show(std::move(rewards));
    });
  }
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { Initialize(NumberIn(tokens, 0)); }
  void Refresh() override { table->ReloadData(); }

 private:
  Ref<UITableView> table;
};
REGISTER(Popup_ModeRewardInfo)
