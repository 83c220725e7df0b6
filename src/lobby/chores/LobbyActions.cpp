/*
 * Registers small jobs for the lobby as static objects that put themselves into one list, sorted
 * by their order number. Each job checks for itself whether it still has something to do, and
 * those meant to happen once use achievements as their memory. The jobs that read MyPlayer need
 * one to exist when they run.
 */
#include "lobby/chores/LobbyActions.h"

#include <algorithm>

#include "core/Clock.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/base/Guard.h"
#include "lobby/LobbyHooks.h"
#include "lobby/chores/Reviews.h"
#include "net/AchIDs.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/notices.pb.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

LobbyAction::LobbyAction(int order, void (*call)()) : order(order), call(call) {
  // The upper bound places an action behind those of equal order: a second 20 in 10, 20, 30 goes
  // between 20 and 30.
  auto place = std::ranges::upper_bound(all, order, {}, [](const LobbyAction* one) { return one->order; });
  all.insert(place, this);
}

void LobbyAction::Run() const { Guard("LobbyAction", "an action", call); }

const LobbyAction askForNotices(10, [] {
  auto show = [](const network::GetNotices::Result& result) {
    if (StatusCode::IsSuccess(result.status())) lobbyHooks.handleGetNotices(result);
  };
  WorldClient::Get().SendPacket(nullptr, network::GetNotices(), show);
});

// Once for each player: an offer that fits how far the missions are. Grades without one, as the first, bring none yet.
const LobbyAction recommendOffer(20, [] {
  constexpr int id = AchIDs::RECOMMEND_SHOP_ITEM_BY_MISSION_GRADE_FIRST_TIME;
  MyPlayer& me = *MyPlayer::Get();
  const auto& offers = GameData::Get().GetIntArray("RecommendShopItem_ByMissionGrade_FirstTime");
  if (offers.empty() || me.IsAchievementCompletedOrGotReward(id)) return;
  // Grades count from 1 and the array from 0, so grade 3 reads index 2. An offer of 0 or less
  // returns before the achievement is cleared, which leaves the chance open for a higher grade.
  const int offer = Utility::GetSafe(offers, me.Public().mission_grade() - 1);
  if (offer <= 0) return;
  me.recordedShowPopups.Add("0|0|Popup_RecommendShopItem:" + std::to_string(offer));
  // Marks the offer as made, so that the test above ends the next run.
  me.ClearAchievement(id);
});

const LobbyAction askForReview(30, RecordReviewDialog);

// Who began before there was a guide gets the one for experienced players.
const LobbyAction chooseGuide(40, [] {
  MyPlayer& me = *MyPlayer::Get();
  int lastLevel = 0;
  for (const auto* step : ResourceManager::Get().GetAchievementsByType(AchievementType::GUIDE2)) {
    lastLevel = std::max(lastLevel, step->group2);
  }
  // Despite its name this is also true for a level past the last step: if the highest group2 is
  // 50, a player of level 51 gets no guide. The other case is a player who has not finished the
  // newbie training.
  bool isNew = me.Level() > lastLevel || !me.IsAchievementCompletedOrGotReward(AchIDs::NEWBIE_TRAINING_END);
  if (isNew || me.IsAchievementCompletedOrGotReward(AchIDs::CONTENTS_GUIDE_CHECK_OLDBIE)) return;
  me.ClearAchievement(AchIDs::CONTENTS_GUIDE_OLDBIE);
  // Remembers that the choice was made, so that later runs stop at the test above.
  me.ClearAchievement(AchIDs::CONTENTS_GUIDE_CHECK_OLDBIE);
});
