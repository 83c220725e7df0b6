#include "lobby/DuelLadder.h"

#include "core/DateManager.h"
#include "core/Localization.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

static int DayOfMonth(DateTime time) { return DateManager::GetDate(time) % 100; }

DuelLadder DuelLadder::Read() {
  const std::vector<bool>& chains = GameData::Get().GetBoolArray("RankHonorAvailable");
  int chain = selectedChainID.Get() - 1;
  const LadderSeason season = Season();
  if (chain < 0 || chain >= std::ssize(chains) || !chains[size_t(chain)] || !season.row || !MyPlayer::Get()) return {};

  DuelLadder ladder{.isAvailable = true, .isPlayable = season.isRunning};
  ladder.isHighlighted = ladder.isPlayable && CheckRequirements(*MyPlayer::Get()) && season.startAt &&
                         DayOfMonth(*season.startAt) == DayOfMonth(worldClock.ServerDateTime());
  ladder.label = ladder.isHighlighted ? L("Popup_RankHonor_Content_SeasonStarted_F", season.number)
                                      : ResourceMap::GetName(MapIDs::RANK_HONOR);
  return ladder;
}
