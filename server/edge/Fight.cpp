// Clients report the hits that their own player makes and takes. Here is what becomes of them.
#include "server/edge/Fight.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "core/Format.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "rules/Dice.h"
#include "rules/Maps.h"
#include "rules/Power.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/edge/Buffs.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/FocusHunt.h"
#include "server/edge/HitLimits.h"
#include "server/edge/Nests.h"
#include "server/edge/Pets.h"
#include "server/edge/Respawn.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/edge/Variants.h"
#include "server/edge/Weapons.h"
#include "server/edge/games.pb.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "server/world/items/Requests.h"
#include "server/world/pets/PetGrowth.h"
#include "server/world/pets/PetSlots.h"

using Utility::GetRandomRange;

namespace {

constexpr int levelUpBuff = 3003;
constexpr double showHit = 0.2;  // seconds; then whoever was killed falls, and what he had

// What monsters' skills leave behind
constexpr struct {
  int skillID, buffID;
  float percent;
} stains[] = {{2001, 3004, 30}, {2003, 3005, 30}};

bool IsBoss(const EdgeUnit& unit) {
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  return known && known->ContainsTag(Tag::BOSS);
}

// --- What a kill gives

Gifts DrawLoot(const EdgeUnit& killer, const EdgeUnit& dead, float share) {
  const ResourceUnit* known = ResourceUnit::Get(dead.record->data_id());
  double coins = double(known ? known->bounty : 5 * dead.record->level()) * (0.8 + 0.4 * Dice::Share()) * share;
  Gifts loot;
  *loot.Add() =
      GiftOf(ItemIDs::COIN, std::max(int64_t(coins * (1 + killer.Stat(UnitStat::GOLD_PERCENT) / 100)), int64_t(1)));
  std::vector<AddItem> lines = known ? known->dropAddItems : List<AddItem>();
  std::ranges::copy(LootOfVariant(killer.player->Room()), std::back_inserter(lines));
  if (!IsFocused(killer.player->Me())) std::erase_if(lines, [](const AddItem& line) { return line.focus; });
  for (AddItem& line : lines) {
    const bool isSure = line.probPercent >= 100;
    if (!isSure) line.probPercent *= share * (1 + killer.Stat(UnitStat::ITEM_DROP_PERCENT) / 100);
  }
  loot.MergeFrom(Draw(killer.player->Me(), lines));
  return loot;
}

void TellLeftBehind(EdgePlayer& killer, const ResourceItem& find) {
  killer.Send(ToastOf(Utility::SFormat(WordsFor(killer.account, "Toast_LeftBehind"), NameFor(killer.account, find))));
}

// What finds no room in the bag is left behind: by mail it would pile up over a night's hunt.
network::ShowGotItems TakeLoot(const EdgeUnit& killer, const EdgeUnit& dead, float share) {
  Account& account = killer.player->Me();
  network::ShowGotItems got;
  got.set_unit_id(dead.ID());
  got.set_show_log(true);
  got.set_show_popup(false);
  for (const network::TItem& find : DrawLoot(killer, dead, share)) {
    const ResourceItem* row = GetData(find);
    if (!row || HasRoom(account, *row)) {
      got.mutable_items()->MergeFrom(Give(account, find));
      continue;
    }
    if (row->ContainsTag(Tag::INVENTORY_ITEM)) got.set_inventory_full(true);
    if (IsBoss(dead)) TellLeftBehind(*killer.player, *row);
  }
  return got;
}

// Those of a boss lie there for a moment, for the one who gets them.
void ShowOnGround(EdgeRoom& room, EdgePlayer& winner, Vec2 place, const network::TItem& item) {
  constexpr double lies = 4.5;  // seconds; by then clients have let it fly into the bag
  static int64_t lastID = 0;
  network::DropItemAdded added;
  network::TDropItem& drop = *added.mutable_drop_item();
  drop.set_id(++lastID);
  drop.set_pos_x(place.x);
  drop.set_pos_y(place.y);
  *drop.mutable_item() = item;
  added.set_erupt(true);
  winner.Send(added);
  room.After(lies, [&room, id = drop.id(), unitID = winner.Unit().ID()] {
    network::DropItemRemoved removed;
    removed.set_drop_item_id(id);
    if (const EdgeUnit* unit = room.Find(unitID); unit && unit->player) unit->player->Send(removed);
  });
}

// Of pets that are called out, but for those that grow by their own food alone.
void TeachPets(Account& account, int64_t exp) {
  for (const network::TItem* called : CalledPets(account)) {
    network::TItem* pet = account.FindItem(called->id());
    const ResourceItem* row = pet ? GetData(*pet) : nullptr;
    if (row && row->addEXPSourceItemID.Count() == 0) AddPetExperience(account, *pet, exp);
  }
}

// A higher kind of level begins where the one before it ends. On a hunting field the highest kind that it names is
// earned by how well the two levels fit.
void GiveExperience(const ResourceMap& map, const EdgeUnit& killer, const EdgeUnit& dead, float part) {
  Account& account = killer.player->Me();
  const network::TPlayerPublic& own = account.Player().public_();
  const ResourceUnit* known = ResourceUnit::Get(dead.record->data_id());
  const GameData& data = GameData::Get();
  const struct {
    int dataID, kind, fieldLevel, level;
    int64_t count;
    bool mayBegin;
  } kinds[] = {
      {ItemIDs::REALM_EXP, 3, map.fieldRealmLevel, own.realm_level(), known ? known->rewardRealmEXP : 0,
       own.world_level() >= data.MaxWorldLevel()},
      {ItemIDs::WORLD_EXP, 2, map.fieldWorldLevel, own.world_level(), known ? known->rewardWorldEXP : 0,
       own.level() >= data.MaxLevel()},
      {ItemIDs::EXP, 1, map.fieldLevel, own.level(), known ? known->rewardEXP : 10 * dead.record->level(), true}};
  bool isFitted = !map.IsHuntable();
  for (auto [dataID, kind, fieldLevel, level, count, mayBegin] : kinds) {
    double share = part * (1 + killer.Stat(UnitStat::EXP_PERCENT) / 100);
    if (fieldLevel > 0 && !std::exchange(isFitted, true)) share *= GetLevelPercent(fieldLevel, level, kind) / 100;
    if (count > 0 && (level > 0 || mayBegin)) AddExperience(account, dataID, std::llround(double(count) * share));
  }
  if (known && known->rewardPetEXP > 0) TeachPets(account, std::llround(known->rewardPetEXP * part));
}

void Reward(EdgeRoom& room, EdgeUnit& killer, const EdgeUnit& dead, float share, bool isFirst) {
  EdgePlayer& player = *killer.player;
  network::ShowGotItems got = TakeLoot(killer, dead, share);
  const int kind = dead.record->data_id();
  CountDeed(player.Me(), {.tag = Tag::ACH_DEFEAT_MONSTER, .what = kind, .isShared = !isFirst});
  CountDeed(player.Me(), {.tag = Tag::CONQUER, .what = room.run->map.id, .isShared = !isFirst, .detail = kind});
  room.After(showHit, [&room, isBoss = IsBoss(dead), got, killerID = killer.ID(), place = dead.position] {
    const EdgeUnit* winner = room.Find(killerID);
    if (!winner || !winner->player) return;
    winner->player->Send(got);
    for (const network::TItem& item : got.items()) {
      if (isBoss) ShowOnGround(room, *winner->player, place, item);
    }
  });

  int before = killer.record->level();
  GiveExperience(room.run->map, killer, dead, share);
  room.Refresh(player);
  if (killer.record->level() == before || killer.record->dead()) return;
  killer.Heal();
  AddBuff(room, killer, levelUpBuff);
}

// All who have hit it get something, whoever hit last.
void RewardAll(EdgeRoom& room, const EdgeUnit& killer, const EdgeUnit& dead) {
  std::vector<EdgeUnit*> winners;
  for (const EdgePlayer* player : room.Players()) {
    const bool hasFought = player->unit == &killer || dead.hitBy.contains(player->Me().Player().id());
    const bool takesPay = player->IsPlayed() && room.run->Pays(player->Me(), dead);  // residents live on air
    if (hasFought && takesPay) winners.push_back(player->unit);
  }
  bool isFirst = true;
  for (EdgeUnit* winner : winners) {
    const ResourceMap& map = room.run->map;
    const bool isMain = winner == &killer || (winners.size() == 1 && !killer.player->IsPlayed());
    const auto& percent = isMain ? map.partyRewardMainPercent : map.partyRewardSubPercent;
    const float part = percent.Get(int(winners.size())) / 100;
    const float share = dead.nature.isOfNest ? ShareOfReward(room, winner->player->Me(), part) : part;
    if (share > 0) Reward(room, *winner, dead, share, std::exchange(isFirst, false));
  }
}

// --- Hits

void Die(EdgeRoom& room, EdgeUnit& unit) {
  constexpr double returnAfter = 20;  // seconds, unless its table says otherwise
  unit.record->set_dead(true);
  unit.record->mutable_buffs()->Clear();
  unit.TakeStats();  // else who falls while numb could not move after getting up
  unit.velocity = {};
  room.UpdateUnit(unit);
  if (unit.player || unit.nature.getsUp) return;
  if (unit.nature.ownerID) return LosePet(room, unit);
  const ResourceUnit* known = ResourceUnit::Get(unit.record->data_id());
  double fall = known ? known->deadFadeOutDelay + known->deadFadeOutDuration : 0;
  double pause = known && known->deadRespawnDelay > 0 ? known->deadRespawnDelay : returnAfter;
  room.After(std::max(showHit, fall), [&room, pause, id = unit.ID(), nature = unit.nature] {
    if (EdgeUnit* dead = room.Find(id)) room.Remove(*dead);
    if (!nature.isCalled && !nature.isOfNest) room.After(pause, [&room, nature] { room.Add(nature, nature.home); });
  });
}

float Adaptation(const ResourceMap& map, const EdgeUnit& attacker, const EdgeUnit& target) {
  if (map.fieldAdaptiveForce < 1 || !attacker.player == !target.player) return 1;
  const EdgeUnit& player = attacker.player ? attacker : target;
  const AdaptiveEffect effect = GetAdaptiveEffect(player.Stat(UnitStat::ADAPTIVE_FORCE), map.fieldAdaptiveForce);
  return float(attacker.player ? effect.dealtPercent : effect.takenPercent) / 100;
}

void GiveHealth(EdgeRoom& room, EdgeUnit& unit, float share) {
  network::TUnit& record = *unit.record;
  record.set_hp(std::min(record.hp() + int64_t(share * float(record.max_hp())), record.max_hp()));
  *room.News().add_unit_part_updates()->mutable_unit() = unit.Vitals();
}

// As a boss's critical hits do to players
void ThrowBack(EdgeRoom& room, const EdgeUnit& boss, const EdgeUnit& player) {
  constexpr float distance = 1.5f, seconds = 0.25f;
  const Vec2 way = (player.position - boss.position).Normalized();
  network::UnitKnockbacked push;
  push.set_unit_id(player.ID());
  push.set_dir_x(way.x);
  push.set_dir_y(way.y);
  push.set_distance(distance);
  push.set_duration(seconds);
  room.Tell(push);
}

struct Blow {
  int64_t damage;
  bool isCritical;
  float heal;  // the share of the attacker's health that a defeat gives back
};

float AttackWith(const EdgeUnit& attacker, const ResourceSkill* skill, const network::TItem* weapon) {
  const ResourceBase* means = skill;
  if (weapon) means = ResourceItem::Get(weapon->data_id());
  return AttackOf(attacker.Sheet(weapon), means);
}

Blow BlowOf(EdgeRoom& room, const EdgeUnit& attacker, const EdgeUnit& target, const ResourceSkill* skill,
            const network::TItem* weapon) {
  const WeaponForce added = ForceOf(weapon, skill);
  const float strength = skill ? skill->param1.Get(weapon ? std::max(weapon->level(), 1) : 1) / 100 : 1;
  float force = AttackWith(attacker, skill, weapon) * strength * added.damage * GetRandomRange(room.luck, 0.9f, 1.1f);
  if (IsBoss(target)) force *= 1 + attacker.Stat(UnitStat::ADDITIONAL_BOSS_DAMAGE_PERCENT) / 100;
  const bool isCritical = GetRandomRange(room.luck, 0, 100) < attacker.Stat(UnitStat::CRITICAL_PERCENT, weapon);
  if (isCritical) force *= 1 + attacker.Stat(UnitStat::CRITICAL_DAMAGE_PERCENT) / 100;
  force *= 1 - GlobalConstants::GetDefensePercent(target.Stat(UnitStat::DEFENSE) * added.defense) / 100;
  force *= Adaptation(room.run->map, attacker, target);
  if (attacker.nature.isOfNest) force *= ForceOfEach(room);
  return {std::max(int64_t(force), int64_t(1)), isCritical, added.heal};
}

// Returns what it had to lose. Some have another life.
int64_t TakeHealth(network::TUnit& unit, int64_t damage) {
  const int64_t lost = std::min(damage, unit.hp());
  unit.set_hp(unit.hp() - lost);
  if (unit.hp() == 0 && unit.extra_hp() > 0) {
    unit.set_extra_hp(unit.extra_hp() - 1);
    unit.set_hp(unit.max_hp());
  }
  return lost;
}

void TellOf(EdgeRoom& room, const Blow& blow, const EdgeUnit& attacker, const EdgeUnit& target, int skillID) {
  network::UnitAttacked& news = *room.News().add_unit_attacks();
  news.set_attacker_id(attacker.ID());
  news.set_target_id(target.ID());
  news.set_data_skill_id(skillID);
  news.set_damage(blow.damage);
  news.set_critical(blow.isCritical);
  news.set_hp(target.record->hp());
  news.set_extra_hp(target.record->extra_hp());
  news.set_shield(target.record->shield());
}

// What a blow does to who survives it
void Mark(EdgeRoom& room, const Blow& blow, const EdgeUnit& attacker, EdgeUnit& target, int skillID) {
  if (blow.isCritical && target.player && IsBoss(attacker)) ThrowBack(room, attacker, target);
  for (auto& stain : stains) {
    if (stain.skillID == skillID && GetRandomRange(room.luck, 0, 100) < stain.percent)
      AddBuff(room, target, stain.buffID);
  }
}

}  // namespace

