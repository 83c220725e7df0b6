// The book of achievements: the level that their points bring, and a list for each category.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ResourceItem.h"
#include "engine/elements/Bar.h"
#include "engine/figures/Particles.h"
#include "features/progression/achievements/AchievementRules.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Guide_Object.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// One row of the list. A cell can be given another achievement by a later Show, so `id` tells
// which one it holds now, and both of its actions go by that.
class Cell_Achievement : public Component {
  FIELDS(Component, txtName, txtDesc, cellItem, goExpPanel, imgExp, txtExp, sliderProgress, txtProgress, goTracked,
         btComplete, goCompleted)
  ACTIONS(OnTrack, OnComplete)
 public:
  void Show(const ResourceAchievement& achievement, int row) {
    using State = ResourceAchievement::State;
    const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(achievement.id);
    // An achievement for which the player has no record yet counts as running.
    const int state = own ? own->state() : State::DOING, target = achievement.completeParam1;
    // The states are compared by their order: at COMPLETED the reward waits, above it the reward
    // has been taken. Only the first of these enables the button.
    const bool isOver = state >= State::COMPLETED, isRewarded = state > State::COMPLETED;
    // A finished one with target 10 reads 10/10 whatever its counter holds. One tagged REPEAT
    // shows its counter even then.
    const int done = isOver && !achievement.ContainsTag(Tag::REPEAT) ? target : own ? GoalProgress(*own) : 0;
    // The target is raised to at least 1, so a goal without a target does not divide by zero. 3 of
    // 12 gives 0.25.
    const float share = isOver ? 1 : float(done) / float(std::max(target, 1));

    // Stores the new ID and tells in the same step whether the cell held this achievement before.
    // Set is for progress within one achievement, Jump for a cell that was given another. The
    // lines below rely on `id` being set here.
    std::exchange(id, achievement.id) == achievement.id ? sliderProgress->Set(share) : sliderProgress->Jump(share);
    txtProgress->SetText(target < 1 && !isOver ? "" : Utility::SFormat("{0}/{1}", done, target));
    txtName->SetText(achievement.name);
    txtDesc->SetText(achievement.desc);
    ShowRewards(achievement);
    node->Get<Surface>()->SetLook(row % 2 == 0 ? "even" : "odd");
    goTracked->SetActive(trackedAchIDs.Contains(id));
    goCompleted->SetActive(isRewarded);
    btComplete->SetInteractable(state == State::COMPLETED);
    // Gives the guide marks inside the cell the ID of this row, which has to be renewed whenever
    // the cell changes its achievement.
    for (Guide_Object* mark : node->AllInChildren<Guide_Object>()) mark->param2 = std::to_string(id);
  }

 private:
  void ShowRewards(const ResourceAchievement& achievement) {
    auto isPoints = [](const AddItem& line) { return line.id == ItemIDs::ACHIEVEMENT_EXP; };
    auto& lines = achievement.addItems;
    // Splits the rewards in two: the first line of achievement points goes to the points panel,
    // the first other line to the item cell. Further lines are not shown.
    const auto points = std::ranges::find_if(lines, isPoints), item = std::ranges::find_if_not(lines, isPoints);
    cellItem->node->SetActive(item != lines.end());
    if (item != lines.end() && cellItem->InitToReward(*item))
      cellItem->RefreshCountText(Utility::ToMoneyNum(int64_t(item->count)));
    goExpPanel->SetActive(points != lines.end());
    if (points != lines.end()) imgExp->SetPicture(points->GetSprite());
    txtExp->SetText(Utility::ToMoneyNum(points == lines.end() ? 0 : points->count));
  }

  void OnTrack() {
    PinOrUnpin(id);
    // Read after the change, so the sign shows the new state at once without a redraw of the list.
    goTracked->SetActive(trackedAchIDs.Contains(id));
  }

  void OnComplete() { ClaimAchievement(this, id); }

  Ref<Label> txtName, txtDesc, txtExp, txtProgress;
  Ref<Cell_Item> cellItem;
  Ref<Image> imgExp;
  Ref<Node> goExpPanel, goTracked, goCompleted;
  Ref<Bar> sliderProgress;
  Ref<AnimatedButton> btComplete;
  int id = 0;
};
REGISTER(Cell_Achievement)

ENUM(AchievementsTab, SUMMARY, LIST)

