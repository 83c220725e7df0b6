#include "units/skills/ShotFan.h"

#include "core/ItemIDs.h"
#include "core/Random.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "rules/Shots.h"
#include "units/skills/SkillCast.h"

// The shots that a weapon adds do not change it.
static float AngleBetween(const Throw& use, const ResourceItem* constants) {
  float degrees = use.resSkill.multiShotAngle;
  if (degrees == 0 && constants)
    degrees = constants->param2.Get(ShotsOfSkill(use.resSkill, use.level, use.unitShotCnt));
  if (use.resItem && use.options.shuriken && use.options.shuriken->multi_shot_angle() > 0) {
    degrees += use.resItem->shurikenOptionMultiShotAngleDelta.Get(use.options.shuriken->multi_shot_angle());
  }
  return ToRadians(degrees);
}

// An odd one flies straight and the others spread to both sides of it; of an even number two fly straight.
static float AngleOf(int shot, int count, float between) {
  if (count % 2 == 1) return float((shot + 1) / 2) * (shot % 2 == 1 ? between : -between);
  return float(shot / 2) * (shot % 2 == 0 ? between : -between);
}

std::vector<FannedShot> FanOut(const Throw& use) {
  const ResourceSkill& skill = use.resSkill;
  if (!skill.ContainsTag(Tag::APPLY_MULTI_SHOT)) return {{.seed = use.seed}};

  const ResourceItem* constants = ResourceItem::Get(ItemIDs::COMBAT_CONSTANTS);
  auto& [shuriken, ultimate] = use.options;
  const int count = CountShots(skill, use.level, use.unitShotCnt, shuriken.get(), ultimate.get());
  int variant = use.seed % 4;  // below 0 for such a seed
  Vec2 side = variant == 0 || variant == 1 ? Vec2{use.dir.y, -use.dir.x} : Vec2{-use.dir.y, use.dir.x};
  float between = AngleBetween(use, constants);
  if (variant == 0 || variant == 2) between = -between;
  bool hasDelays = !skill.multiShotDelay.Empty() || !constants;
  const ConditionValue<float>& delays = hasDelays ? skill.multiShotDelay : constants->param3;

  SeededRandom random(use.seed);
  std::vector<FannedShot> shots;
  for (int i = 0; i < count; i++) {
    shots.push_back({side * skill.posDelta.Get(i + 1), AngleOf(i, count, between), delays.Get(i + 1), random.Next()});
  }
  return shots;
}
