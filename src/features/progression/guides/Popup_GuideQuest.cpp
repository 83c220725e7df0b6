// The ferryman's list: quests in chapters, each with a main quest and its steps. The link is
// "Popup_GuideQuest:CATEGORY".
#include "core/DateManager.h"
#include "core/Parse.h"
#include "data/AddItems.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Image.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "lobby/board/QuestPanel.h"
#include "net/AchIDs.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/Conditions.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

using Quest = ResourceAchievement;
using Quests = std::vector<const Quest*>;

static bool IsMain(const Quest* quest) { return quest->ContainsTag(Tag::MAIN); }

static Quests GetQuests(int category) {
  Quests quests;
  for (const Quest* one : ResourceManager::Get().GetAchievementsByTag(Tag::MAIN_QUEST)) {
    const bool isOffered = one->visible && Utility::CheckStartUntilAt(*one) && one->category == category;
    if (isOffered && !MyPlayer::Get()->IsAchievementDisabled(one->id)) quests.push_back(one);
  }
  return quests;
}

static int ProgressOf(const Quest& quest) {
  return GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(quest.id));
}

// The first reward of a quest. A tap takes it once the quest is completed.
class Cell_GuideQuest : public Component {
  FIELDS(Component, bt, txtName, imgIcon, txtCount, goCompleted, goGotReward, particleStamp)
  ACTIONS(GetReward)
 public:
  void Show(const Quest& shown, std::string_view name) {
    quest = &shown;
    const AddItem* reward = shown.addItems.empty() ? nullptr : &shown.addItems[0];
    const bool isCompleted = MyPlayer::Get()->IsAchievementCompleted(shown.id);
    txtName->SetText(name);
    imgIcon->SetPicture(reward ? reward->GetSprite() : nullptr);
    if (txtCount) txtCount->SetText(reward ? std::to_string(reward->count) : "");
    goCompleted->SetActive(isCompleted);
    goGotReward->SetActive(MyPlayer::Get()->IsAchievementGotReward(shown.id));
    bt->SetInteractable(isCompleted);
  }

 private:
  void GetReward() {
    if (MyPlayer::Get()->SkipRefreshEdge()) return;  // something else is under way
    Claim(this, *quest, {.seen = {this, [this, id = quest->id] { HandleRewarded(id); }}});
  }

  // The news may still be on its way.
  void HandleRewarded(int id) {
    if (IsActive() && quest->id == id) {
      particleStamp->Restart();
      goCompleted->SetActive(false);
      bt->SetInteractable(false);
    }
    if (id != AchIDs::LAST_GUIDE_MAIN_QUEST) return;
    InAppReviewManager::Request(false);
    PlatformManager::LogEvent("Guide_End");
  }

  Ref<AnimatedButton> bt;
  Ref<Label> txtName;
  Maybe<Label> txtCount;
  Ref<Image> imgIcon;
  Ref<Node> goCompleted, goGotReward;
  Ref<Particles> particleStamp;
  const Quest* quest = nullptr;
};
REGISTER(Cell_GuideQuest)

class Popup_GuideQuest : public UIPopup {
  FIELDS(UIPopup, btMainReward, gameObjectGenerator, guideQuestBar, txtHeaderTitle, imgRewardIcon, txtRewardName,
         txtGuideLevel, txtGuideTitle, btLeft, btRight, goQuests, goEmpty)
  ACTIONS(OnStep)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    category = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0);
  }
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }

  void Refresh() override {
    if (!MyPlayer::Get()) return;
    const Quests quests = GetQuests(category);
    Quests mains, steps;
    std::ranges::copy_if(quests, std::back_inserter(mains), IsMain);
    goQuests->SetActive(!mains.empty());
    goEmpty->SetActive(mains.empty());
    if (mains.empty()) return;

    const int last = int(mains.size()) - 1;
    if (page < 0) {
      const Quest* next = QuestPanel::Current();
      page = int(std::ranges::find(mains, next ? next->group : 1, &Quest::group) - mains.begin());
    }
    page = std::clamp(page, 0, last);
    const Quest& main = *mains[page];
    const bool isSame = std::exchange(level, int(main.group)) == main.group;
    bool waitsBefore = false, waitsAfter = false;
    for (const Quest* one : quests) {
      const bool waits = MyPlayer::Get()->IsAchievementCompleted(one->id);
      if (one->group != level) (one->group < level ? waitsBefore : waitsAfter) |= waits;
      if (one->group == level && !IsMain(one)) steps.push_back(one);
    }
    ShowArrow(*btLeft, page > 0, waitsBefore);
    ShowArrow(*btRight, page < last, waitsAfter);
    SetMain(main, isSame, last > 0);
    gameObjectGenerator->Initialize(steps, [](const Quest* one, Node& cell) {
      cell.Get<Cell_GuideQuest>()->Show(*one, L(one->name, ProgressOf(*one), one->completeParam1));
    });
  }

 private:
  void SetMain(const Quest& quest, bool animate, bool hasNavigator) {
    txtGuideLevel->node->Parent()->SetActive(hasNavigator);
    txtGuideTitle->node->SetActive(hasNavigator);
    txtGuideLevel->SetText(std::to_string(quest.group));
    txtGuideTitle->SetText(quest.name);
    if (!hasNavigator) txtHeaderTitle->SetText(quest.name);

    const AddItem* reward = quest.addItems.empty() ? nullptr : &quest.addItems[0];
    const ResourceItem* item = reward ? ResourceItem::Get(reward->id) : nullptr;
    btMainReward->node->SetActive(item);
    if (!item) return;
    imgRewardIcon->SetPicture(reward->GetSprite());
    txtRewardName->SetText(item->name);
    btMainReward->Show(quest, item->name);
    guideQuestBar->node->Find<Label>("Label")->SetText(std::to_string(ProgressOf(quest)));
    const float share = float(ProgressOf(quest)) / float(std::max(quest.completeParam1, 1));
    barMotion.Stop();
    if (!animate) return guideQuestBar->Jump(share);
    barMotion = Animate(this, guideQuestBar->Value(), share, 0.5f, [this](float now) {
                  guideQuestBar->Jump(now);
                }).SetEase(Ease::InSine);
  }

  // It blinks while a reward waits that way.
  void ShowArrow(AnimatedButton& arrow, bool isShown, bool waits) {
    arrow.node->SetActive(isShown);
    Found<Clips> clips = arrow.node->Find<Clips>("Image");
    if (waits && !clips->IsPlaying()) clips->Play("Blink");
    if (!waits) clips->Hold("Blink", 0);
  }

  void OnStep(int by) {
    page += by;
    gameObjectGenerator->node->GetInParents<ScrollRectEx>()->SetVerticalPosition(1);
    Redraw();
  }

  Ref<Cell_GuideQuest> btMainReward;
  Ref<GameObjectGenerator> gameObjectGenerator;
  Ref<Bar> guideQuestBar;
  Ref<Label> txtHeaderTitle, txtRewardName, txtGuideLevel, txtGuideTitle;
  Ref<Image> imgRewardIcon;
  Ref<AnimatedButton> btLeft, btRight;
  Ref<Node> goQuests, goEmpty;

  int category = 0;
  int page = -1;  // among the main quests; at first that of the chapter in progress
  int level = 0;  // that shows
  Tween barMotion;
};
REGISTER(Popup_GuideQuest)
