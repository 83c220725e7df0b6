#include "lobby/display/MainBadges.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "lobby/display/MenuNotices.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

namespace {

using enum MainBadge;
using Setting = GameSettings::Setting<bool> GameSettings::*;

struct Entry {
  GameFlag GameSettings::* flag;
  Setting row;            // of buttons on the lobby, upper or lower, whose dots the player can switch off
  bool isInMenu = false;  // its button is there, so the menu's own shows it too
};

// By MainBadge, without None
constexpr Entry badges[] = {
    {&GameSettings::friendsBadgeFlag, nullptr, true},
    {&GameSettings::mailboxBadgeFlag, &GameSettings::topBadge},
    {&GameSettings::clanBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::eventBadgeFlag, &GameSettings::topBadge},
    {&GameSettings::achievementsBadgeFlag, &GameSettings::topBadge, true},
    {&GameSettings::petBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::collectionBadgeFlag, &GameSettings::topBadge, true},
    {&GameSettings::missionBadgeFlag, &GameSettings::topBadge, true},
    {&GameSettings::gachaBadgeFlag, &GameSettings::topBadge, true},
    {&GameSettings::shopBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::statsBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::weaponBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::inventoryBadgeFlag, &GameSettings::bottomBadge},
    {&GameSettings::rankHonorBadgeFlag, nullptr, true},
};

const Entry& Of(MainBadge badge) { return badges[int(badge) - 1]; }

bool IsShown(const Entry& badge) {
  GameManager& game = GameManager::Get();
  return (game.*badge.flag).Get() && (!badge.row || (game.*badge.row).Get());
}

}  // namespace

bool MainBadges::IsShown(MainBadge badge) { return badge != None && ::IsShown(Of(badge)); }

bool MainBadges::IsMenuShown() {
  auto isThere = [](const Entry& badge) { return badge.isInMenu && ::IsShown(badge); };
  return GameManager::Get().topBadge.Get() && (hasMenuNotice || std::ranges::any_of(badges, isThere));
}

void MainBadges::Begin() {
  hasMenuNotice = false;
  for (const Entry& badge : badges) (GameManager::Get().*badge.flag).Clear();
  waiting.assign(BadgeSource::All().begin(), BadgeSource::All().end());
}

void MainBadges::HandleEvent(GameEventType type) {
  constexpr double secondsToGather = 0.5;
  bool concernsNotices = type == GameEventType::MY_PLAYER_ITEM_UPDATED ||
                         type == GameEventType::MY_ACHIEVEMENT_UPDATED || type == GameEventType::MAP_LOADED;
  if (concernsNotices && noticesDueAt == 0) noticesDueAt = Time().real + secondsToGather;
  for (const BadgeSource* source : BadgeSource::All()) {
    if (source->DependsOn(type) && std::ranges::find(waiting, source) == waiting.end()) waiting.push_back(source);
  }
}

void MainBadges::AskNext() {
  if (!MyPlayer::Get()) return;  // the lobby outlasts a sign-out by a few frames
  if (noticesDueAt > 0 && noticesDueAt <= Time().real) {
    noticesDueAt = 0;
    Guard("MainBadges", "the menu's notices", [] { hasMenuNotice = MenuNotices::HasAny(); });
    return;
  }
  if (waiting.empty()) return;
  const BadgeSource* next = waiting.front();
  waiting.pop_front();
  Guard("MainBadges", "a source", [&] { next->Refresh(); });
}
