// A match of the duel ladder: the player's team against the saved one of the opponent, for the point in the middle.
// The server leads both, and the player watches from the edge with one skill in hand. A team that is alone on the point
// pulls the score to its side, twice as fast in the rage time. Who falls gets up again at the own gate. Leaving loses,
// but a lost line does not: the match goes on, and the player comes back to it or to its result.
#include "core/RoomMode.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Units.h"
#include "rules/GearStats.h"
#include "rules/PetNumbers.h"
#include "server/Players.h"
#include "server/edge/Buffs.h"
#include "server/edge/Fight.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/edge/Weapons.h"
#include "server/model/Maps.h"
#include "server/world/ranking/Ladder.h"

using namespace Constants::TeamTag;
using network::TItem;

namespace {

constexpr float pointRadius = 4, stepSeconds = 0.1f;
// Times the usual health. With more, equals only stand on the point; with less, the first throws decide.
constexpr float longBreath = 2;
constexpr float pace = 3.5f;
constexpr float usualPull = 2;  // of one fighter, in a second
constexpr int getsUpAfter = 7;  // seconds

struct Fighter {
  int64_t unitID;
  uint32_t team;
  Vec2 gate, post;                            // where it comes from, and where it stands on the point
  std::vector<std::pair<int, TItem>> skills;  // each with the weapon that it comes from, if any
  bool isPet = false;
  int64_t damage = 0;
  float pulled = 0;
};

class RankedMatch final : public RoomRun {
 public:
  explicit RankedMatch(EdgeRoom& room) : RoomRun(room) {
    startsByItself = playsAgain = isWorthHalfway = false;
    goesOnAlone = true;
    getReady = 1;
  }

 private:
  // --- Before the match. Of the request only the ids count: stats and items are the accounts' own.

  void Open(const network::CreateRoom& request) override {
    const TeamItems& named = request.my_preset_detail();
    record.set_opponent_player_id(request.opponent_player_id());
    record.set_is_private(true);
    for (const TItem& item : named.avatar_items()) chosen.add_avatar_item_ids(item.id());
    for (const TItem& item : named.clothes_items()) chosen.add_clothes_item_ids(item.id());
    for (auto& row : named.weapons()) {
      auto& ids = *chosen.add_weapons();
      for (const TItem& item : row.weapon_items()) ids.add_weapon_item_ids(item.id());
    }
    chosen.set_pet_item_id(named.pet_item().id());
    chosen.set_combat_pet_item_id(named.combat_pet_item().id());
    chosen.set_combat_pet_weapon_item_id(named.combat_pet_weapon_item().id());
    chosen = Padded(chosen);
  }

