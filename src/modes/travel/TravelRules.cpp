#include "modes/travel/TravelRules.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Maps.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/MapLocks.h"

bool MapTravel::HasNew() {
  const ResourceMap* here = playState.map;
  if (!here || (here->type != MapType::LOBBY && !here->IsHuntable())) return false;
  return std::ranges::any_of(here->GetRelativeMaps(),
                             [](auto* map) { return map->visible && HasConquestReward(*map); });
}

const BadgeSource conquests("Travel", {GameEventType::MY_ACHIEVEMENT_UPDATED, GameEventType::MAP_LOADED},
                            MapTravel::HasNew);

MapList GetMainMaps(const ResourceMap& around, bool isHard) {
  MapList mains;
  for (const ResourceMap* map : around.GetRelativeMaps()) {
    const bool fits = map->ContainsTag(Tag::MAIN) && map->ContainsTag(Tag::HARD) == isHard;
    if (fits && map->visible && map->IsHuntable()) mains.push_back(map);
  }
  std::ranges::stable_sort(mains, {}, &ResourceMap::group);
  return mains;
}

MapList GetSubMaps(const ResourceMap& main) {
  MapList maps;
  std::ranges::copy_if(ResourceManager::Get().GetMapsByGroup(MapRank::Sub, main.group), std::back_inserter(maps),
                       &ResourceMap::visible);
  return maps;
}

bool HasConquestReward(const ResourceMap& map) {
  return map.conquerAchievementID > 0 && MyPlayer::Get()->IsAchievementCompleted(map.conquerAchievementID);
}

const ResourceMap* GetTownFor(const ResourceMap& map) {
  const ResourceMap* town = map.world > 0 || map.ContainsTag(Tag::REALM) ? map.GetLobbyMap() : nullptr;
  const int last = LastTown(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::FIELD_DATA));
  if (!town && last > 0) town = ResourceMap::Get(last == secondTownID && map.world == 0 ? MapIDs::LOBBY : last);
  const bool isOfItsWorld =
      town && IsTown(*town) && town->world == map.world && town->ContainsTag(Tag::REALM) == map.ContainsTag(Tag::REALM);
  return isOfItsWorld ? town : ResourceMap::Get(map.world != 0 ? secondTownID : MapIDs::LOBBY);
}

bool IsLockedForTravel(const ResourceMap& map, std::string& reasons) {
  if (!Utility::CheckLock(map, reasons)) return false;
  const ResourceMap* secondary = ResourceMap::Get(map.secondaryMapID);
  return !secondary || Utility::CheckLock(*secondary, reasons);
}

bool IsLockedForTravel(const ResourceMap& map) {
  std::string reasons;
  return IsLockedForTravel(map, reasons);
}

std::string GetDispatchLock(const ResourceMap& map, const network::TItem& pet) {
  const ResourceMap* top = GetCompletedTopConquer(*MyPlayer::Get());
  if (top && map.conquerOrder >= top->conquerOrder) return L("Popup_QuickMove_HigherConquerRequired_Lock");
  const ResourceItem* kind = GetData(pet);
  const bool isTooPlain = kind && kind->grade < map.conquerPetMinGrade;
  return isTooPlain ? L("Popup_QuickMove_ConquerPetMinGrade_Lock") : "";
}

bool OpensWorldFirst(const ResourceMap& map) {
  const bool isClosed = IsWorldClosed(map);
  if (isClosed) GameManager::Get().ShowPopup("Popup_JoinWorldDungeon:" + std::to_string(map.id));
  return isClosed;
}

bool IsDispatchedTo(const ResourceMap& map) {
  return std::ranges::any_of(MyPlayer::Get()->Private().conquer_pets(),
                             [&](const network::TItem& pet) { return pet.id() > 0 && DispatchMap(pet) == map.id; });
}

const ResourceMap* GetFlagMap() {
  return ResourceMap::Get(FlagMap(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::MAP_FLAG)));
}

const ResourceAchievement* FindRequirement(const ResourceMap& map, Tag tag) {
  for (int id : map.achievementIDs) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (goal && goal->ContainsTag(tag)) return goal;
  }
  return nullptr;
}

std::string GetRepeatText(const ResourceMap& map) {
  constexpr int most = 99;
  const ResourceAchievement* goal = FindRequirement(map, Tag::ACCUMULATE);
  int count =
      goal ? Ratio(GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(goal->id)), goal->completeParam1) : 0;
  return count < 2 ? "" : Utility::SFormat("x{0}{1}", std::min(count, most), count > most ? "+" : "");
}

AmountRanges GetMonsterRewards(const ResourceUnit& monster) {
  AmountRanges rewards = Utility::GetAddItems(std::vector<AddItem>(monster.dropAddItems), false);
  const std::pair<int, int64_t> fixed[] = {{ItemIDs::EXP, monster.rewardEXP},
                                           {ItemIDs::WORLD_EXP, monster.rewardWorldEXP},
                                           {ItemIDs::REALM_EXP, monster.rewardRealmEXP}};
  for (auto [id, count] : fixed) {
    if (count < 1) continue;
    AmountRange& sum = RangeOf(rewards, id);
    sum = {sum.min + count, sum.max + count};
  }
  if (monster.bounty > 0) RangeOf(rewards, bountyID) = {monster.bounty, monster.bounty};
  return rewards;
}
