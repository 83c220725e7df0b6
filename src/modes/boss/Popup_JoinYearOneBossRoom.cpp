// The boss that can be met at fixed hours, and the week's grades for the damage dealt to it.
#include "core/ItemIDs.h"
#include "data/ModeRules.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "items/received/Received.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/join/RewardLists.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

namespace {

using State = ResourceAchievement::State;

struct WeeklyTrack {
  WeeklyTrack() : goals(ResourceManager::Get().GetAchievementsByTag(Tag::ACH_RAID_GLOBAL_DAMAGE)) {
    std::ranges::sort(goals, {}, [](auto* goal) { return int(goal->id); });
    for (const ResourceAchievement* goal : goals) {
      const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(goal->id);
      const int state = own ? own->state() : 0;
      doing = goal;
      progress = own && state >= 0 ? own->param1() : 0;
      if (state < State::COMPLETED) break;
      if (state == State::COMPLETED && !toCollect) toCollect = goal;
    }
  }
  int GradeOf(const ResourceAchievement& goal) const { return goal.id - goals[0]->id + 1; }

  std::vector<const ResourceAchievement*> goals;
  const ResourceAchievement *doing = nullptr, *toCollect = nullptr;
  int progress = 0;
};

}  // namespace

class Popup_JoinYearOneBossRoom final : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, txtWeeklyGrade, txtWeeklyGradeProgress, imgWeeklyGradeReward, sliderWeeklyGrade,
         objWeeklyRewardBadge, timerEntry)
  ACTIONS(OnShop, OnRanking, OnRewards)
 public:
  void Started() override;
  void Refresh() override;

 private:
  void RefreshBlockPlay() override;
  void RefreshGrade();
  void OnShop() { OpenScreenOrSay("Popup_EventShop:170014"); }
  void OnRanking();
  void OnRewards();

  Ref<Label> txtWeeklyGrade, txtWeeklyGradeProgress;
  Ref<Image> imgWeeklyGradeReward;
  Ref<Bar> sliderWeeklyGrade;
  Ref<Node> objWeeklyRewardBadge;
  Ref<TextTimeLeft> timerEntry;
  std::vector<int> hours;  // none until the server has said
};
REGISTER(Popup_JoinYearOneBossRoom)

void Popup_JoinYearOneBossRoom::Started() {
  if (!resMapSelected) return Hide();
  Popup_JoinRaidGodRoom::Started();
  SetContentActive(false);
  network::GetMapInfo request;
  request.add_map_ids(resMap->id);
  auto reply = [this](const network::GetMapInfo::Result& result) {
    if (!GameManager::Get().HandleCommonStatus(result)) return Hide();
    auto own = std::ranges::find(result.maps(), resMap->id, &network::TMapStub::map_id);
    if (own == result.maps().end() || own->hours().empty() || !WeeklyTrack().doing) {
      LogWarning("Map {} has no entry hours, or there are no weekly grades", int(resMap->id));
      return Hide();
    }
    hours.assign(own->hours().begin(), own->hours().end());
    timerEntry->SetEndAction(this, [this] { Refresh(); });
    SetContentActive(true);
    Refresh();
  };
  auto failed = [this](int status) {
    clientHooks.showFailure(status);
    Hide();
  };
  SendPacket(request, reply, {.failed = failed, .checkDestroyed = true});
}

void Popup_JoinYearOneBossRoom::Refresh() {
  if (hours.empty()) return;
  timerEntry->SetTargetTimeAt(GetEntryTime(hours, resMap->joinableUntil, edgeClock.Time()));
  Popup_JoinRaidGodRoom::Refresh();
  btSkip->node->SetActive(false);
  RefreshGrade();
}

void Popup_JoinYearOneBossRoom::RefreshBlockPlay() {
  using enum BlockPlayReason;
  RefreshTicket();
  BlockPlayReason reason =
      resTicket && GetTicketCount(resTicket->id) < 1 ? NOT_ENOUGH_TICKET : GetLevelBlockReason(*resMap);
  if (reason == NONE && timerEntry->TimeLeft() >= 1) reason = NOT_ENTRY_TIME;
  ShowBlockPlay(reason == NONE || GameManager::Get().debugModeNoLimit ? "" : GetBlockPlayText(*resMap, reason));
}

void Popup_JoinYearOneBossRoom::RefreshGrade() {
  const WeeklyTrack track;
  const std::vector<AddItem>& last = track.goals.back()->addItems;
  const ResourceItem* prize = last.empty() ? nullptr : ResourceItem::Get(last[0].id);
  if (prize) imgWeeklyGradeReward->SetPicture(prize->sprite.Get());
  txtWeeklyGrade->SetText(L("Popup_JoinYearOneBossRoom_WeeklyGrade", track.GradeOf(*track.doing)));
  txtWeeklyGradeProgress->SetText(Utility::SFormat("{0}/{1}", track.progress, track.doing->completeParam1));
  sliderWeeklyGrade->Set(Ratio(float(track.progress), float(track.doing->completeParam1)));
  objWeeklyRewardBadge->SetActive(track.toCollect);
}

void Popup_JoinYearOneBossRoom::OnRanking() {
  const ResourceItem* board = ResourceItem::Get(ItemIDs::RANKING_RAID_GLOBAL);
  if (board) OpenScreenOrSay("Popup_Ranking:" + std::to_string(board->rankingID));
}

void Popup_JoinYearOneBossRoom::OnRewards() {
  const WeeklyTrack track;
  if (!track.doing) return;
  if (!track.toCollect) return ShowGradeRewards(track.GradeOf(*track.doing), *track.doing);
  network::GetAchievementReward request;
  request.set_id(track.toCollect->id);
  auto reply = [this, grade = track.GradeOf(*track.toCollect)](const network::GetAchievementReward::Result& result) {
    if (!GameManager::Get().HandleCommonStatus(result)) return;
    ShowReceived(result.add_items(), {.title = L("Popup_JoinYearOneBossRoom_Rewards_Grade", grade)});
    if (Alive()) Refresh();
  };
  SendPacket(request, reply, {.failed = clientHooks.showFailure, .withLoading = true});
}
