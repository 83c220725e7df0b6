#include "shell/player/PlayerAchievements.h"

#include <fmt/format.h>

#include <ranges>

#include "core/DateManager.h"
#include "core/Localization.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "net/AchIDs.h"
#include "net/Client.h"
#include "net/messages/players.pb.h"
#include "platform/PlatformManager.h"
#include "rules/Goals.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/Conditions.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "ui/PopupHost.h"

GameHashSetPrefs<int> trackedAchIDs("PANEL_ACHIEVEMENTS_STATUS_TRACKED_IDS", {.autoSave = true, .eachChain = true},
                                    [] { refreshBulletinBoard(); });

namespace {

// What the server was told and has not agreed to yet.
GameHashSetPrefs<int> requestedClearAchievementIDs("RequestedClearAchievementIDs",
                                                   {.autoSave = true, .eachChain = true});

bool IsOpenFromStart(const ResourceAchievement& data) {
  using Type = AchievementType;
  bool isOpenType = data.type == Type::GUIDE || data.type == Type::GUIDE2 || data.type == Type::NORMAL ||
                    data.type == Type::RAROREV_PASS || data.type == Type::EVENT_PASS;
  return data.forceInitialOpen || (data.initialOpen && isOpenType);
}

}  // namespace

const AchievementPtr& PlayerAchievements::GetAchievementByDataID(int id) const {
  return GetAchievementByResource(ResourceAchievement::Get(id));
}

const AchievementPtr& PlayerAchievements::GetAchievementByResource(const ResourceAchievement* row) const {
  static const AchievementPtr none;
  if (!row || !Utility::CheckStartUntilAt(*row)) return none;
  if (const AchievementPtr& known = FindOrNone(byID, row->id)) return known;
  return IsOpenFromStart(*row) ? GetOrCreateAchievementByDataID(row->id) : none;
}

const AchievementPtr& PlayerAchievements::GetOrCreateAchievementByDataID(int id) const {
  if (const AchievementPtr& known = FindOrNone(byID, id)) return known;
  AchievementPtr& achievement = initial[id];
  const ResourceAchievement* data = achievement ? nullptr : ResourceAchievement::Get(id);
  if (data) {
    auto made = std::make_shared<network::TAchievement>();
    made->set_id(id);
    made->set_state(IsOpenFromStart(*data) ? State::DOING : State::DISABLED);
    achievement = made;
  }
  return achievement;
}

// --- States

int PlayerAchievements::StateOf(const AchievementPtr& goal) { return goal ? goal->state() : State::DISABLED; }

bool PlayerAchievements::IsLockedByParent(int goal) const { return IsLockedByParent(ResourceAchievement::Get(goal)); }

bool PlayerAchievements::IsLockedByParent(const ResourceAchievement* goal) const {
  return goal && ::IsLockedByParent(*this, *goal);
}
bool PlayerAchievements::IsLockedByParent(const AchievementPtr& goal) const {
  return goal && IsLockedByParent(goal->id());
}

bool PlayerAchievements::GetCompletedEventPopupAchievementsExist(std::string_view eventPopup) const {
  return std::ranges::any_of(byID, [&](auto& entry) {
    const ResourceAchievement* data = ResourceAchievement::Get(entry.first);
    const bool isOfEvent = data && !data->eventPopup.empty() && (eventPopup.empty() || data->eventPopup == eventPopup);
    return isOfEvent && entry.second->state() == State::COMPLETED;
  });
}

// --- Changes

static void HandleCompleted(const ResourceAchievement& data, bool init) {
  if (data.id == AchIDs::FACEBOOK_LIKE) {
    PlayerAchievements::claimByItself(data);
  } else if (data.id == AchIDs::TUTORIAL_ENDED) {
    PlatformManager::LogEvent("Tutorial_End");
  } else if (!init && data.showToast) {
    PopupHost::Get().ShowToast(L("Popup_Achievement_Completed", data.name.empty() ? data.desc : data.name), 2);
  }
}

