// Dungeons that are played against a daily time: the `Timer` of the group's main map, and what was bought. The
// `Timer` of the map itself is the time for its boss.
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Rooms.h"
#include "rules/Bonuses.h"
#include "rules/Offers.h"
#include "server/edge/modes/Hunting.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"
#include "server/world/travel/MapInfo.h"

namespace {

// --- The time

int UsedCounter(const ResourceMap& map) { return CounterOf(ItemIDs::MAP_DAILY_PLAY_0, map.group); }

// What is bought counts for every dungeon, until the day ends.
int SecondsLeft(Account& account, const ResourceMap& map) {
  constexpr int timeItem = ItemIDs::UTILITY_ADD_TIME_LIMITED_TIMER;
  const int minutes = BoughtToday(account, timeItem, ServerDate()) * RowOf(timeItem).minutes +
                      BonusOf(account, Tag::BONUS_TIME_LIMITED_MINUTES, &ResourceItem::minutes);
  return std::max(map.GetMainMap().timer + minutes * 60 - CountedIn(Period::DAY, account, UsedCounter(map)), 0);
}

void TellTimeLeft(Account& account, const ResourceMap& map, network::TMapStub& info) {
  if (map.type == MapType::TIME_LIMITED) info.set_remained_seconds(float(SecondsLeft(account, map)));
}

class TimedRun : public HuntingRun {
 public:
  explicit TimedRun(EdgeRoom& room) : HuntingRun(room) {
    getReady = 0;
    holdsPlaces = false;  // the time that is left can be played at once
  }

 protected:
  void Admit(EdgePlayer& player) override {
    RoomRun::Admit(player);
    if (SecondsLeft(player.Me(), map) < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoPlayTime"};
  }

  void Entered(EdgePlayer& player) override {
    chargedAt = ServerSeconds();
    room.GameOf(player).set_timer_until_at(chargedAt + uint32_t(SecondsLeft(player.Me(), map)));
  }

  void Begin() override {
    SetTimer(0);
    Cleared();
  }

  // The account hears of it only now and then, since each change is pushed.
  void Step() override {
    constexpr uint32_t chargeEvery = 10;
    for (EdgePlayer* player : room.Players()) {
      const uint32_t until = chargedAt + uint32_t(SecondsLeft(player->Me(), map));
      room.GameOf(*player).set_timer_until_at(until);
      const bool isOver = ServerSeconds() >= until;
      if (isOver || ServerSeconds() >= chargedAt + chargeEvery) Charge(player->Me());
      if (!isOver) continue;
      Announce(player->Me(), "Refusal_NoPlayTime");
      return Win();
    }
  }

  void Decided() override {
    for (const Participant& one : participants) Charge(one.account);
  }
  void Left(Account& me) override {
    if (record.state() <= RoomState::PLAYING) Charge(me);
  }
  void Settle(Account&, network::TPlayerGame&) override {}
  void TimeUp() override { DismissBoss(); }
  // Who falls may go on hunting, but the boss does not wait.
  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    if (!dead.IsMonster() && bossID) TimeUp();
  }

  void CallBoss() {
    if (SpawnBoss(MonsterLevel())) SetTimer(map.timer);
  }

 private:
  void Charge(Account& me) {
    const int passed = int(ServerSeconds() - std::exchange(chargedAt, ServerSeconds()));
    CountIn(Period::DAY, me, UsedCounter(map), std::clamp(passed, 0, SecondsLeft(me, map)));
  }

  uint32_t chargedAt = 0;  // these rooms are for one
};

// --- The kinds

// `kill` counts down to the boss.
class BossHunt final : public TimedRun {
  using TimedRun::TimedRun;

  void Begin() override {
    CountFrom(map.timeLimitedUnitDeadThreshold);
    TimedRun::Begin();
  }

  void Defeated(EdgeUnit& dead, EdgePlayer* by) override {
    TimedRun::Defeated(dead, by);
    if (dead.ID() == bossID) {
      PayOut();
      return TimeUp();
    }
    const bool counts = dead.IsMonster() && left > 0;
    CountFrom(left - counts);
    if (counts && left == 0) CallBoss();
  }

  void TimeUp() override {
    CountFrom(map.timeLimitedUnitDeadThreshold);
    DismissBoss();
  }

  void CountFrom(int kills) { Variables().set_kill(left = kills); }

  int left = 0;
};

// Each full score pays and, unless the player has locked the level, leads to stronger monsters that pay more.
class LevelHunt final : public TimedRun {
 public:
  explicit LevelHunt(EdgeRoom& room) : TimedRun(room) { Variables().set_level(1); }

 private:
  void Open(const network::CreateRoom& request) override { Variables().set_level(std::max(request.level(), 1)); }

  void Admit(EdgePlayer& player) override {
    TimedRun::Admit(player);
    auto allows = [&](const ResourceAchievement* goal) {
      return goal->param1 == map.id && goal->param2 >= Variables().level() && HasAchieved(player.Me(), goal->id);
    };
    auto& goals = ResourceManager::Get().GetAchievementsByTag(Tag::ACH_TIME_LIMITED_WORLD_LEVEL);
    if (Variables().level() > 1 && std::ranges::none_of(goals, allows)) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_MapLocked"};
    }
  }

  int MonsterLevel() override { return map.fieldLevel + 3 * (Variables().level() - 1); }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    const int level = Variables().level(), steps = map.requiredScore.Count();
    if (!dead.IsMonster() || !FillsStep(std::min(level, steps))) return;
    PayOut(level);
    if (IsLevelLocked(record) || level > steps) return;
    Variables().set_level(level + 1);
    for (EdgePlayer* player : room.Players()) {
      ReachInDeed(player->Me(), {Tag::ACH_TIME_LIMITED_WORLD_LEVEL, map.id, level + 1});
    }
  }
};

// Kills crack the mirror, its keeper comes out of it, and who defeats that may hunt in the real world for a while.
class MirrorWorld final : public TimedRun {
 public:
  explicit MirrorWorld(EdgeRoom& room) : TimedRun(room) { Variables().set_stage(cracking); }

 private:
  static constexpr int cracking = 1, keeper = 2, real = 3;  // stages
  static constexpr int killsToPay = 6;

  void Defeated(EdgeUnit& dead, EdgePlayer* by) override {
    TimedRun::Defeated(dead, by);
    if (!dead.IsMonster()) return;
    if (dead.ID() == bossID) {
      PayOut();
      DismissBoss();
      Variables().set_stage(real);
      SetTimer(map.timer / 2.0);
    } else if (Variables().stage() == real) {
      if (Variables().kill() % killsToPay == 0) PayOut();
    } else if (Variables().stage() == cracking && FillsStep(1)) {
      Variables().set_score(map.requiredScore.Get(1));
      Variables().set_stage(keeper);
      CallBoss();
    }
  }

  void TimeUp() override {
    Variables().set_stage(cracking);
    Variables().set_score(0);
    DismissBoss();
  }
};

const ModeOf<BossHunt> bossHunt{RoomMode::TIME_LIMITED};
const ModeOf<LevelHunt> levelHunt{RoomMode::TIME_LIMITED_WORLD};
const ModeOf<MirrorWorld> mirrorWorld{RoomMode::TIME_LIMITED_REALM};
const MapInfoSource timeLeft{TellTimeLeft};
const RulesByKind rules{{ItemIDs::UTILITY_ADD_TIME_LIMITED_TIMER, PayForPurchase}};

}  // namespace