  void Admit(EdgePlayer& player) override {
    if (!fighters.empty()) throw Refusal{StatusCode::ROOM_FULL};
    Account& offered = OfferedOpponent(player.Me(), record.opponent_player_id());
    if (!HasAllCharacters(chosen)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Ladder_NoTeam"};
    CheckTeam(player.Me(), chosen);
    RoomRun::Admit(player);
    attacker = &player.Me();
    defender = &offered;
    uses[0] = attacker->use;
    uses[1] = defender->use;
  }

  void Entered(EdgePlayer& player) override {
    Watch(player);
    offence = ItemsOf(*attacker, chosen);
    LineUp(*attacker, offence, TEAM_AWAY);
    LineUp(*defender, ItemsOf(*defender, TeamOf(*defender, defenseTeam)), TEAM_HOME);
  }

  void Returned(EdgePlayer& player) override { Watch(player); }
  void Begin() override {
    for (EdgePlayer* player : room.Players()) Watch(*player);
  }

  void LineUp(Account& account, const TeamItems& items, uint32_t team) {
    std::vector<float> common = StatsOf(account);
    if (const ResourceItem* pet = GetData(items.pet_item()))
      pet->equipAddStats.Apply(common, std::max(items.pet_item().level(), 1), 1);
    auto arm = [](Fighter& fighter, const TItem& weapon) {
      if (const ResourceItem* row = GetData(weapon)) fighter.skills.emplace_back(row->defaultSkillID, weapon);
    };
    for (int i = 0; i < teamSize; i++) {
      const ResourceItem* character = GetData(items.avatar_items(i));
      if (!character) continue;
      std::vector<float> stats = common;
      character->rankAddStats.Apply(stats, 1, 1);
      AddPiece(items.clothes_items(i), stats);
      Fighter& fighter = Enlist(items.avatar_items(i), stats, team, i);
      for (const TItem& weapon : items.weapons(i).weapon_items()) arm(fighter, weapon);
      fighter.skills.emplace_back(bareHands, TItem());
      room.Find(fighter.unitID)->record->set_type(UnitType::PLAYER);
    }
    if (!GetData(items.combat_pet_item())) return;
    const PetSheet sheet = PetSheetOf(items.combat_pet_item(), common);
    Fighter& pet = Enlist(items.combat_pet_item(), {sheet.begin(), sheet.end()}, team, teamSize);
    pet.isPet = true;
    pet.skills.emplace_back(PetSkillOf(items.combat_pet_item()), TItem());
    arm(pet, items.combat_pet_weapon_item());
  }

  Fighter& Enlist(const TItem& item, std::vector<float> stats, uint32_t team, int place) {
    constexpr Vec2 posts[] = {{-2.6f, 2}, {0, 2.6f}, {2.6f, 2}, {-4.6f, 2.4f}};
    const Vec2 post{posts[place].x,
                    team == TEAM_AWAY ? posts[place].y : -posts[place].y};  // the player stands behind them
    const Vec2 gate = room.place.Entrance(team == TEAM_HOME ? "Home" : "Away") + Vec2{post.x * 1.4f, 0};
    auto ledFromHere = [](EdgeRoom&, EdgeUnit&) {};
    EdgeUnit& unit = room.Add({.dataID = RowOf(item.data_id()).unitID,
                               .team = team,
                               .habit = ledFromHere,
                               .rest = 0,
                               .getsUp = true,
                               .genes = item.option().pet_option().genes()},
                              gate);
    stats[size_t(UnitStat::HP)] *= longBreath;
    stats[size_t(UnitStat::MOVE_SPEED)] = pace;
    unit.stats = std::move(stats);
    unit.TakeStats();
    unit.Heal();
    return fighters.emplace_back(Fighter{unit.ID(), team, gate, room.place.Entrance("Point") + post});
  }

  // --- The match

  void Step() override {
    for (EdgePlayer* player : room.Players()) ShareSkill(player->Unit());
    std::vector<Fighter*> onPoint;
    for (Fighter& fighter : fighters) {
      EdgeUnit& unit = *room.Find(fighter.unitID);
      if (unit.record->dead()) continue;
      Lead(fighter, unit);
      if (!fighter.isPet && MarkOnPoint(unit)) onPoint.push_back(&fighter);
    }
    Pull(onPoint);
  }

  // What the player uses takes effect on the team.
  void ShareSkill(EdgeUnit& captain) {
    if (captain.record->buffs().buffs().empty()) return;
    for (const network::TBuff& buff : captain.record->buffs().buffs()) {
      for (Fighter& fighter : fighters) {
        if (fighter.team == TEAM_AWAY) AddBuff(room, *room.Find(fighter.unitID), buff.data_id());
      }
    }
    captain.record->mutable_buffs()->Clear();
    captain.TakeStats();
    room.UpdateUnit(captain);
  }

  void Lead(Fighter& fighter, EdgeUnit& unit) {
    constexpr float there = 0.3f;
    if (room.time < unit.restUntil) return;
    if (Distance(unit.position, fighter.post) <= there) {
      Attack(fighter, unit);
    } else if (unit.velocity == Vec2()) {
      room.WalkTo(unit, fighter.post);
    }
  }

  void Settle(Account&, network::TPlayerGame&) override {}

  void Watch(EdgePlayer& player) { player.Unit().record->set_team_tag(NEUTRAL); }

  // At the nearest foe, with the first skill that is ready.
  void Attack(Fighter& fighter, EdgeUnit& unit) {
    constexpr double flight = 0.3;  // seconds
    EdgeUnit* foe = nullptr;
    for (const Fighter& other : fighters) {
      EdgeUnit* one = room.Find(other.unitID);
      if (other.team == fighter.team || one->record->dead()) continue;
      if (!foe || Distance(one->position, unit.position) < Distance(foe->position, unit.position)) foe = one;
    }
    for (auto& [skillID, weapon] : fighter.skills) {
      const ResourceSkill* skill = ResourceSkill::Get(skillID);
      if (!foe || !skill || room.time < unit.readyAt[skillID]) continue;
      if (Distance(foe->position, unit.position) > skill->awareDistance) continue;
      Cast(room, unit, *foe, *skill);
      room.After(flight, [this, &fighter, &unit, foe, skillID, &weapon] {
        if (!IsPlaying() || foe->record->dead()) return;
        const int64_t before = foe->record->hp();
        Strike(room, unit, *foe, skillID, weapon.id() > 0 ? &weapon : nullptr);
        fighter.damage += before - foe->record->hp();
      });
      return;
    }
  }

  // Clients know by the map's buff who stands there. Nobody leaves the point but by falling, which ends all buffs.
  bool MarkOnPoint(EdgeUnit& unit) {
    if (Distance(unit.position, room.place.Entrance("Point")) > pointRadius) return false;
    auto& buffs = unit.record->buffs().buffs();
    if (std::ranges::count(buffs, int(map.conquestBuffID), &network::TBuff::data_id) == 0)
      AddBuff(room, unit, map.conquestBuffID);
    return true;
  }

  void Pull(const std::vector<Fighter*>& onPoint) {
    if (onPoint.empty() || std::ranges::count(onPoint, onPoint[0]->team, &Fighter::team) < std::ssize(onPoint)) return;
    const bool isRage = record.timer_until_at() - Utility::GetSystemTime() <= map.conquestRageTime;
    for (Fighter* holder : onPoint) {
      const ResourceUnit* kind = ResourceUnit::Get(room.Find(holder->unitID)->record->data_id());
      const float pull = (usualPull + (kind ? kind->conquestSpeed : 0)) * (isRage ? 2 : 1) * stepSeconds;
      holder->pulled += pull;
      score += holder->team == TEAM_AWAY ? pull : -pull;
    }
    const int goal = std::max(map.scoreThreshold, 1);
    Variables().set_score(std::clamp(int(score), -goal, goal));
    if (std::abs(score) >= float(goal)) End(score > 0 ? TEAM_AWAY : TEAM_HOME);
  }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    const Fighter& fighter = *std::ranges::find(fighters, dead.ID(), &Fighter::unitID);
    dead.record->set_respawn_at(uint32_t(Utility::GetSystemTime()) + getsUpAfter);
    room.UpdateUnit(dead);
    room.After(getsUpAfter, [this, &fighter] { GetUp(fighter); });
  }

