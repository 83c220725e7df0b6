// The player names who brought them here, and is rewarded for those who name the player.
#include "data/ResourceManager.h"
#include "features/events/parts/Parts.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Input.h"

class Popup_EventFriendInvite : public UIPopup {
  FIELDS(UIPopup, txtCount, btInputRecommender, recommender, table)
  ACTIONS(OnInputRecommend, OnGetInviteLink)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)

 public:
  void Started() override {
    SetContentActive(false);
    UIPopup::Started();
    LoadCount({.failed = [this] { Hide(); }});
  }

  // Whoever names the player moves these goals on.
  void HandleEvent(const GameEvent& event) override {
    auto* own =
        event.type == GameEventType::MY_ACHIEVEMENT_UPDATED ? event.args[0].As<network::TAchievement>() : nullptr;
    const ResourceAchievement* goal = own ? ResourceAchievement::Get(own->id()) : nullptr;
    if (goal && goal->ContainsTag(Tag::ACH_RECOMMENDED_PLAYER))
      LoadCount({.withLoading = false, .notice = GameManager::Notice::None});
  }

  void Refresh() override {
    btInputRecommender->SetInteractable(!isDone && !IsAsking(this));
    if (isDone) btInputRecommender->node->Find<Label>("Label")->SetText(L("Complete"));
    const GoalRows& forNaming = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RECOMMEND_PLAYER);
    recommender->node->SetActive(!forNaming.empty());
    if (!forNaming.empty()) ShowGoal(*recommender, *forNaming[0], forNaming[0]->name);
    if (!isDone) recommender->btGetReward->SetInteractable(false);

    GoalRows steps = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RECOMMENDED_PLAYER);
    table->Initialize(this, int(steps.size()), [steps](int row, GoalRow& cell) {
      ShowGoal(cell, *At(steps, row), L("Popup_EventFriendInvite_Players", At(steps, row)->param1));
    });
  }

 private:
  void LoadCount(AskOptions options) {
    network::GetNotices request;
    request.set_in_event(true);
    auto answered = [this](const network::GetNotices::Result& result) {
      SetContentActive(true);
      isDone = result.event_recommend().done();
      txtCount->SetText(L("Popup_EventFriendInvite_InvitePlayers", result.event_recommend().count()));
    };
    Load(this, request, answered, std::move(options));
  }

  static void ShowGoal(GoalRow& row, const ResourceAchievement& goal, const std::string& name) {
    auto taken = [id = std::to_string(goal.id)] { PlatformManager::LogEvent("Achievement_Reward", {{"Item_Id", id}}); };
    const bool isMany = !goal.addItems.empty() && goal.addItems[0].count > 1;
    row.Show(goal, {.name = name,
                    .count = isMany ? "{0}" : "",
                    .claim = {.done = taken, .view = ClaimView::List, .outlives = true}});
  }

  void OnInputRecommend() {
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L("Popup_EventFriendInvite_InputRecommender"), "",
                                                            [this](const std::string& name) { Recommend(name); },
                                                            {.maxLength = 11});
  }

  void Recommend(const std::string& name) {
    if (!Alive()) return;
    network::EventRecommendPlayer request;
    request.set_name(name);
    Ask(this, request, [this](auto&) { isDone = true; }, {.withLoading = false});
  }

  void OnGetInviteLink() {
    PlatformManager::SetClipboard("value");
    GameManager::Get().ShowCenterLabel(L("Popup_EventFriendInvite_InviteLinkToast"), 0);
  }

  Ref<Label> txtCount;
  Ref<AnimatedButton> btInputRecommender;
  Ref<GoalRow> recommender;
  Ref<UITableView> table;
  bool isDone = false;
};
REGISTER(Popup_EventFriendInvite)