static void TrackNext(const ResourceAchievement& done) {
  if (!trackedAchIDs.Contains(done.id)) return;
  for (const ResourceAchievement* next : ResourceManager::Get().GetAchievementsByType(AchievementType::NORMAL)) {
    if (!next->visible || (next->parentID != done.id && next->clientParentID != done.id)) continue;
    trackedAchIDs.Add(next->id);
    break;
  }
  trackedAchIDs.Remove(done.id);
}

void PlayerAchievements::HandleAchievementUpdated(const AchievementPtr& achievement, bool init) {
  const ResourceAchievement* data = ResourceAchievement::Get(achievement->id());
  if (!data) return;
  const AchievementPtr before = GetAchievementByDataID(data->id);
  const int state = achievement->state();
  Put(achievement, *data);
  if (!init) requestedClearAchievementIDs.Remove(data->id);

  if (!before || state != before->state()) {
    if (!init) RecordScreens(*data, before ? before->state() : state, state);
    if (data->IsMission() && data->timeLimitSeconds > 0) recordedExpiringMissions.insert(data->id);
    if (state == State::COMPLETED) HandleCompleted(*data, init);
  }
  if (!init && !data->logEvent.empty() && state == data->logEventState) PlatformManager::LogEvent(data->logEvent);
  if (state == State::GOT_REWARD) TrackNext(*data);
}

void PlayerAchievements::Put(const AchievementPtr& achievement, const ResourceAchievement& data) {
  AchievementPtr before = std::exchange(byID[data.id], achievement);
  byCategory.Put(data.category, achievement, before);
  byType.Put(data.type, achievement, before);
  for (Tag tag : data.tags) byTag.Put(tag, achievement, before);
}

void PlayerAchievements::RecordScreens(const ResourceAchievement& data, int before, int state) {
  if (data.clientParentID > 0 && !IsAchievementCompletedOrGotReward(data.clientParentID)) return;
  if (auto* dialog = data.showDialogs.Find(state)) {
    int& last = recordedDialogs[data.id];
    if (before < state) {  // what nobody has seen yet is out of date
      recordedShowDialogs.Remove(last);
      recordedLazyShowDialogs.Remove(last);
    }
    last = dialog->id;
    (dialog->lazy ? recordedLazyShowDialogs : recordedShowDialogs).Add(last);
  }
  if (auto* popup = data.showPopups.Find(state)) {
    recordedShowPopups.Add(fmt::format("{}|{}|{}", data.id, state, popup->id));
  }
}

// --- Requests

static Routine Report(int id, bool verbose) {
  if (verbose) PopupHost::Get().ShowLoading();
  if (!WorldClient::Get().IsConnected()) co_await Frames(1);
  ReportProgress(id);
  if (!verbose) co_return;
  double until = Time().real + 3;
  co_await Until{[=] { return !requestedClearAchievementIDs.Contains(id) || Time().real > until; }};
  PopupHost::Get().HideLoading();
}

void PlayerAchievements::ClearAchievement(int id, bool verbose) {
  if (IsAchievementCompletedOrGotReward(id)) return;
  requestedClearAchievementIDs.Add(id);
  PlatformManager::Get().Run(Report(id, verbose));
}

void PlayerAchievements::RepeatRequests() {
  for (int id : std::vector<int>(requestedClearAchievementIDs.Get())) {
    if (IsAchievementCompletedOrGotReward(id))
      requestedClearAchievementIDs.Remove(id);
    else
      ClearAchievement(id);
  }
}

bool Comparer::Compare(const ResourceAchievement* a, const ResourceAchievement* b) {
  auto key = [](const ResourceAchievement* data) {
    int rank = 2;
    if (const MyPlayer* player = MyPlayer::Get()) {
      if (player->IsAchievementCompleted(data->id)) rank = 1;
      if (player->IsAchievementGotReward(data->id)) rank = 3;
    }
    return std::tuple(rank, data->order, data->id);
  };
  return key(a) < key(b);
}