  void GetUp(const Fighter& fighter) {
    EdgeUnit& unit = *room.Find(fighter.unitID);
    unit.record->set_dead(false);
    unit.record->set_respawn_at(0);
    unit.record->set_state(0);
    unit.position = unit.goal = fighter.gate;
    unit.TakeStats();
    unit.Heal();
    room.UpdateUnit(unit, true);
  }

  // --- The end

  // When nobody leads, those who have hit harder have won.
  void TimeUp() override {
    int64_t lead = Variables().score();
    for (const Fighter& fighter : fighters) {
      if (Variables().score() == 0) lead += fighter.team == TEAM_AWAY ? fighter.damage : -fighter.damage;
    }
    End(lead > 0 ? TEAM_AWAY : TEAM_HOME);
  }

  void Left(Account&) override {
    if (record.state() != RoomState::IDLE) Record(false);
  }

  void Decided() override {
    for (const Fighter& fighter : fighters) {
      network::TRoomStat& stat = *record.add_stats();
      stat.set_unit_id(fighter.unitID);
      stat.set_damage(fighter.damage);
      stat.set_score(int(fighter.pulled));
    }
    const bool hasWon = record.winner_team_tag() == TEAM_AWAY;
    room.GameOf(attacker->Player().id()).mutable_rewards()->MergeFrom(Record(hasWon));
    if (hasWon) CountWins(*attacker, map);
  }

  Gifts Record(bool hasWon) {
    return std::exchange(isRecorded, true) ? Gifts() : SettleMatch(*attacker, offence, *defender, hasWon);
  }

  // Since the match was admitted; either may be away.
  Account *attacker = nullptr, *defender = nullptr;
  std::shared_ptr<void> uses[2];
  Team chosen;  // by the ids that the client has named
  TeamItems offence;
  std::list<Fighter> fighters;
  float score = 0;  // the attacker's side is above 0
  bool isRecorded = false;
};

const ModeOf<RankedMatch> rankedMatch{RoomMode::RANK_HONOR};

}  // namespace
