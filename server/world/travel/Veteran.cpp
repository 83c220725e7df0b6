#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"

constexpr int floorsClimbed = 3, seals = 30;

const Prepared veteran("veteran", [](Account& account) {
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    if (map->type == MapType::RAID_GOD && map->maxPlayers > 1) KeepBestResult(account, *map, 100);
    if (map->type == MapType::MOONLIGHT) FloorsClimbed.Set(RecordOf(account, map->ticket), floorsClimbed);
    const ResourceAchievement* conquest = ResourceAchievement::Get(map->conquerAchievementID);
    if (conquest && map->conquerOrder == 1) AdvanceGoal(account, *conquest, TargetOf(*conquest));  // as later ones are
    if (NeedsWorldTicket(*map) && CountOf(account, map->ticket) == 0) Give(account, map->ticket, seals);
  }
});
