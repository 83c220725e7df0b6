// The ferryman's list: quests in chapters, each with a main quest and its steps. The link is
// "Popup_GuideQuest:CATEGORY".
#include "core/DateManager.h"
#include "core/Parse.h"
#include "data/ResourceManager.h"
#include "engine/controls/BringIntoView.h"
#include "engine/elements/Bar.h"
#include "engine/figures/Particles.h"
#include "engine/frame/Routine.h"
#include "items/cells/Cell_Item.h"
#include "net/AchIDs.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "rules/Goals.h"
#include "shell/Ask.h"
#include "shell/player/Conditions.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"

namespace {

using Quest = ResourceAchievement;
using Quests = std::vector<const Quest*>;

bool IsMain(const Quest* quest) { return quest->ContainsTag(Tag::MAIN); }

Quests GetQuests(int category) {
  Quests quests;
  for (const Quest* one : ResourceManager::Get().GetAchievementsByTag(Tag::MAIN_QUEST)) {
    const bool isOffered = one->visible && Utility::CheckStartUntilAt(*one) && one->category == category;
    if (isOffered && !MyPlayer::Get()->IsAchievementDisabled(one->id)) quests.push_back(one);
  }
  return quests;
}

}  // namespace

// A quest with its first reward, main or not.
class Cell_GuideQuest : public Component {
  FIELDS(Component, txtName, txtDesc, cellReward, sliderProgress, txtProgress, btCollect, goGotReward, particleStamp)
  ACTIONS(GetReward)
 public:
  void Show(const Quest& shown);

 private:
  void GetReward();

  Ref<Label> txtName, txtDesc, txtProgress;
  Ref<Cell_Item> cellReward;
  Ref<Bar> sliderProgress;
  Ref<AnimatedButton> btCollect;
  Ref<Node> goGotReward;
  Ref<Particles> particleStamp;
  const Quest* quest = nullptr;
};
REGISTER(Cell_GuideQuest)

void Cell_GuideQuest::Show(const Quest& shown) {
  const MyPlayer& me = *MyPlayer::Get();
  const int done = GoalProgress(*me.GetOrCreateAchievementByDataID(shown.id)),
            target = std::max(shown.completeParam1, 1);
  const bool isCompleted = me.IsAchievementCompleted(shown.id), isRewarded = me.IsAchievementGotReward(shown.id);
  const bool isLocked = !isCompleted && !isRewarded && IsLocked(me, shown);
  const float share = float(done) / float(target);

  std::exchange(quest, &shown) == &shown ? sliderProgress->Set(share) : sliderProgress->Jump(share);
  txtProgress->SetText(Utility::SFormat("{0}/{1}", done, target));
  txtName->SetText(Utility::SFormat(shown.name, done, shown.completeParam1));
  txtDesc->SetText(isLocked ? L("Popup_GuideQuest_Locked") : shown.desc);
  const AddItem* reward = shown.addItems.empty() ? nullptr : &*shown.addItems.begin();
  cellReward->node->SetActive(reward);
  if (reward) cellReward->InitToReward(*reward);
  cellReward->ShowDimmed(isRewarded);
  if (auto* row = node->Get<Surface>(); row && !IsMain(quest)) row->SetLook(isCompleted ? "on" : "rest");
  btCollect->node->SetActive(!isRewarded);
  btCollect->GetInteractor().Update(isCompleted, "Popup_Achievements_NotYet").Apply();
  goGotReward->SetActive(isRewarded);
}

void Cell_GuideQuest::GetReward() {
  const bool isLast = quest->id == AchIDs::LAST_GUIDE_MAIN_QUEST;
  auto claimed = [isLast] {
    if (isLast) PlatformManager::LogEvent("Guide_End");
  };
  auto seen = [this, isLast] {
    if (IsActive()) particleStamp->Restart();
    if (isLast) InAppReviewManager::Request(false);
  };
  Claim(this, *quest, {.done = claimed, .seen = {this, seen}});
}

class Popup_GuideQuest : public UIPopup {
  FIELDS(UIPopup, cellMain, gameObjectGenerator, txtGuideLevel, btLeft, btRight, goQuests, goEmpty)
  ACTIONS(OnStep)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    category = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0);
  }
  void Refresh() override;

 private:
  void OnStep(int by);

  Ref<Cell_GuideQuest> cellMain;
  Ref<GameObjectGenerator> gameObjectGenerator;
  Ref<Label> txtGuideLevel;
  Ref<AnimatedButton> btLeft, btRight;
  Ref<Node> goQuests, goEmpty;

  int category = 0;
  int page = 0;           // among the main quests
  int nextStep = 0;       // has been scrolled to
  bool isChosen = false;  // by the arrows; else it is the first that is not over or has a reward waiting
};
REGISTER(Popup_GuideQuest)

void Popup_GuideQuest::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return;
  const Quests quests = GetQuests(category);
  Quests mains, steps;
  std::ranges::copy_if(quests, std::back_inserter(mains), IsMain);
  std::ranges::stable_sort(mains, {}, &Quest::group);
  goQuests->SetActive(!mains.empty());
  goEmpty->SetActive(mains.empty());
  if (mains.empty()) return;

  auto isOpen = [me](const Quest* one) { return !me->IsAchievementGotReward(one->id); };
  auto isWanted = [&](const Quest* main) {
    auto waits = [&](const Quest* one) { return one->group == main->group && me->IsAchievementCompleted(one->id); };
    return isOpen(main) || std::ranges::any_of(quests, waits);
  };
  if (!isChosen) page = int(std::ranges::find_if(mains, isWanted) - mains.begin());
  page = std::clamp(page, 0, int(mains.size()) - 1);
  const int level = mains[page]->group;
  bool waitsBefore = false, waitsAfter = false;
  for (const Quest* one : quests) {
    if (one->group != level) (one->group < level ? waitsBefore : waitsAfter) |= me->IsAchievementCompleted(one->id);
    if (one->group == level && !IsMain(one)) steps.push_back(one);
  }
  btLeft->node->SetActive(page > 0);
  btRight->node->SetActive(page + 1 < int(mains.size()));
  btLeft->node->Find("Waits")->SetActive(waitsBefore);
  btRight->node->Find("Waits")->SetActive(waitsAfter);
  txtGuideLevel->SetText(L("Popup_GuideQuest_Chapter", level));
  cellMain->Show(*mains[page]);
  const auto next = std::ranges::find_if(steps, isOpen);
  const int nextID = next != steps.end() ? (*next)->id : 0;
  const bool isNewStep = std::exchange(nextStep, nextID) != nextID;
  gameObjectGenerator->Initialize(steps, [&](const Quest* one, Node& cell) {
    cell.Get<Cell_GuideQuest>()->Show(*one);
    if (isNewStep && one->id == nextID) AfterFrames(this, 1, [step = Ref(&cell)] { BringIntoView(*step); });
  });
}

void Popup_GuideQuest::OnStep(int by) {
  isChosen = true;
  page += by;
  Redraw();
}
