#include "modes/tower/TowerRules.h"

#include "rules/Maps.h"
#include "shell/player/MyPlayer.h"

TowerKeys GetTowerKeys(const ResourceMap& tower) {
  const ResourceItem* key = ResourceItem::Get(tower.ticket);
  if (!key) return {};
  const ItemPtr& own = MyPlayer::Get()->GetOrCreateItem(key->id);
  const int64_t held = int64_t(own->count()) + own->param3(), passed = int64_t(worldClock.OffsetTime()) - own->param4();
  const int limit = key->regenMaxCount + TowerBonusOf(*MyPlayer::Get()).keys;
  return {.count = Saturate<int>(held + GetRegenerated(*key, passed, held, limit)),
          .limit = limit,
          .secondsToNext = key->regenPeriod > 0 ? int(key->regenPeriod - passed % key->regenPeriod) : 0};
}

int GetHighestFloor(const ResourceMap& tower) { return MyPlayer::Get()->GetOrCreateItem(tower.ticket)->param1(); }
