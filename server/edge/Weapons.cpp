#include "server/edge/Weapons.h"

#include "data/ResourceSkill.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"

using network::TItem;

namespace {

bool Charges(const TItem& weapon, const ResourceSkill& skill) {
  constexpr Tag elements[] = {Tag::ELEMENT_FIRE, Tag::ELEMENT_WATER, Tag::ELEMENT_WIND, Tag::ELEMENT_ELECTRIC,
                              Tag::ELEMENT_EARTH};
  auto isShared = [&](Tag element) {
    return skill.ContainsTag(element) && RowOf(weapon.data_id()).ContainsTag(element);
  };
  return IsUltimateSkill(skill) && IsUltimate(weapon) && std::ranges::any_of(elements, isShared);
}

// The weapons that the client names count as the account has them.
network::GetWeaponPower::Result GetWeaponPower(EdgePlayer& player, const network::GetWeaponPower& request) {
  auto powerWith = [&](const Gifts& named) {
    if (named.size() > weaponSlotCount) throw Refusal{StatusCode::BAD_REQUEST};
    WeaponsInHand weapons;
    for (const TItem& one : named) {
      const TItem* owned = player.Me().FindItemByDataID(one.data_id());
      if (ResourceItem::Get(one.data_id())) weapons.push_back(owned ? owned : &one);
    }
    return PowerOf(StatsOf(player.Me()), weapons);
  };
  network::GetWeaponPower::Result result;
  result.set_old_power(powerWith(request.old_weapons()));
  result.set_new_power(powerWith(request.new_weapons()));
  return result;
}

const Handlers handlers{GetWeaponPower};

}  // namespace

const TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill) {
  if (!attacker.player || !skill) return nullptr;
  for (const TItem& weapon : attacker.player->Me().Player().game().equip_items()) {
    if (weapon.id() > 0 && (weapon.data_id() == skill->defaultItemID || Charges(weapon, *skill))) return &weapon;
  }
  return nullptr;
}
