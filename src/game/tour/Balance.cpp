#include "game/tour/Balance.h"

#include <fmt/format.h>

#include <fstream>

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "engine/frame/DeviceClock.h"
#include "game/tour/Raids.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

namespace {

constexpr double minute = 60;
constexpr const char* table = "docs/balance.md";
constexpr const char* head =
    R"(# Balance

What becomes of a plain player of the level that a place is meant for: one who has trained with what the way there pays,
and wears nothing worth mentioning. Gear, pets and friends make all of it easier. Who watches leaves everything to the
automatic mode; who plays steps out of marked ground and presses skills on the way. On a hunting field the health is the
least of a minute, on average; in a boss's room it is what is left at the end.

`./play balance` fights all of these and writes this table; a test fights some of them.

| map | | level | watching | health | boss | playing | health | boss |
|---|---|--:|---|--:|--:|---|--:|--:|
)";

int LevelOf(const ResourceMap& map) { return std::max(map.recommendedLevel, map.fieldLevel); }

int HealthLeft() {
  const network::TUnit& me = MyPlayerUnit::Get()->TUnit();
  return int(100 * Ratio(double(me.hp()), double(me.max_hp())));
}

void Open(const ResourceMap& map) {
  for (const ResourceMap* one : {&map.GetMainMap(), &map}) {
    for (int id : one->achievementIDs) AchievementOf(MyAccount(), id).set_state(GoalState::COMPLETED);
  }
  if (map.world > 0) RecordOf(MyAccount(), ItemIDs::WORLD_UNLOCK_0 + map.world).set_param1(NumberOf(Period::WEEK));
  MyAccount().Tell();
  Pass(0.5);
}

Fought HuntOn(Fighter fighter) {
  constexpr int minutes = 3;
  Fought hunt{.hasWon = true};
  for (int i = 0; i < minutes && hunt.hasWon; i++) {
    int least = 100;
    const double end = DeviceTime() + minute;
    auto isOver = [&] {
      least = std::min(least, HealthLeft());
      return least == 0 || DeviceTime() >= end;
    };
    Fight("the end of a minute", isOver, 2 * minute, fighter);
    hunt.hasWon = least > 0;
    hunt.health += least / minutes;
    hunt.seconds += minute;
  }
  return hunt;
}

Fought FightBoss(Fighter fighter) {
  MyServerRoom().run->Start();
  WaitForState(RoomState::PLAYING);
  Fought fight{};
  EdgeRoom& room = MyServerRoom();
  double all = 0;  // of the boss's health, in all its lives
  auto isOver = [&] {
    if (Room::Get()->State() > RoomState::PLAYING) return true;
    fight.health = HealthLeft();
    if (const EdgeUnit* boss = room.Find(room.run->bossID)) {
      const double left = double(boss->record->hp() + boss->record->extra_hp() * boss->record->max_hp());
      all = std::max(all, left);
      fight.dealt = int(100 * (1 - Ratio(left, all)));
    }
    return false;
  };
  Fight("the end of the fight", isOver, 5 * minute, fighter);
  fight.hasWon = room.run->HasWon();
  fight.seconds = room.record->elapsed_time();
  if (fight.hasWon) fight.dealt = 100;
  if (MyPlayerUnit::Get()->IsDead()) fight.health = 0;
  return fight;
}

std::string Cells(const ResourceMap& map, const Fought& fought) {
  if (map.IsHuntable()) return fmt::format("{} | {} % | |", fought.hasWon ? "lives" : "falls", fought.health);
  return fmt::format("{} in {:.0f} s | {} % | {} % |", fought.hasWon ? "wins" : "loses", fought.seconds, fought.health,
                     fought.dealt);
}

}  // namespace

// Those that are open to a single player without the levels beyond the highest. Each session reads the tables anew, so
// they go by their ids.
std::vector<int> BalancedMaps() {
  std::vector<const ResourceMap*> maps = ResourceManager::Get().GetMaps();
  std::erase_if(maps, [](const ResourceMap* map) {
    const bool isField = map->type == MapType::DUNGEON && map->monsterID.Has();
    const bool isBoss = (map->type == MapType::RAID_GOD || map->type == MapType::MISSION) && map->bossID > 0;
    return !(isField || isBoss) || map->recommendedLevel < 1 || map->worldLevel > 0 || !IsOpenNow(*map);
  });
  auto order = [](const ResourceMap* map) {
    return std::tuple(!map->IsHuntable(), map->maxPlayers > 1, LevelOf(*map));
  };
  std::ranges::stable_sort(maps, {}, order);
  std::vector<int> ids;
  for (const ResourceMap* map : maps) ids.push_back(map->id);
  return ids;
}

Fought FightOn(int mapID, Fighter fighter) {
  Session game({.as = "beginner"});
  const ResourceMap& map = *ResourceMap::Get(mapID);
  GrowUpTo(MyAccount(), LevelOf(map));
  Open(map);
  GoTo(mapID);
  return map.IsHuntable() ? HuntOn(fighter) : FightBoss(fighter);
}

std::string Imbalance(int mapID, const Fought& watching, const Fought& playing) {
  const ResourceMap& map = *ResourceMap::Get(mapID);
  if (map.IsHuntable()) {
    if (!watching.hasWon || watching.health < 35) return "nobody can be left alone there";
    return watching.health > 95 ? "nobody is in danger" : "";
  }
  if (watching.hasWon) return "it wins itself";
  if (map.maxPlayers > 1) return playing.hasWon ? "it needs no friends" : "";
  if (!playing.hasWon) return "it cannot be won";
  return playing.seconds < 30 || playing.seconds > 60 ? "it does not take 30 to 60 s" : "";
}

int WriteBalance() {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::vector<int> maps = [] { return Session(), BalancedMaps(); }();
  std::string text = head;
  bool isBalanced = true;
  for (int id : maps) {
    const Fought watching = FightOn(id, Fighter::Watches), playing = FightOn(id, Fighter::PlaysWell);
    const ResourceMap& map = *ResourceMap::Get(id);
    const std::string step = map.difficulty.empty() ? "" : ", " + std::string(map.difficulty);
    const std::string row = fmt::format("| {} | {}{} | {} | {} {}\n", id, std::string(map.name), step, LevelOf(map),
                                        Cells(map, watching), Cells(map, playing));
    const std::string problem = Imbalance(id, watching, playing);
    fmt::print("{}{}", row, problem.empty() ? "" : "  ^ " + problem + "\n");
    isBalanced &= problem.empty();
    text += row;
  }
  std::ofstream(table) << text;
  return isBalanced ? 0 : 1;
}
