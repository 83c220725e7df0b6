/*
 * Adds up the shots of a skill from its tables, its unit and the weapon's options, and keeps each
 * result between 1 and 100.
 */
#include "rules/Shots.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"

static int Limited(int64_t count) {
  constexpr int mostShots = 100;  // whatever a server or a table says
  return int(std::clamp<int64_t>(count, 1, mostShots));
}

int ShotsOfSkill(const ResourceSkill& skill, int level, int ofUnit) {
  // A multiShotCnt table replaces the shots of the unit. Without one, an ofUnit of 2 and an added
  // 3 give 2 + 3 + 1 = 6.
  if (!skill.multiShotCnt.Empty()) return Limited(skill.multiShotCnt.Get(level));
  return Limited(int64_t(ofUnit) + skill.addMultiShotCnt.Get(level) + 1);
}

int CountShots(const ResourceSkill& skill, int level, int ofUnit, const network::TItemShurikenOption* options,
               const network::TItemUltimateShurikenOption* ultimate) {
  if (!skill.ContainsTag(Tag::APPLY_MULTI_SHOT)) return 1;
  int64_t count = ShotsOfSkill(skill, level, ofUnit);
  const ResourceItem* weapon = ResourceItem::Get(skill.defaultItemID);
  // The fixed count of a multiShotCnt table shuts out these options, but not the ultimate ones
  // below.
  if (weapon && options && skill.multiShotCnt.Empty()) count += options->multi_shot_cnt();
  if (weapon && weapon->ultimateShurikenOption && ultimate && ultimate->multi_shot_cnt() > 0) {
    count += weapon->ultimateShurikenOption->multiShotCnt.value.Get(ultimate->multi_shot_cnt());
  }
  return Limited(count);
}
