// What stands between the player and a skill: cool-downs, mana, silence, and what a weapon makes of it.
#include "core/Clock.h"
#include "core/EventBus.h"
#include "core/Localization.h"
#include "core/Random.h"
#include "data/MapType.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Time.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "rules/WeaponUse.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/texts/GameTexts.h"
#include "units/FieldHud.h"
#include "units/skills/ChainedSkills.h"
#include "units/skills/PlayerSkills.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

// Null while there is no field, so each user has to check it.
const ResourceMap* Map() { return GameContainer::Get() ? GameContainer::Get()->resMap : nullptr; }
bool IsInGym() { return Map() && Map()->ContainsTag(Tag::GYM); }
// Outside the gym they are always on; inside, the player's own setting decides.
bool AreAwakeningsOn() { return !IsInGym() || *PlayerSkills::ApplySpecialOptionInGym; }

int LevelOf(const ResourceSkill& skill) { return Room::Get() ? Room::Get()->GetMyEquipItemLevelBySkill(&skill) : 1; }

// Unlike operator[], this adds no entry for an id that is missing.
template <class Value>
auto LookUp(const std::unordered_map<int, Value>& values, int id, Value otherwise = {}) {
  auto found = values.find(id);
  return found == values.end() ? otherwise : found->second;
}

void SetEnd(double& until, float seconds, Cooling how) {
  // All ends are in server time. If a cool-down runs until 110 and one of 5 s is set at 100,
  // Exactly makes it 105 and AtLeast leaves it at 110. A new entry starts at 0, so both give it
  // the full time.
  double end = edgeClock.ServerTime() + seconds;
  until = how == Cooling::Exactly ? end : std::max(until, end);
}

Tag ElementOf(const ResourceSkill& skill) {
  const ResourceItem* item = ResourceItem::Get(skill.defaultItemID);
  // UNKNOWN for a skill without a weapon. AddClientElementPoints takes that as "all elements",
  // while CanUseSkill finds no points for it.
  return item ? Utility::GetElementTag(*item) : Tag::UNKNOWN;
}

ItemPtr OwnItem(int dataID) { return MyPlayer::Get() ? MyPlayer::Get()->GetItemByDataID(dataID) : nullptr; }

// What the player's own weapon has, or the one that the gym lends.
void TakeOptions(const ResourceItem& weapon, WeaponOptions& options) {
  ItemPtr item = OwnItem(weapon.id);
  // In the gym a lent weapon goes before the player's own, even if both exist.
  if (IsInGym() && MyPlayer::Get()) {
    auto lent = MyPlayer::Get()->gymWeapons.find(weapon.id);
    if (lent != MyPlayer::Get()->gymWeapons.end()) item = lent->second;
  }
  if (!item) return;
  // Options that came with the cast are kept; only empty ones are filled in.
  if (!options.shuriken && weapon.shurikenOptionEnabled && item->option().has_shuriken_option()) {
    // The pointer leads to the option inside the item but shares ownership of the whole item, so
    // the option lives as long as any cast or shot holds it.
    options.shuriken = {item, &item->option().shuriken_option()};
  }
  if (!options.ultimate && weapon.ultimateShurikenOptionEnabled && item->option().has_ultimate_shuriken_option()) {
    options.ultimate = {item, &item->option().ultimate_shuriken_option()};
  }
}

template <class T>
T GetUltimate(const ResourceItem* item, const UltimateShurikenOption::Option<T> UltimateShurikenOption::* option,
              int level, T otherwise) {
  // Callers pass a neutral value as otherwise: 0 for something that is added, 1 for a factor.
  if (level < 1 || !item || !item->ultimateShurikenOption) return otherwise;
  return ((*item->ultimateShurikenOption).*option).value.Get(level);
}

}  // namespace

// --- its record

void PlayerSkills::HandleTUnit(const network::TUnit& updated, bool fixPosition) {
  // Compared before the base class takes over the new record, as afterwards both would be the
  // same.
  const bool hasOtherCoolTimes = TUnit().cooltime_percent() != updated.cooltime_percent();
  // The record has the server's own count of mana, which replaces what was subtracted here in the
  // meantime.
  tempMpDelta = 0;
  MovableUnit::HandleTUnit(updated, fixPosition);
  // Only the lengths worked out with the old percentage are dropped. Cool-downs that are already
  // running keep their ends.
  if (hasOtherCoolTimes) skillCoolTime.clear();
  if (updated.has_clothes()) RefreshReplaceSkillIDsFromEquipItems();
}

