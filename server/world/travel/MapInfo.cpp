#include "server/world/travel/MapInfo.h"

#include "data/ResourceMap.h"
#include "net/messages/rooms.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/model/Maps.h"

static network::GetMapInfo::Result GetMapInfo(WorldPlayer& player, const network::GetMapInfo& request) {
  Account& me = player.Me();
  network::GetMapInfo::Result result;
  for (int id : request.map_ids()) {
    const ResourceMap* map = ResourceMap::Get(id);
    if (!map) continue;
    network::TMapStub& info = *result.add_maps();
    info.set_map_id(id);
    info.mutable_hours()->Add(EntryHoursOf(*map).begin(), EntryHoursOf(*map).end());
    MapInfoSource::Call(me, *map, info);
  }
  return result;
}

const Handlers handlers{GetMapInfo};
