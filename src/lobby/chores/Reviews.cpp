#include "lobby/chores/Reviews.h"

#include "core/Clock.h"
#include "core/Collections.h"
#include "core/Localization.h"
#include "net/AchIDs.h"
#include "net/messages/players.pb.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int afterWeek = 12610, afterMonth = 12620, afterReward = 12050;
constexpr int joinsPlayers = 12622, writesReview = 12624;  // answers of `afterMonth`

std::optional<int64_t> answeredBy;  // the player who has, since the program began: the server may not know of it yet

void Remember(int achievement) {
  answeredBy = MyPlayer::Get()->ID();
  MyPlayer::Get()->ClearAchievement(achievement);
}

}  // namespace

void RecordReviewDialog() {
  constexpr int day = 24 * 60 * 60;
  MyPlayer& me = *MyPlayer::Get();
  double age = worldClock.ServerTime() - double(me.Public().created_at());
  auto record = [&](int dialog, int achievement) {
    if (!me.IsAchievementCompletedOrGotReward(achievement)) me.recordedLazyShowDialogs.Add(dialog);
  };
  if (answeredBy == me.ID() || me.Public().created_at() == 0) return;
  if (age >= 7 * day && age < 14 * day) record(afterWeek, AchIDs::REQUEST_REVIEW_PLAYING_FOR_A_WEEK);
  if (age >= 30 * day) record(afterMonth, AchIDs::REQUEST_REVIEW_PLAYING_OVER_A_MONTH);
}

void HandleReviewDialog(int dialog, const std::map<int, int>& answers) {
  auto chose = [&](int answer) { return answers.contains(answer) && answers.at(answer) > 0; };
  if (dialog == afterMonth) {
    if (chose(writesReview)) InAppReviewManager::Request(true);
    if (chose(joinsPlayers)) PlatformManager::OpenURL(L(IsKorean() ? "CafeURL" : "DiscordURL"));
    Remember(AchIDs::REQUEST_REVIEW_PLAYING_OVER_A_MONTH);
  } else if (dialog == afterWeek) {
    InAppReviewManager::Request(true);
    Remember(AchIDs::REQUEST_REVIEW_PLAYING_FOR_A_WEEK);
  } else if (dialog == afterReward) {
    InAppReviewManager::Request(true);
  }
}
