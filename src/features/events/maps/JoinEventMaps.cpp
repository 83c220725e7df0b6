// The screens from which the maps of events are entered. Tickets for them are not sold here.
#include "core/ItemIDs.h"
#include "core/ServerMoment.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "features/events/maps/EntryTime.h"
#include "features/events/parts/Parts.h"
#include "features/ranking/Rankings.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/join/WeeklyGradeRow.h"
#include "net/messages/rooms.pb.h"
#include "rules/Modes.h"
#include "shell/GameManager.h"
#include "shell/rooms/QuickMove.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"

namespace {

std::optional<DateTime> nextTime;  // that was worked out last, for whatever map

using EntryHoursCall = std::function<void(const std::vector<int>& hours, std::string_view whyNone)>;

void AskEntryHours(Component* owner, const ResourceMap& map, EntryHoursCall done) {
  network::GetMapInfo request;
  request.add_map_ids(map.id);
  auto answered = [map = &map, done](const network::GetMapInfo::Result& result) {
    auto stub = std::ranges::find(result.maps(), map->id, &network::TMapStub::map_id);
    if (stub == result.maps().end()) return done({}, "[Script] Popup_JoinYearOneBossRoom:139 tMapStub is null");
    std::vector<int> hours(stub->hours().begin(), stub->hours().end());
    std::erase_if(hours, [](int hour) { return hour < 0 || hour > 23; });
    if (hours.empty()) return done({}, "[Script] Popup_JoinYearOneBossRoom:139 No Entry Time");
    nextTime = Utility::FromSeconds(GetEntryTime(hours, map->joinableUntil, edgeClock.ServerTime()));
    done(hours, "");
  };
  Load(owner, request, answered, {.failed = [done] { done({}, ""); }, .withLoading = false});
}

}  // namespace

void RefreshEntryTime(const ResourceMap& map, std::function<void(std::optional<DateTime>)> done) {
  AskEntryHours(nullptr, map, [done](const std::vector<int>& hours, std::string_view whyNone) {
    if (!hours.empty() || !whyNone.empty()) done(nextTime);
  });
}

void GetJoinableNextTime(const ResourceMap& map, std::function<void(std::optional<DateTime>)> done) {
  RefreshEntryTime(map, std::move(done));
}

class JoinEventScreen : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, txtModeDesc, timerEntry, btShop, btCreate)
  ACTIONS(OnShop, OnPass, OnRanking)

 public:
  void Started() override {
    if (!resMapSelected) return Hide();
    auto lines = Localizer::Get().GetList(Utility::SFormat("Popup_JoinEventMap_{0}_Desc", resMap->id));
    auto line = lines.begin();
    for (Node* cell : Utility::GetRecycleChildren(*txtModeDesc, int(lines.size())))
      cell->Get<Label>()->SetText(*line++);
    btShop->node->SetActive(Shop());
    Popup_JoinRaidGodRoom::Started();
    if (HasEntryTime()) InitEntryTime();
  }

 protected:
  virtual bool HasEntryTime() const { return resMap->joinableUntil > 0; }
  virtual const ResourceItem* Shop() const {
    const ItemRows& rows = ResourceManager::Get().GetItemsByType(ItemType::SYSTEM);
    auto found = std::ranges::find(rows, resMap->id, &ResourceItem::currentMapID);
    return found == rows.end() ? nullptr : *found;
  }
  virtual BlockPlayReason GetReason() { return GetBlockPlayReason(); }
  virtual void OnRanking() {
    constexpr int boardID = 110005;
    if (auto* board = ResourceItem::Get(boardID)) OpenScreen("Popup_Ranking:" + std::to_string(board->rankingID));
  }
  virtual bool InitGrade() { return true; }
  virtual void HandleNoEntryTime(std::string_view why) {}

  void RefreshBlockPlay() override {
    const BlockPlayReason reason = GameManager::debugModeNoLimit ? BlockPlayReason::NONE : GetReason();
    ShowBlockPlay(reason);
    if (!HasTickets()) btPlay->SetInteractable(false);
    btCreate->SetInteractable(reason == BlockPlayReason::NONE && HasTickets());
    ShowHeldTickets();
  }

  Ref<TextTimeLeft> timerEntry;

 private:
  void InitEntryTime() {
    AskEntryHours(this, *resMap, [this](const std::vector<int>& hours, std::string_view whyNone) {
      if (hours.empty()) return HandleNoEntryTime(whyNone);
      if (!InitGrade()) return;
      timerEntry->SetEndAction(this, [this] { Redraw(); });
      Run(FollowEntryTimes(hours));
    });
  }
  // A door that is left open past its hour closes.
  Routine FollowEntryTimes(std::vector<int> hours) {
    for (;;) {
      const ServerMoment opens(edgeClock, GetEntryTime(hours, resMap->joinableUntil, edgeClock.ServerTime()));
      timerEntry->SetTargetTimeAt(opens);
      Redraw();
      co_await Until{[this, opens] { return opens.Left() <= -resMap->joinableUntil; }};
    }
  }
  void OnShop() { ShowPopup("Popup_EventShop:" + std::to_string(Shop()->id)); }
  void OnPass() { ShowPopup("Popup_SeasonPass:2"); }

  Ref<Label> txtModeDesc;
  Ref<AnimatedButton> btShop, btCreate;
};

// With difficulties, and the week's grades
class Popup_JoinEventMap : public JoinEventScreen {
  FIELDS(JoinEventScreen, grade)
  const ResourceItem* Shop() const override { return ResourceItem::Get(ItemIDs::YEAR_ONE_BOSS_EVENT_SHOP); }

  void OnRanking() override {
    for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
      if (board->rankingID != resMapSelected->rankingID) continue;
      return ShowRankings({.group = board->group});
    }
  }

  bool InitGrade() override {
    if (grade->HasGrades()) return true;
    HandleNoEntryTime("[Script]Popup_JoinYearOneBossRoom:167 No Achievements");
    return false;
  }

  void HandleNoEntryTime(std::string_view why) override {
    if (!why.empty()) LogError("{}", why);
    Hide();
  }

  Ref<WeeklyGradeRow> grade;
};
REGISTER(Popup_JoinEventMap)

// One map, whose tickets count before its levels. Whoever has outgrown it may still play.
class JoinSeasonalMap : public JoinEventScreen {
  void Refresh() override {
    JoinEventScreen::Refresh();
    btSkip->node->SetActive(false);
  }
  Maps Difficulties() const override { return {resMap}; }
  void RefreshRewardCells(const ResourceMap*) override { ShowRewards(*resMap); }

  BlockPlayReason GetReason() override { return GetBlockPlayReasonNow(*timerEntry); }
};

class Popup_JoinEventMap_Chuseok final : public JoinSeasonalMap {};
REGISTER(Popup_JoinEventMap_Chuseok)
class Popup_JoinEventMap_Halloween final : public JoinSeasonalMap {};
REGISTER(Popup_JoinEventMap_Halloween)
class Popup_JoinEventMap_Spring final : public JoinSeasonalMap {
  bool HasEntryTime() const override { return false; }
};
REGISTER(Popup_JoinEventMap_Spring)

// With difficulties, and the same rewards for all of them
class Popup_JoinEventMap_Valentine final : public JoinEventScreen {
 public:
  Popup_JoinEventMap_Valentine() { KeepDifficultyAs("Popup_JoinEventMap_Valentine_Difficult"); }

 private:
  void RefreshRewardCells(const ResourceMap* map) override {
    ShowRewards(*resMap);
    ShowEvent(*map);
  }
};
REGISTER(Popup_JoinEventMap_Valentine)
