#include "lobby/chores/RecordedScreens.h"

#include "core/Clock.h"
#include "core/Parse.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/OpenScreen.h"

void OnAchGiveUp(Component* asker, int achID, bool verbose) {
  network::DisableAchievement request;
  request.set_id(achID);
  auto giveUp = [=] {
    if (verbose && !MyPlayer::Get()->IsAchievementDoing(achID)) return;  // it was finished behind the question
    const auto notice = verbose ? GameManager::Notice::Alert : GameManager::Notice::None;
    Ask(asker, request, {}, {.withLoading = verbose, .notice = notice});
  };
  verbose ? void(Confirm(asker, L("Popup_Mission_GiveUpAlert"), giveUp)) : giveUp();
}

static bool IsQuietMap() {
  const ResourceMap* map = playState.map;
  return map && (map->type == MapType::LOBBY || map->IsHuntable());
}

// What opens while the next scene is on its way would go with this one, unseen.
void RecordedScreens::Open() {
  if (!MyPlayer::Get() || SceneLoader::Get().IsLoading()) return;
  CheckRecordedExpiringMissionsAndShowDialogs();
  CheckRecordedShowPopups();
}

void RecordedScreens::CheckRecordedExpiringMissionsAndShowDialogs() {
  EndMissions();
  if (IsQuietMap() && !GameManager::Get().GetPopup("Popup_Dialog2")) OpenDialogs();
}

void RecordedScreens::EndMissions() {
  constexpr int whenGivenUp = 99;  // a key of showDialogs, beside the states
  MyPlayer& me = *MyPlayer::Get();
  for (int id : std::set(me.recordedExpiringMissions)) {
    const network::TAchievement& mission = *me.GetOrCreateAchievementByDataID(id);
    bool isRunning = mission.state() == ResourceAchievement::State::DOING;
    if (isRunning && (mission.until_at() == 0 || worldClock.ServerTime() <= mission.until_at())) continue;
    me.recordedExpiringMissions.erase(id);
    if (!isRunning) continue;
    OnAchGiveUp(nullptr, id, false);
    auto* dialog = ResourceAchievement::Get(id)->showDialogs.Find(whenGivenUp);
    if (dialog) (dialog->lazy ? me.recordedLazyShowDialogs : me.recordedShowDialogs).Add(dialog->id);
  }
}

// The lazy ones wait until nothing else is open.
void RecordedScreens::OpenDialogs() {
  MyPlayer& me = *MyPlayer::Get();
  auto open = [this](int id, bool isLazy) {
    if (openDialogs.emplace(id, isLazy).second) OpenScreen("Popup_Dialog2:" + std::to_string(id));
  };
  for (int id : std::vector(me.recordedShowDialogs.Get())) open(id, false);
  for (int id : std::vector(me.recordedLazyShowDialogs.Get())) {
    if (GameManager::Get().IsPopupOpening()) return;
    open(id, true);
  }
}

void RecordedScreens::HandleEvent(const GameEvent& event) {
  if (event.type != GameEventType::DIALOG_ENDED || !MyPlayer::Get()) return;
  const auto ended = openDialogs.extract(int(event.args[0].Number()));
  if (!ended) return;  // somebody else has opened it
  MyPlayer& me = *MyPlayer::Get();
  (ended.mapped() ? me.recordedLazyShowDialogs : me.recordedShowDialogs).Remove(ended.key());
}

// "700304|100|Popup_Stats:2": the screen that an achievement has brought up, unless its reward is taken by now.
void RecordedScreens::CheckRecordedShowPopups() {
  if (!IsQuietMap() || GameManager::Get().IsPopupOpening()) return;
  MyPlayer& me = *MyPlayer::Get();
  for (const std::string& record : std::vector(me.recordedShowPopups.Get())) {
    me.recordedShowPopups.Remove(record);
    size_t first = record.find('|'), second = record.find('|', first + 1);
    auto achievement = Utility::TryParse<int>(record.substr(0, first));
    if (second == record.npos || !achievement) continue;
    const std::string link = record.substr(second + 1);
    if (!me.IsAchievementGotReward(*achievement)) OpenScreen(link.substr(0, link.find('|')));
  }
}