void PlayerSkills::HandleTUnitPart(const network::UnitPartUpdated& part) {
  tempMpDelta = 0;
  MovableUnit::HandleTUnitPart(part);
}

// --- using one

bool PlayerSkills::UseSkill(const SkillCast& given) {
  // Works on a copy, which is completed step by step: skill, seed, level, options, target. A
  // replacement starts over with that copy, and false means that nothing was cast.
  SkillCast cast = given;
  cast.dataID = ReplacedSkillID(given.dataID);
  const ResourceSkill* skill = ResourceSkill::Get(cast.dataID);
  // Every replacement raises depth, so skills that lead to each other in a circle end here.
  if (!skill || !Room::Get() || IsDead() || IsTooDeep(cast)) return false;
  const ResourceItem* weapon = ResourceItem::Get(skill->defaultItemID);
  // Drawn before any replacement, so that the skill cast in the end gets this seed too, and all
  // clients draw the same from it.
  if (cast.seed < 0) cast.seed = Utility::RandomRange(0, INT_MAX);
  if (cast.level < 0) cast.level = LevelOf(*skill);
  if (weapon) TakeOptions(*weapon, cast.options);

  if (const ::UseSkill* other = FindReplacement(*skill, weapon, cast)) {
    SkillCast replaced = cast;
    replaced.dataID = other->id;
    // Emptied, so that the next round takes it from the weapon of the new skill. The shuriken
    // option goes along as it is.
    replaced.options.ultimate = nullptr;
    replaced.depth++;
    return UseSkill(replaced);
  }
  if (!FindTarget(*skill, cast)) return false;
  // A forced cast skips the checks and starts no cool-down, but its mana is still counted below.
  if (!cast.forced) {
    if (skill->type == SkillType::PASSIVE || !CanUseSkill(cast.dataID)) return false;
    BookUse(*skill, cast);
    // Returns before the mana is counted: the skill that gets picked counts its own when it is
    // cast.
    if (skill->ContainsTag(Tag::RANDOM_EQUIP_SKILL)) return UseRandomWeapon(*skill, cast);
    if (!skill->dimmedTime.Empty()) FieldHud::Get().Dim(skill->dimmedTime.Get(cast.level));
    BookElementPoints(*skill, weapon, cast);
  }
  // Counted at once, so that the next cast can't spend the same mana before the server has
  // answered.
  tempMpDelta -= GetSkillMpCost(skill);
  return MovableUnit::UseSkill(cast);
}

// A weapon that was awakened casts another skill, and an ultimate one now and then a stronger one.
const UseSkill* PlayerSkills::FindReplacement(const ResourceSkill& skill, const ResourceItem* weapon,
                                              const SkillCast& cast) {
  // An awakening comes first and needs no luck. Only without a valid one is there a roll for the
  // critical skill.
  const ::UseSkill* awakened = AreAwakeningsOn() ? AwakenedSkill(skill, cast.options) : nullptr;
  if (awakened && IsValid(*awakened, *this, cast.level)) return awakened;
  // Checked before the roll, so that a skill which can't be used now gets no chance at the
  // stronger one.
  if (!cast.options.ultimate || skill.ultimateReplaceUseSkills.empty() || !CanUseSkill(skill.id)) return nullptr;
  float chance = TUnit().ultimate_critical_skill_prob_percent() / 100;
  // Both chances add up: 5 percent of the unit and 0.1 of the weapon make 0.15, and a roll below
  // that wins. A chance of 0 never wins, since the roll must be smaller.
  chance += GetUltimate(weapon, &UltimateShurikenOption::ultimateCriticalSkillProb,
                        cast.options.ultimate->ultimate_critical_skill_prob(), 0.0f);
  const ::UseSkill& critical = skill.ultimateReplaceUseSkills[0];
  if (chance <= Utility::RandomRange(0.0f, 1.0f) || !IsValid(critical, *this, cast.level)) return nullptr;
  // The next round books only the critical skill. Without this the original would be ready again
  // at once.
  MarkSkillCooling(skill.id);
  return &critical;
}

