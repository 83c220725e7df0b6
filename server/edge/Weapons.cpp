#include "server/edge/Weapons.h"

#include <algorithm>

#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"

using network::TItem;

static bool Charges(const TItem& weapon, const ResourceSkill& skill) {
  constexpr Tag elements[] = {Tag::ELEMENT_FIRE, Tag::ELEMENT_WATER, Tag::ELEMENT_WIND, Tag::ELEMENT_ELECTRIC,
                              Tag::ELEMENT_EARTH};
  auto isShared = [&](Tag element) {
    return skill.ContainsTag(element) && RowOf(weapon.data_id()).ContainsTag(element);
  };
  return IsUltimateSkill(skill) && IsUltimate(weapon) && std::ranges::any_of(elements, isShared);
}

// The weapons that the client names count as the account has them.
static network::GetWeaponPower::Result GetWeaponPower(EdgePlayer& player, const network::GetWeaponPower& request) {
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

const TItem* WeaponOf(const EdgeUnit& attacker, const ResourceSkill* skill) {
  if (!attacker.player || !skill) return nullptr;
  for (const TItem& weapon : attacker.player->Me().Player().game().equip_items()) {
    if (weapon.id() > 0 && (weapon.data_id() == skill->defaultItemID || Charges(weapon, *skill))) return &weapon;
  }
  return nullptr;
}

std::optional<TItem> LentWeapon(const EdgeRoom& room, const EdgeUnit& attacker, const network::UnitAttacked& report) {
  const ResourceSkill* skill = ResourceSkill::Get(report.data_skill_id());
  const ResourceItem* row = skill ? ResourceItem::Get(skill->defaultItemID) : nullptr;
  const bool isWeapon = row && row->type == ItemType::WEAPON;
  if (!isWeapon || !attacker.player || !room.run->map.ContainsTag(Tag::GYM)) return {};
  const TItem* own = attacker.player->Me().FindItemByDataID(row->id);
  TItem weapon = own ? *own : TItem();
  weapon.set_data_id(row->id);
  weapon.set_level(std::clamp(report.level(), 1, std::max(row->maxLevel, 1)));
  auto isPossible = [](const WeaponOptionLine& line) { return line.level >= 0 && line.level <= line.max; };
  if (!std::ranges::all_of(GetOptionLines(report.shuriken_option(), *row), isPossible)) return weapon;
  auto& option = *weapon.mutable_option()->mutable_shuriken_option();
  auto awakenings = option.awaken_options();
  option = Utility::Clone(report.shuriken_option());
  *option.mutable_awaken_options() = std::move(awakenings);
  return weapon;
}
