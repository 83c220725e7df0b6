#include "features/events/board/EventNotices.h"

#include "core/Parse.h"
#include "engine/storage/PreferenceStore.h"
#include "features/events/attendance/AttendanceRules.h"
#include "lobby/LobbyHooks.h"
#include "net/messages/notices.pb.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"

const std::string lastSeenKey = "Popup_Event_LastID";

using enum GameEventType;
const BadgeSource news("Event", {MY_ACHIEVEMENT_UPDATED},
                       [] { return EventNotices::Get().HasNewNotices() || EventNotices::HasNewEvents(); });

const bool areFilled =
    lobbyHooks.handleGetNotices.Fill([](auto& result) { EventNotices::Get().HandleGetNotices(result); }) &&
    lobbyHooks.checkAttendance.Fill([](bool isNotice) { CheckAttendance(isNotice); }) &&
    lobbyHooks.keepAttendance.Fill(KeepAttendance);

EventNotices& EventNotices::Get() {
  static EventNotices board;
  return board;
}

void EventNotices::HandleGetNotices(const network::GetNotices::Result& result) {
  *this = {};
  for (const auto& entry : ToPointers(result.notices())) {
    if (entry->type() == UPDATE) notices.push_back(entry);
    if (entry->type() == EVENT) events.push_back(entry);
  }
  if (!notices.empty()) lastNoticeID = std::ranges::max(notices, {}, &network::TNotice::id)->id();
  BadgeSource::AskAgain("Event");
}

bool EventNotices::HasNewNotices() const {
  std::optional<int64_t> seen = Utility::TryParse<int64_t>(Preferences().GetText(lastSeenKey, "-1"));
  return seen && *seen < lastNoticeID;
}

void EventNotices::MarkRead() {
  Preferences().SetText(lastSeenKey, std::to_string(lastNoticeID));
  Preferences().Flush();
  BadgeSource::AskAgain("Event");
}

bool EventNotices::HasNewEvents() {
  return MyPlayer::Get() && MyPlayer::Get()->GetCompletedEventPopupAchievementsExist();
}

bool IsNewBadge(const network::TNotice& banner) {
  const std::vector<std::string> link = SplitTokens(banner.name());
  const std::string& screen = link[link.size() > 1];
  return !screen.empty() && MyPlayer::Get()->GetCompletedEventPopupAchievementsExist(screen);
}

std::vector<std::string> SplitTokens(const std::string& list) {
  std::vector<std::string> tokens(1);
  for (char letter : list) letter == ';' ? void(tokens.emplace_back()) : tokens.back().push_back(letter);
  return tokens;
}

bool IsWebAddress(std::string_view url) { return url.starts_with("http://") || url.starts_with("https://"); }