bool PlayerSkills::FindTarget(const ResourceSkill& skill, SkillCast& cast) {
  // Returns true for skills that need no target, whatever ID the cast has. For the others the unit
  // named by the cast comes first, then the current target if it is valid, then the closest enemy.
  if (skill.ContainsTag(Tag::TARGET_SELF_POSITION)) cast.targetUnitID = ID();
  if (!skill.ContainsTag(Tag::TARGET_SKILL)) return true;
  GameContainer* field = GameContainer::Get();
  MovableUnit* found = field ? field->GetUnitByID(cast.targetUnitID) : nullptr;
  if (!found && IsValidTarget(target.Get())) found = target.Get();
  // The limit is a squared distance, so 4 times as much is twice the reach: an aware distance of
  // 10 gives 4 * 100 = 400, which is 20.
  if (!found) found = GetClosestEnemy(4 * resUnit->awareSquaredDistance);
  if (found) cast.targetUnitID = found->ID();
  return found;
}

void PlayerSkills::BookUse(const ResourceSkill& skill, const SkillCast& cast) {
  double now = edgeClock.ServerTime();
  // Together with nextAttackAt this is what CanUseSkill asks next time, so it must be done for
  // each unforced use.
  MarkSkillCooling(skill.id);
  if (cast.dir && skill.look) Look(*cast.dir);
  DisableMove(skill.moveDisableTime);
  // Only attacks share the attack interval; other skills have just their own cool-down.
  if (!skill.ContainsTag(Tag::ATTACK)) return;
  lastAttackAt = now;
  nextAttackAt = now + TUnit().attack_interval();
}

bool PlayerSkills::UseRandomWeapon(const ResourceSkill& skill, const SkillCast& cast) {
  std::vector<const ResourceItem*> others;
  for (const ItemPtr& item : Room::Get()->MyTRoomPlayerEquipItems()) {
    // Leaves out empty slots and the weapon of this very skill, which would otherwise pick itself
    // again.
    bool isOther = item->data_id() != 0 && item->data_id() != skill.defaultItemID;
    if (isOther) others.push_back(ResourceItem::Get(item->data_id()));
  }
  const ResourceItem* picked = Utility::PickOne(others);
  // Nothing else is worn, or the item is unknown. The cool-down has been booked by then all the
  // same.
  if (!picked) return false;
  SkillCast next = cast;
  bool isTooGood = picked->grade > skill.randomEquipSkillMaxGrade;
  next.dataID = isTooGood ? skill.randomEquipSkillBackupSkillID : picked->defaultSkillID;
  // The level was that of the first skill; below 0, UseSkill looks up the one of the new skill.
  next.level = -1;
  // The checks were passed and booked for the first skill, so the picked one is cast even while it
  // cools down.
  next.forced = true;
  next.depth++;
  return UseSkill(next);
}

void PlayerSkills::BookElementPoints(const ResourceSkill& skill, const ResourceItem* weapon, const SkillCast& cast) {
  Tag element = ElementOf(skill);
  // Takes all points of the element, not just the required ones. It comes before the gain, so a
  // skill that does both starts again with what it adds.
  if (skill.requiredClientElementPoint > 0) ClearClientElementPoints(element);
  if (skill.addClientElementPoint <= 0) return;
  // For example, 10 points with 20 percent more are 12, and a weapon factor of 1.5 makes them 18.
  float points = skill.addClientElementPoint * (TUnit().ultimate_skill_element_point_percent() / 100 + 1);
  int level = cast.options.ultimate ? cast.options.ultimate->ultimate_skill_element_point() : 0;
  points *= GetUltimate(weapon, &UltimateShurikenOption::ultimateSkillElementPoint, level, 1.0f);
  AddClientElementPoints(points, element);
}

// --- may it be used?