void Strike(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target, int skillID, const network::TItem* weapon) {
  const ResourceSkill* skill = ResourceSkill::Get(skillID);
  if (!weapon) weapon = WeaponOf(attacker, skill);
  const Blow blow = BlowOf(room, attacker, target, skill, weapon);
  room.run->HandleHit(attacker, target, TakeHealth(*target.record, blow.damage));
  if (target.IsMonster()) target.preyID = attacker.ID();
  EdgeUnit* owner = OwnerOf(room, attacker);
  if (owner && owner->player) target.hitBy.insert(owner->player->Me().Player().id());
  if (target.record->hp() == 0 && blow.heal > 0) GiveHealth(room, attacker, blow.heal);
  TellOf(room, blow, attacker, target, skillID);
  if (target.record->hp() > 0) return Mark(room, blow, attacker, target, skillID);

  if (attacker.nature.roams && target.player) {
    target.record->set_team_tag(Constants::TeamTag::PLAYER | truce);
    auto& defeat = target.player->Me().Kept<network::TDefeat>();
    defeat.set_map_id(room.place.mapID);
    defeat.set_power(PowerOf(target.player->Me()));
  }
  Die(room, target);
  const bool isPrey = !target.record->has_player_id() && !room.run->map.ContainsTag(Tag::GYM);
  if (owner && isPrey) RewardAll(room, *owner, target);
  room.run->HandleDeath(attacker, target);
}

