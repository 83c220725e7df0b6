#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "server/world/items/Requests.h"

// On a hunting field, at a place in whole units; without a map it is taken away.
static void PlantFlag(Using& use) {
  const network::UseCashItem& request = use.request;
  const ResourceMap* map = ResourceMap::Get(request.param1());
  bool isThere = map && map->IsHuntable() && map->id == use.me.Player().public_().current_map_id();
  if (request.param1() != 0 && !isThere) throw Refusal{StatusCode::BAD_REQUEST};
  network::TItem& flag = use.Owned();
  FlagMap.Set(flag, request.param1());
  FlagX.Set(flag, request.param2());
  FlagY.Set(flag, request.param3());
}

const RulesByKind rules{{ItemIDs::MAP_FLAG, PlantFlag}};