bool PlayerSkills::CanUseSkill(int dataID) {
  // Takes the ID as it is, without looking for a replacement, so callers pass one that has been
  // replaced already. Apart from the notice about mana it changes nothing.
  const ResourceSkill* skill = ResourceSkill::Get(dataID);
  GameContainer* field = GameContainer::Get();
  const ResourceMap* map = Map();
  const double now = edgeClock.ServerTime();
  // A unit without any speed counts as unable to act, except for skills that are tagged for it.
  if (!skill || (TUnit().move_speed() <= 0 && !skill->ContainsTag(Tag::ALWAYS_ACTABLE))) return false;
  if (field && field->observeTargetUnitID != 0 && field->observeTargetUnitID != ID()) return false;
  if (now < LookUp(coolTimeUntil, dataID)) return false;
  // Attacks wait for the attack interval and don't care about silence; for all other skills it is
  // the other way round.
  if (skill->ContainsTag(Tag::ATTACK)) {
    if (now < nextAttackAt) return false;
  } else if (!skill->ContainsTag(Tag::IGNORE_SILENCE) && HasBuffByTag(Tag::SILENCE)) {
    return false;
  }
  // tempMpDelta is 0 or less: with 100 mana in the record and 30 spent since, 70 are left to
  // compare. This comes after the cool-downs, so the notice doesn't appear for a skill that isn't
  // ready anyway.
  if (TUnit().mp() + tempMpDelta < GetSkillMpCost(skill)) {
    SayManaIsMissing();
    return false;
  }
  if (map && map->type == MapType::LOBBY && skill->ContainsTag(Tag::EXCEPT_LOBBY)) return false;
  if (map && std::ranges::find(map->blockSkillIds, dataID) != map->blockSkillIds.end()) return false;
  if (skill->requiredClientElementPoint <= 0) return true;
  auto points = clientElementPoints.find(ElementOf(*skill));
  return points != clientElementPoints.end() && points->second >= skill->requiredClientElementPoint;
}

// Now and then, since the automatic mode tries again and again.
void PlayerSkills::SayManaIsMissing() {
  constexpr double pause = 5;
  // One pause for all skills together, not one for each.
  if (Time().utc < mpNoticeBlockedUntil) return;
  mpNoticeBlockedUntil = Time().utc + pause;
  GameManager::Get().ShowCenterLabel(L("CanUseSkill_MPRequired"), Color());
}

// --- what takes a skill's place

void PlayerSkills::RefreshReplaceSkillIDs() {
  replaceSkillIDs.clear();
  for (const network::TItem& item : TUnit().clothes().equipments()) {
    const ResourceSkill* skill = ResourceSkill::Get(item.option().weapon_replace_skill_data_id());
    // The key is the skill that the weapon would normally cast. A later item for the same skill
    // replaces an earlier one.
    if (skill) replaceSkillIDs[skill->originalSkillID] = skill->id;
  }
}

void PlayerSkills::RefreshReplaceSkillIDsFromEquipItems() {
  RefreshReplaceSkillIDs();  // an awakening that was there may be gone, or have gone further
  if (!Room::Get()) return;
  for (const ItemPtr& item : Room::Get()->MyTRoomPlayerEquipItems()) {
    const ResourceItem* weapon = ResourceItem::Get(item->data_id());
    if (!weapon || weapon->defaultSkillID < 1 || !item->option().has_shuriken_option()) continue;
    // Starts from what the clothes have already put in its place. If they turn 100 into 200 and
    // 200 awakens to 300, the entry becomes 100 to 300, since ReplacedSkillID looks only once and
    // follows no chain.
    const ResourceSkill* skill = ResourceSkill::Get(ReplacedSkillID(weapon->defaultSkillID));
    const ::UseSkill* awakened =
        skill ? AwakenedSkill(*skill, {{item, &item->option().shuriken_option()}, nullptr}) : nullptr;
    if (!awakened) continue;
    if (AreAwakeningsOn()) {
      replaceSkillIDs[weapon->defaultSkillID] = awakened->id;
    } else {
      // Removes the whole entry, so that the weapon casts its default skill.
      replaceSkillIDs.erase(weapon->defaultSkillID);
    }
  }
}

int PlayerSkills::ReplacedSkillID(int skillDataID) const { return LookUp(replaceSkillIDs, skillDataID, skillDataID); }

int PlayerSkills::GetSkillStack(int skillDataID) const {
  return MovableUnit::GetSkillStack(ReplacedSkillID(skillDataID));
}

int PlayerSkills::GetSkillStackMax(int dataID) const {
  const ResourceSkill* skill = ResourceSkill::Get(ReplacedSkillID(dataID));
  return skill ? int(skill->stackUseSkills.size()) : 0;
}

// --- cool-downs

