// What shows achievements outside of their screens.
#include "core/DateManager.h"
#include "core/EventBehaviour.h"
#include "data/GameData.h"
#include "features/progression/achievements/AchievementRules.h"
#include "features/progression/missions/MissionRules.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "net/messages/progress.pb.h"
#include "rules/Goals.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/TargetPopups.h"

// The newest that is completed, else the oldest that runs
static const ResourceAchievement* FirstPinned(const MyPlayer& me) {
  // Completed ones get their negated ID as key, and the smallest key wins. With 5 and 9 completed
  // and 3 running the keys are -5, -9 and 3, so 9 is taken; with only 3 and 7 running it is 3.
  const ResourceAchievement* first = nullptr;
  auto key = [&](int id) { return me.IsAchievementCompleted(id) ? -id : id; };
  for (const AchievementPtr& own : me.GetAchievementsByTag(Tag::ACH_PIN_ON_HUD)) {
    const ResourceAchievement* one = ResourceAchievement::Get(own->id());
    if (!one || !one->visible || !Utility::CheckStartUntilAt(*one) || IsLockedByParent(me, *one)) continue;
    // What neither runs nor waits for its reward is passed over, such as one whose reward has been
    // taken.
    if (!me.IsAchievementDoing(one->id) && !me.IsAchievementCompleted(one->id)) continue;
    if (!first || key(one->id) < key(first->id)) first = one;
  }
  return first;
}

// On the lobby: one achievement or mission with the tag ACH_PIN_ON_HUD. A tap leads to it, or takes its reward.
class Panel_PinnedAch : public EventBehaviour {
  FIELDS(EventBehaviour, panelCompleted, cellReward, txtName, txtDesc, txtLabel)
  ACTIONS(OnTap)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  // Chooses the achievement anew at each redraw and keeps its ID for OnTap. With no player or
  // nothing pinned the whole node is switched off.
  void Refresh() override {
    const ResourceAchievement* pinned = MyPlayer::Get() ? FirstPinned(*MyPlayer::Get()) : nullptr;
    node->SetActive(pinned);
    if (!pinned) return;
    achID = pinned->id;
    const bool isCompleted = MyPlayer::Get()->IsAchievementCompleted(achID);
    panelCompleted->SetActive(isCompleted);
    txtName->SetText(pinned->name);
    // The hint that a tap leads somewhere shows only while that is so: not when the tap would take
    // the reward, nor when there is no target.
    txtLabel->SetText(isCompleted || pinned->targetPopup.empty() ? "" : L("Panel_PinnedAch_TargetPopup"));
    cellReward->node->SetActive(!pinned->addItems.empty());
    // Only the first reward is shown. The check must stay, since an empty list has no first entry
    // to read.
    if (!pinned->addItems.empty()) cellReward->InitToReward(*pinned->addItems.begin());

    // With sub-goals, the first of them stands for the progress; without one, the description is
    // shown instead.
    const ResourceAchievement* goal =
        pinned->subIDs.empty() ? nullptr : ResourceAchievement::Get(*pinned->subIDs.begin());
    if (!goal) return txtDesc->SetText(pinned->desc);
    const int done = GetGoalProgress(*goal), target = goal->completeParam1;
    // At 3 of 10 the count is red, at 10 of 10 it is green.
    txtDesc->SetText(Utility::SFormat("{0} <color={1}>({2}/{3})</color>", goal->name, done < target ? "red" : "#72FF00",
                                      done, target));
  }

 private:
  void OnTap() {
    // Works from the stored ID and asks for the state again, so the tap follows what holds now and
    // not what was last drawn.
    const ResourceAchievement* pinned = ResourceAchievement::Get(achID);
    if (!pinned) return;
    if (MyPlayer::Get()->IsAchievementCompleted(achID)) {
      network::GetAchievementReward request;
      request.set_id(achID);
      auto show = [](const network::GetAchievementReward::Result& result) {
        // A result without items makes neither sound nor window.
        if (result.add_items().empty()) return;
        PlayFX("getReward");
        ShowReceived(result.add_items());
      };
      return void(Ask(this, request, show, {.skipRefreshEdge = true}));
    }
    if (pinned->targetPopup.empty()) return GameManager::Get().ShowToast(L("Panel_PinnedAch_Alert_TargetPopup"));
    ShowTargetPopup(*pinned);
  }

  Ref<Node> panelCompleted;
  Ref<Cell_Item> cellReward;
  Ref<Label> txtName, txtDesc, txtLabel;
  // Stays 0 until Refresh finds an achievement, and keeps its last value while the panel is
  // hidden.
  int achID = 0;
};
REGISTER(Panel_PinnedAch)

// Shows a hint while the achievement that a tunable names runs, once the reward of its ClientParentID is taken.
class TouchAssistant : public EventBehaviour {
  FIELDS(EventBehaviour, achievementKey, contents)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void Created() override {
    // Read once on creation, so a later change of the tunable is not noticed. Without a value the
    // ID is 0, and without a table row the parent stays 0.
    achID = GameData::Get().GetInt(achievementKey, 0);
    if (const ResourceAchievement* row = ResourceAchievement::Get(achID)) achParentID = row->clientParentID;
  }

  void Refresh() override {
    const MyPlayer* me = MyPlayer::Get();
    // Hides again by itself once the achievement no longer runs, as this is drawn anew at each
    // achievement update.
    contents->SetActive(me && me->IsAchievementDoing(achID) && me->IsAchievementGotReward(achParentID));
  }

 private:
  std::string achievementKey;
  Ref<Node> contents;
  int achID = 0, achParentID = 0;
};
REGISTER(TouchAssistant)
