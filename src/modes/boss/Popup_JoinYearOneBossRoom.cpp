// The boss that can be met at fixed hours, and the week's grades for the damage dealt to it.
#include "core/ItemIDs.h"
#include "core/ServerMoment.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/join/WeeklyGradeRow.h"
#include "net/messages/rooms.pb.h"
#include "rules/Modes.h"
#include "shell/Ask.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"

class Popup_JoinYearOneBossRoom final : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, timerEntry, grade)
  ACTIONS(OnShop, OnRanking)
 public:
  void Started() override {
    if (!resMapSelected) return Hide();
    Popup_JoinRaidGodRoom::Started();
    SetContentActive(false);
    network::GetMapInfo request;
    request.add_map_ids(resMap->id);
    auto show = [this](const network::GetMapInfo::Result& result) {
      auto own = std::ranges::find(result.maps(), resMap->id, &network::TMapStub::map_id);
      if (own == result.maps().end() || own->hours().empty()) {
        LogError("Map {} has no entry hours", int(resMap->id));
        return Hide();
      }
      if (!grade->HasGrades()) {
        LogError("The boss has no grades of the week");
        return Hide();
      }
      hours.assign(own->hours().begin(), own->hours().end());
      timerEntry->SetEndAction(this, [this] { Redraw(); });
      SetContentActive(true);
      Run(AwaitClosings());
    };
    Load(this, request, show, {.failed = [this] { Hide(); }, .withLoading = false});
  }

  void Refresh() override {
    if (hours.empty()) return;
    timerEntry->SetTargetTimeAt(EntryTime());
    Popup_JoinRaidGodRoom::Refresh();
    btSkip->node->SetActive(false);
  }

 private:
  Maps Difficulties() const override { return {resMap}; }
  void RefreshRewardCells(const ResourceMap*) override {}  // the week's grades stand there

  void RefreshBlockPlay() override {
    ShowHeldTickets();
    ShowBlockPlay(GameManager::debugModeNoLimit ? BlockPlayReason::NONE : GetBlockPlayReasonNow(*timerEntry));
    if (!HasTickets()) btPlay->SetInteractable(false);
  }

  ServerMoment EntryTime() const {
    return {edgeClock, GetEntryTime(hours, resMap->joinableUntil, edgeClock.ServerTime())};
  }

  Routine AwaitClosings() {
    for (;;) {
      co_await Until{[this, opened = EntryTime()] { return opened.Left() <= -resMap->joinableUntil; }};
      Redraw();
    }
  }

  void OnShop() { OpenScreen("Popup_EventShop:170014"); }

  void OnRanking() {
    const ResourceItem* board = ResourceItem::Get(ItemIDs::RANKING_RAID_GLOBAL);
    if (board) OpenScreen("Popup_Ranking:" + std::to_string(board->rankingID));
  }

  Ref<TextTimeLeft> timerEntry;
  Ref<WeeklyGradeRow> grade;
  std::vector<int> hours;  // none until the server has said
};
REGISTER(Popup_JoinYearOneBossRoom)
