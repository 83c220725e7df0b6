// The player names who brought them here, and is rewarded for those who name the player.
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "features/events/parts/Parts.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "platform/PlatformManager.h"
#include "ui/popups/Popup_Input.h"

class Popup_EventFriendInvite : public UIPopup {
  FIELDS(UIPopup, txtCount, btInputRecommender, recommender, table)
  ACTIONS(OnInputRecommend, OnGetInviteLink)

 public:
  void Refresh() override {
    SetContentActive(false);
    network::GetNotices request;
    request.set_in_event(true);
    auto answered = [this](const network::GetNotices::Result* result) {
      if (!result) return Hide();
      SetContentActive(true);
      isDone = result->event_recommend().done();
      txtCount->SetText(L("Popup_EventFriendInvite_InvitePlayers", result->event_recommend().count()));
      ShowRewards();
    };
    AskFor(this, request, answered, true);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_ACHIEVEMENT_UPDATED) ShowRewards();
  }

 private:
  static void ShowGoal(GoalRow& row, const ResourceAchievement& goal) {
    row.Show(goal, [id = goal.id] {
      PlayFX("getReward");
      PlatformManager::LogEvent("Achievement_Reward", {{"Item_Id", std::to_string(id)}});
    });
  }

  void ShowRewards() {
    btInputRecommender->SetInteractable(!isDone && !isAsking);
    if (isDone) btInputRecommender->node->Find<Label>("Label")->SetText(L("Complete"));
    const GoalRows& forNaming = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RECOMMEND_PLAYER);
    recommender->node->SetActive(!forNaming.empty());
    if (!forNaming.empty()) ShowGoal(*recommender, *forNaming[0]);
    if (!isDone) recommender->btGetReward->SetInteractable(false);

    GoalRows steps = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RECOMMENDED_PLAYER);
    table->Initialize(this, int(steps.size()), [steps](int row, GoalRow& cell) {
      ShowGoal(cell, *At(steps, row));
      cell.txtName->SetText(L("Popup_EventFriendInvite_Players", At(steps, row)->param1));
    });
  }

  void OnInputRecommend() {
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(
        this, L("Popup_EventFriendInvite_InputRecommender"),
        {.callback = [this](const std::string& name) { Recommend(name); }, .maxLength = 11});
  }

  void Recommend(const std::string& name) {
    if (!Alive() || std::exchange(isAsking, true)) return;
    ShowRewards();
    network::EventRecommendPlayer request;
    request.set_name(name);
    AskFor(this, request, [this](auto* result) {
      isAsking = false;
      isDone = result;
      ShowRewards();
    });
  }

  void OnGetInviteLink() {
    PlatformManager::SetClipboard(GameData::Get().GetString("EventInviteLink", "value"));
    GameManager::Get().ShowCenterLabel(L("Popup_EventFriendInvite_InviteLinkToast"), 0);
  }

  Ref<Label> txtCount;
  Ref<AnimatedButton> btInputRecommender;
  Ref<GoalRow> recommender;
  Ref<UITableView> table;
  bool isDone = false, isAsking = false;
};
REGISTER(Popup_EventFriendInvite)