void StrikeDown(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target) {
  if (target.record->dead()) return;
  target.record->set_hp(1);
  Strike(room, attacker, target, 0);
}

// --- What clients report

namespace {

void Pay(EdgeRoom& room, EdgeUnit& unit, const network::UnitShotSkill& use) {
  const ResourceSkill* skill = ResourceSkill::Get(use.data_skill_id());
  const int mana = skill ? ManaOf(*skill, unit.player->Me().ItemRecord(skill->defaultItemID)) : 0;
  if (mana <= 0) return;
  unit.record->set_mp(std::max(unit.record->mp() - mana, int64_t(0)));
  *room.News().add_unit_part_updates()->mutable_unit() = unit.Vitals();
}

// Each client those of its own player, and one of them for what all guard.
bool IsToReport(const EdgePlayer& me, const EdgeUnit& attacker, const EdgeUnit& target) {
  if (target.IsGuarded())
    return attacker.IsMonster() && *std::ranges::find_if(me.room->Players(), &EdgePlayer::IsPlayed) == &me;
  return IsOrBelongsTo(attacker, *me.unit) || IsOrBelongsTo(target, *me.unit);
}

void TakeBatch(EdgePlayer& me, const network::PackedUnitPackets& batch) {
  EdgeRoom& room = me.Room();
  for (network::UnitShotSkill use : batch.unit_shot_skills()) {
    if (!me.MayRelay(use)) continue;
    use.set_unit_id(me.Unit().ID());
    room.Tell(use, &me);
    Pay(room, me.Unit(), use);
  }
  constexpr int mostHits = 1000;  // of a tenth of a second
  for (const network::UnitAttacked& report : batch.unit_attacks() | std::views::take(mostHits)) {
    EdgeUnit *attacker = room.Find(report.attacker_id()), *target = room.Find(report.target_id());
    if (!attacker || !target || !IsToReport(me, *attacker, *target)) continue;
    const int skillID = report.data_skill_id();
    const std::optional<network::TItem> lent = LentWeapon(room, *attacker, report);
    const network::TItem* weapon = lent ? &*lent : WeaponOf(*attacker, ResourceSkill::Get(skillID));
    if (IsOrBelongsTo(*attacker, me.Unit()) && !CanHit(room, *attacker, *target, skillID, weapon)) continue;
    const bool isFight = !attacker->record->dead() && !target->record->dead();
    if (isFight && !AreAllies(*attacker->record, *target->record)) Strike(room, *attacker, *target, skillID, weapon);
  }
}

// --- What potions do

// Something that was paid for on the world server.
void UseItem(EdgePlayer& me, const network::UseEdgeCashItem& request) {
  if (request.data_id() == ItemIDs::FOCUS_HUNT_TIME_HISTORY) return ToggleFocusHunt(me);
  constexpr int healing = 1020;  // the skill whose numbers it shows
  auto& used = *me.Me().Record().mutable_used_items();
  const auto proof = used.find(request.hash());
  const bool isPaidFor = proof != used.end() && proof->second == request.data_id();
  if (proof != used.end()) used.erase(proof);
  EdgeUnit& unit = me.Unit();
  network::TUnit& record = *unit.record;
  const ResourceItem* item = ResourceItem::Get(request.data_id());
  if (item && record.dead() && isPaidFor) Give(me.Me(), item->id);  // who falls meanwhile has it back
  if (!item || record.dead()) return;
  if (item->ContainsTag(Tag::AD_SHOP) && item->buyable && item->maxCount > 0) {  // an advert has paid for it
    ClaimOffer(me.Me(), *item, 1);
    Give(me.Me(), item->addItems);
    CountDeed(me.Me(), {Tag::ACH_BUY_CASH_ITEM, item->id});
  } else if (!isPaidFor) {
    return;
  }
  auto fill = [](float fixed, float percent, int64_t now, int64_t most) {
    return std::min(now + int64_t(fixed + percent / 100 * float(most)), most);
  };
  int64_t before = record.hp();
  record.set_hp(fill(item->addHP, item->maxHPPercentAddHP, record.hp(), record.max_hp()));
  record.set_mp(fill(item->addMP, item->maxMPPercentAddMP, record.mp(), record.max_mp()));
  network::UnitPartUpdated& part = *me.Room().News().add_unit_part_updates();
  *part.mutable_unit() = unit.Vitals();
  if (record.hp() > before) {
    part.set_amount(record.hp() - before);
    part.set_skill_data_id(healing);
  }
  for (int buffID : item->addBuffs) AddBuff(me.Room(), unit, buffID);
}

const Handlers handlers{TakeBatch, UseItem};

}  // namespace