float PlayerSkills::GetSkillCoolTime(int dataID) {
  constexpr float shortest = 0.1f;
  // The entry is made first, so an unknown skill keeps the shortest time and isn't looked up again
  // in every frame.
  auto [known, isNew] = skillCoolTime.try_emplace(dataID, shortest);
  const ResourceSkill* skill = isNew ? ResourceSkill::Get(dataID) : nullptr;
  if (!skill) return known->second;
  float seconds = CoolTimeOf(*skill, LevelOf(*skill), TUnit().cooltime_percent());
  // Attacks never go below 0.1 s, while other skills may come out at 0, which means no cool-down
  // at all.
  return known->second = skill->ContainsTag(Tag::ATTACK) ? std::max(seconds, shortest) : seconds;
}

float PlayerSkills::GetSkillCoolingTime(int dataID) {
  constexpr float longest = 100;  // whatever has happened to the clock
  int id = ReplacedSkillID(dataID);
  auto until = coolTimeUntil.find(id);
  if (until == coolTimeUntil.end()) return 0;
  double left = until->second - edgeClock.ServerTime();
  // Below 0 once the cool-down is over; GetSkillCooling clamps that for the display.
  if (left <= longest) return float(left);
  // Has to be Exactly, as AtLeast would keep the end that lies too far ahead. With 250 s left, it
  // is set to 100 s from now.
  MarkSkillCooling(id, longest, Cooling::Exactly);
  return longest;
}

float PlayerSkills::GetSkillCooling(int dataID) {
  // The share that is left: 3 s of 12 s are 0.25. Both times are asked for the replacing skill, or
  // they would not belong together.
  return Clamp01(Ratio(GetSkillCoolingTime(dataID), GetSkillCoolTime(ReplacedSkillID(dataID))));
}

void PlayerSkills::MarkSkillCooling(int dataID) {
  float seconds = GetSkillCoolTime(dataID);
  // A time of 0 leaves the entry alone, and a longer cool-down that is running already isn't cut
  // short.
  if (seconds > 0) MarkSkillCooling(dataID, seconds, Cooling::AtLeast);
}

void PlayerSkills::MarkSkillCooling(int dataID, float coolTime, Cooling how) {
  SetEnd(coolTimeUntil[dataID], coolTime, how);
}

float PlayerSkills::GetSkillStackCoolTime(int dataID) {
  // Kept for good once worked out: a new cooltime_percent clears skillCoolTime but not this.
  auto [known, isNew] = skillStackCoolTime.try_emplace(dataID, 0.0f);
  const ResourceSkill* skill = isNew ? ResourceSkill::Get(dataID) : nullptr;
  if (skill) known->second = skill->stackCoolTime.Get(LevelOf(*skill));
  return known->second;
}

float PlayerSkills::GetSkillStackCoolingTime(int dataID) {
  auto until = stackCoolTimeUntil.find(ReplacedSkillID(dataID));
  return until == stackCoolTimeUntil.end() ? 0 : float(until->second - edgeClock.ServerTime());
}

void PlayerSkills::MarkSkillStackCooling(int dataID) {
  float seconds = GetSkillStackCoolTime(dataID);
  // Starts anew each time, unlike the cool-down of the skill itself, which is only ever prolonged
  // here.
  if (seconds > 0) MarkSkillStackCooling(dataID, seconds, Cooling::Exactly);
}

void PlayerSkills::MarkSkillStackCooling(int dataID, float coolTime, Cooling how) {
  SetEnd(stackCoolTimeUntil[dataID], coolTime, how);
}

void PlayerSkills::ReduceSkillCooltime(int dataID, float percent) {
  auto until = coolTimeUntil.find(dataID);
  // A share of the full time, whereas ReduceAllSkillCooltimes takes a share of what is left. With
  // 4 s left of 10 s, 50 percent take 5 s here and the skill is ready; there, 2 s remain.
  if (until != coolTimeUntil.end()) until->second -= percent / 100 * GetSkillCoolTime(dataID);
}

void PlayerSkills::ReduceAllSkillCooltimes(float percent) {
  double now = edgeClock.ServerTime();
  for (auto& [id, until] : coolTimeUntil) {
    // Those that are over are left out, as their negative rest would move the end closer to now.
    if (now < until) until = now + (until - now) * (1 - percent / 100);
  }
}

// --- on another map

