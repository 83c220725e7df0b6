#include "server/edge/EdgeUnit.h"
#include "server/Accounts.h"

#include <algorithm>

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Units.h"
#include "rules/PetGenes.h"
#include "server/edge/Buffs.h"
#include "server/edge/Stats.h"

EdgeUnit::EdgeUnit(int64_t id) : record(new network::TUnit) { record->set_id(id); }
EdgeUnit::~EdgeUnit() = default;

int64_t EdgeUnit::ID() const { return record->id(); }

void EdgeUnit::Become(const Inhabitant& one) {
  nature = one;
  record->set_type(UnitType::ENEMY);
  record->set_data_id(one.dataID);
  record->set_team_tag(one.roams ? one.team | truce : one.team);
  if (const ResourceUnit* row = ResourceUnit::Get(one.dataID)) record->set_extra_hp(row->extraHP);
  record->set_level(one.level);
  if (one.ownerID) record->set_parent_player_id(one.ownerID);
  if (one.itemID) record->set_item_id(one.itemID);
  if (!one.genes.empty()) record->set_genes(PetGenes(one.genes).OfParts());
  stats = StatsOf(ResourceUnit::Get(one.dataID), one.level, one.speed);
  TakeStats();
}

void EdgeUnit::Become(Account& account) {
  const network::TPlayer& owner = account.Player();
  auto& known = owner.public_();
  record->set_type(UnitType::PLAYER);
  record->set_data_id(known.has_avatar() ? known.avatar().data_id() : ItemIDs::DEFAULT_AVATAR1);
  record->set_name(known.name());
  record->set_player_id(owner.id());
  if (!record->has_team_tag()) record->set_team_tag(Constants::TeamTag::PLAYER);  // a mode may have given it another
  *record->mutable_clothes() = owner.clothes();
  record->set_level(std::max(known.level(), 1));
  stats = StatsOf(account);
  TakeStats();
}

void EdgeUnit::TakeStats() {
  using enum UnitStat;
  const std::vector<float> sheet = Sheet();
  auto total = [&sheet](UnitStat stat) { return TotalOf(sheet, stat); };
  record->set_max_hp(int64_t(total(HP)));
  record->set_max_mp(int64_t(total(MP)));
  record->set_hp(std::min(record->hp(), record->max_hp()));
  record->set_mp(std::min(record->mp(), record->max_mp()));
  record->set_move_speed(total(MOVE_SPEED));
  record->set_attack_interval(total(ATTACK_INTERVAL));
  record->set_cooltime_percent(total(COOLTIME_PERCENT) / 100);
  record->set_multi_shot_cnt(int(total(MULTI_SHOT_CNT)));
  record->set_penetration_cnt(int(total(PENETRATION_CNT)));
  record->set_ultimate_critical_skill_prob_percent(total(ADDITIONAL_ULTIMATE_CRITICAL_SKILL_PROB_PERCENT));
  record->set_ultimate_skill_element_point_percent(total(ADDITIONAL_ULTIMATE_SKILL_ELEMENT_POINT_PERCENT));
}

std::vector<float> EdgeUnit::Sheet(const network::TItem* weapon) const {
  std::vector<float> sheet = stats;
  AddWeapon(sheet, weapon);
  AddBuffs(*record, sheet);
  return sheet;
}

float EdgeUnit::Stat(UnitStat stat, const network::TItem* weapon) const { return TotalOf(Sheet(weapon), stat); }

void EdgeUnit::Heal() {
  hitBy.clear();
  record->set_hp(record->max_hp());
  record->set_mp(record->max_mp());
}

network::TUnit EdgeUnit::Whole() const {
  network::TUnit whole = *record;
  whole.set_pos_x(position.x);
  whole.set_pos_y(position.y);
  whole.set_dir_x(facing.x);
  whole.set_dir_y(facing.y);
  return whole;
}

network::TUnit EdgeUnit::Vitals() const {
  network::TUnit part;
  part.set_id(ID());
  part.set_hp(record->hp());
  part.set_extra_hp(record->extra_hp());
  part.set_mp(record->mp());
  part.set_shield(record->shield());
  part.set_sp(record->sp());
  return part;
}

network::UnitMove EdgeUnit::Movement() const {
  network::UnitMove move;
  move.set_unit_id(ID());
  move.set_timestamp(Utility::GetSystemTime());
  move.set_state(record->state());
  move.set_pos_x(position.x);
  move.set_pos_y(position.y);
  move.set_vel_x(velocity.x);
  move.set_vel_y(velocity.y);
  move.set_dir_x(facing.x);
  move.set_dir_y(facing.y);
  return move;
}
