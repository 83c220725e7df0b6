#include "lobby/chores/RecordedScreens.h"

#include "core/Clock.h"
#include "core/Parse.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/input/KeyboardHandler.h"
#include "net/Client.h"
#include "net/messages/players.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/OpenScreen.h"
#include "units/MyPlayerUnit.h"

namespace {

constexpr const char* dialogScreen = "Popup_Dialog2";

// Who types would write into nothing, and a hunt by itself would stand still until somebody looks.
bool IsOccupied(const ResourceMap& map, double lastTouchAt) {
  constexpr double isThere = 5;  // seconds after a touch
  const bool isAlone = Time().utc > lastTouchAt + isThere;
  return KeyboardOwner() || (map.IsHuntable() && MyPlayerUnit::AutoModeEnabled() && isAlone);
}

}  // namespace

void RecordedScreens::Open(double lastTouchAt) {
  const ResourceMap* map = playState.map;
  if (!MyPlayer::Get()) return;
  EndMissions();
  if (!map || playState.powerSaving || !IsTutorialEnded() || (map->type != MapType::LOBBY && !map->IsHuntable()))
    return;
  if (IsOccupied(*map, lastTouchAt)) return;
  OpenDialogs();
  if (!GameManager::Get().IsPopupOpening()) OpenPopups();
}

void RecordedScreens::EndMissions() {
  constexpr int whenGivenUp = 99;  // a key of showDialogs, beside the states
  MyPlayer& me = *MyPlayer::Get();
  for (int id : std::set(me.recordedExpiringMissions)) {
    const network::TAchievement& mission = *me.GetOrCreateAchievementByDataID(id);
    bool isRunning = mission.state() == ResourceAchievement::State::DOING;
    if (isRunning && (mission.until_at() == 0 || worldClock.Time() <= mission.until_at())) continue;
    me.recordedExpiringMissions.erase(id);
    if (!isRunning) continue;
    network::DisableAchievement request;
    request.set_id(id);
    WorldClient::Get().SendPacket(nullptr, request, {}, {.failed = [](int) {}, .skipRefreshEdge = true});
    auto* dialog = ResourceAchievement::Get(id)->showDialogs.Find(whenGivenUp);
    if (dialog) (dialog->lazy ? me.recordedLazyShowDialogs : me.recordedShowDialogs).Add(dialog->id);
  }
}

// One after the other, and over nothing else.
void RecordedScreens::OpenDialogs() {
  if (!HasScreen(dialogScreen)) return;
  MyPlayer& me = *MyPlayer::Get();
  for (auto* recorded : {&me.recordedShowDialogs, &me.recordedLazyShowDialogs}) {
    for (int id : std::vector(recorded->Get())) {
      if (GameManager::Get().IsPopupOpening()) return;
      if (openDialogs.insert(id).second) OpenScreen(std::string(dialogScreen) + ":" + std::to_string(id));
    }
  }
}

void RecordedScreens::HandleEvent(const GameEvent& event) {
  if (event.type != GameEventType::DIALOG_ENDED || !MyPlayer::Get()) return;
  int id = int(event.args[0].Number());
  openDialogs.erase(id);
  MyPlayer::Get()->recordedShowDialogs.Remove(id);
  MyPlayer::Get()->recordedLazyShowDialogs.Remove(id);
}

// "700304|100|Popup_Stats:2": the screen that an achievement has brought up, unless its reward is taken by now.
void RecordedScreens::OpenPopups() {
  if (shown && shown->IsOpen()) return;
  MyPlayer& me = *MyPlayer::Get();
  for (const std::string& record : std::vector(me.recordedShowPopups.Get())) {
    size_t first = record.find('|'), second = record.find('|', first + 1);
    auto achievement = Utility::TryParse<int>(record.substr(0, first));
    std::string link = first < second && second != record.npos ? record.substr(second + 1) : "";
    if (!link.empty() && !HasScreen(link)) continue;
    me.recordedShowPopups.Remove(record);
    if (link.empty() || !achievement || me.IsAchievementGotReward(*achievement)) continue;
    shown = OpenScreen(link);
    return;
  }
}