void PlayerSkills::ClearAllSkills() {
  // Must come before the loop below, which sets the first cool-downs of the map's own weapons.
  coolTimeUntil.clear();
  stackCoolTimeUntil.clear();
  ResetSkillStacks();
  if (!Map()) return;
  for (int id : Map()->eventWeaponIDs) {
    const ResourceItem* weapon = ResourceItem::Get(id);
    if (weapon) BeginCooling(weapon->defaultSkillID);
  }
}

void PlayerSkills::SetBuffSkillsInitCoolTime() {
  for (const network::TBuff& buff : TUnit().buffs().buffs()) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    if (!data) continue;
    for (const ::UseSkill& entry : data->useSkills) BeginCooling(entry.id);
  }
}

void PlayerSkills::BeginCooling(int dataID) {
  const ResourceSkill* skill = ResourceSkill::Get(dataID);
  if (!skill) return;
  if (!skill->initCoolTime.Empty()) {
    // Both start values are those of level 1, whatever level the player has. The fixed one is set
    // second and exactly, so it wins where a skill has both, and no percentage shortens it.
    MarkSkillCooling(dataID, skill->initCoolTime.Get(1) * (1 - TUnit().cooltime_percent()), Cooling::Exactly);
  }
  if (!skill->initFixedCoolTime.Empty()) MarkSkillCooling(dataID, skill->initFixedCoolTime.Get(1), Cooling::Exactly);
}

// --- costs

namespace {

// What was worked out, by skill: the display asks for it in each frame.
struct KnownCosts final : EventListener {
  std::unordered_map<int, int> ofUse, total;

  KnownCosts() {
    // Costs depend on the player's items and levels, so a change of either kind empties both
    // tables, and they fill again as they are asked for.
    for (auto type : {GameEventType::MY_PLAYER_ITEM_UPDATED, GameEventType::ROOM_PLAYER_UPDATED})
      gameEvents.AddGameEventListener(type, this);
  }
  void HandleEvent(const GameEvent&) override {
    PlayerSkills::ResetSkillMpCost();
    PlayerSkills::ResetSkillTotalMpCost();
  }
};

KnownCosts& Costs() {
  // Never deleted, since it stays registered as a listener: events may still come while the
  // program ends. It is made, and begins to listen, when a cost is first asked for.
  static auto& costs = *new KnownCosts;
  return costs;
}

}  // namespace

int PlayerSkills::GetSkillMpCost(const ResourceSkill* skill) {
  if (!skill) return 0;
  auto [known, isNew] = Costs().ofUse.try_emplace(skill->id);
  if (!isNew) return known->second;
  // The item is null when the player doesn't own the weapon. The result is kept by skill alone, so
  // nothing that changes from call to call may go into it.
  return known->second = ManaOf(*skill, OwnItem(skill->defaultItemID).get());
}

int PlayerSkills::GetSkillMpCost(int skillID) { return GetSkillMpCost(ResourceSkill::Get(skillID)); }

int PlayerSkills::GetSkillTotalMpCost(const ResourceSkill* skill) {
  if (!skill) return 0;
  auto [known, isNew] = Costs().total.try_emplace(skill->id);
  if (!isNew) return known->second;
  // Unlike the cost of one use, this also depends on the level, and so it has a table of its own.
  return known->second = TotalManaOf(*skill, LevelOf(*skill), OwnItem(skill->defaultItemID).get());
}

void PlayerSkills::ResetSkillMpCost() { Costs().ofUse.clear(); }
void PlayerSkills::ResetSkillTotalMpCost() { Costs().total.clear(); }

// --- what charges ultimate skills

float PlayerSkills::GetClientElementPoint(Tag element) const {
  auto found = clientElementPoints.find(element);
  return found == clientElementPoints.end() ? 0 : found->second;
}

void PlayerSkills::AddClientElementPoints(float points, Tag element) {
  // Makes an entry of 0 if there is none, so that the loop finds it. UNKNOWN makes none and adds
  // to each element already there: 10 and 0 with 5 more become 15 and 5.
  if (element != Tag::UNKNOWN) clientElementPoints[element];
  for (auto& [one, has] : clientElementPoints) {
    if (element == Tag::UNKNOWN || one == element) has += points;
  }
}

void PlayerSkills::ClearClientElementPoints(std::optional<Tag> element) {
  // Entries are erased and not set to 0, so a later gain for all elements passes them by. The cast
  // to void gives both branches the same type, as erase returns a count and clear nothing.
  element ? void(clientElementPoints.erase(*element)) : clientElementPoints.clear();
}
