#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/object/Object.h"
#include "net/messages/Names.h"

class MovableUnit;

// Options of the weapon that a skill comes from. Null: none. They never change.
struct WeaponOptions {
  std::shared_ptr<const network::TItemShurikenOption> shuriken;
  std::shared_ptr<const network::TItemUltimateShurikenOption> ultimate;
};

// How a skill is used: unit->UseSkill({.dataID = 2003})
struct SkillCast {
  int dataID = 0;
  int level = -1;                // below 0: the player's
  std::optional<Vec2> pos, dir;  // else where the unit stands and looks
  int param1 = 0, param2 = 0;
  bool forced = false;  // without the caster's own checks
  int64_t targetUnitID = 0;
  bool send = true;  // the server and thereby everybody hears of it
  std::vector<Ref<MovableUnit>> excludedTargets;
  bool playAnimation = true;
  int seed = -1;  // of all its random draws; below 0: a new one
  WeaponOptions options;
  int depth = 0;  // how many skills have set each other off before it
};