class Popup_Achievements : public UIPopup {
  FIELDS(UIPopup, tab, tabCategory, table, goMedal, particleLevelUp, txtAchievementLevel, sliderAchievementEXP,
         txtAchievementEXP, txtAchievementEXPProgress, cellLevelReward, btAchievementGet, goCategories)
  ACTIONS(GetAchievementLevelReward)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const std::string token = Utility::GetSafe(tokens, 0);
    // "1|3" opens the list at the tab with index 3, which is category 4. Without a bar the whole
    // token is the tab and the category is left as it is. What is no number becomes 0.
    const size_t bar = token.find('|');
    tab->SetSelected(Tab(Utility::TryParse<int>(token.substr(0, bar)).value_or(0)));
    if (bar != token.npos) tabCategory->SetSelected(Utility::TryParse<int>(token.substr(bar + 1)).value_or(0));
  }

  void Refresh() override {
    if (!MyPlayer::Get()) return;
    // Level and categories are refreshed on either tab, because they also set the badges on the
    // tabs. The list is built only while it is open.
    RefreshLevel();
    RefreshCategories();
    if (tab->Value<Tab>() != Tab::LIST) return;
    // Tabs count from 0, categories from 1.
    const auto listed = GetListedAchievements(tabCategory->Selected() + 1);
    table->Initialize(this, int(listed.size()),
                      [listed](int row, Cell_Achievement& cell) { cell.Show(*At(listed, row), row); });
  }

  void Created() override {
    UIPopup::Created();
    tab->onChanged.Add(this, [this] { Redraw(); });
    tabCategory->onChanged.Add(this, [this] {
      // Another category starts at its top, not at the place to which the last one was scrolled.
      table->ScrollsToTop();
      Redraw();
    });
  }

 private:
  using Tab = AchievementsTab;
  static float Visible(float share) { return Utility::MinSliderValue(share, 0.07f); }
  // Cuts off rather than rounds, so 0.999 reads 99% and 100% is kept for a full share. The tiny
  // addition makes up for float products that fall just short of a whole number.
  static std::string Percent(float share) { return Utility::SFormat("{0}%", int(share * 100 + 0.00001f)); }

  void RefreshLevel() {
    const AchievementLevel mine = AchievementLevel::Mine();
    txtAchievementLevel->SetText(std::to_string(mine.level));
    txtAchievementEXP->SetText(Utility::ToMoneyNum(mine.points) +
                               (mine.need > 0 ? "/" + Utility::ToMoneyNum(mine.need) : ""));
    txtAchievementEXPProgress->SetText(Percent(mine.Share()));
    sliderAchievementEXP->Set(Visible(mine.Share()));
    btAchievementGet->SetInteractable(mine.CanRise());
    btAchievementGet->SetBadges(mine.CanRise());
    tab->GetTab(Tab::SUMMARY)->SetBadges(mine.CanRise());

    const ResourceItem* row = ResourceItem::Get(ItemIDs::ACHIEVEMENT_LEVEL);
    // Only the first reward is shown; without a row or a reward the cell is hidden.
    const AddItem* reward = row ? row->addItems.GetSafe(0) : nullptr;
    cellLevelReward->node->SetActive(reward);
    // The count is left blank for a single piece.
    if (reward && cellLevelReward->InitToReward(*reward))
      cellLevelReward->RefreshCountText(reward->count > 1 ? std::to_string(reward->count) : "");
  }

  void RefreshCategories() {
    bool hasAny = false;
    // Rows belong to categories by their position alone: the first child is category 1. Reordering
    // the children in the layout would show the wrong shares.
    for (int index = 0; Node * row : goCategories->Children()) {
      // Asked before the tab is checked, since the badge of the list tab needs the answer for each
      // row on either tab.
      const bool isClaimable = HasClaimableAchievement(++index);
      hasAny |= isClaimable;
      if (tab->Value<Tab>() != Tab::SUMMARY) continue;  // nobody sees the row
      const float share = GetRewardedShare(index);
      Found<Bar> bar = row->Find<Bar>("Bar");
      bar->Set(Visible(share));
      bar->node->Find<Surface>("Level")->SetLook(share >= 1 ? "progress" : "experience");
      bar->node->Find<Label>("Label")->SetText(Percent(share));
      row->GetInChildren<Badge>()->SetCount(isClaimable ? 0 : -1);
    }
    tab->GetTab(Tab::LIST)->SetBadges(hasAny);
  }

  void GetAchievementLevelReward() {
    UseCashItemByDataID(this, ItemIDs::ACHIEVEMENT_LEVEL, {}, [this] {
      particleLevelUp->Restart();
      // A punch that still runs is finished first, so the new one does not start from a
      // half-scaled medal.
      FinishTweens(goMedal.Get());
      Punch(goMedal.Get(), {0.25f, 0.25f}, 0.4f, 2);
    });
  }

  Ref<UITabBar_Old> tab, tabCategory;
  Ref<UITableView> table;
  Ref<Node> goMedal, goCategories;
  Ref<Particles> particleLevelUp;
  Ref<Label> txtAchievementLevel, txtAchievementEXP, txtAchievementEXPProgress;
  Ref<Bar> sliderAchievementEXP;
  Ref<Cell_Item> cellLevelReward;
  Ref<AnimatedButton> btAchievementGet;
};
REGISTER(Popup_Achievements)
