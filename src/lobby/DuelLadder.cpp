#include "lobby/DuelLadder.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

namespace {

bool MeetsRequirements(const MyPlayer& me) {
  auto isCharacter = [](const ItemPtr& avatar) { return GetData(*avatar)->id == GetData(*avatar)->parentID; };
  return me.Level() >= GameData::Get().GetInt("Popup_RankHonor_Requirement_MinLevel", 0) &&
         std::ranges::count_if(me.GetItemsByType(ItemType::AVATAR), isCharacter) >=
             GameData::Get().GetInt("Popup_RankHonor_Requirement_MinAvatar", 0);
}

int DayOfMonth(DateTime time) { return DateManager::GetDate(time) % 100; }

}  // namespace

DuelLadder DuelLadder::Read() {
  constexpr int arena = 70000;
  const std::vector<bool>& chains = GameData::Get().GetBoolArray("RankHonorAvailable");
  int chain = selectedChainID.Get() - 1;
  const ResourceItem* season = ResourceItem::Get(ItemIDs::RANK_HONOR);
  if (chain < 0 || chain >= std::ssize(chains) || !chains[size_t(chain)] || !season || !MyPlayer::Get()) return {};

  DuelLadder ladder{.isAvailable = true, .isPlayable = Utility::CheckStartUntilAt(*season)};
  ladder.isHighlighted = ladder.isPlayable && MeetsRequirements(*MyPlayer::Get()) && season->startAt &&
                         DayOfMonth(*season->startAt) == DayOfMonth(worldClock.Date());
  ladder.label =
      ladder.isHighlighted ? L("Popup_RankHonor_Content_SeasonStarted_F", season->season) : ResourceMap::GetName(arena);
  return ladder;
}
