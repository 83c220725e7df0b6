/*
 * Fights each bout, a map or a tower's floor at some level, and judges by the outcome whether the
 * place suits those who are meant to go there. Bouts and Evening choose what is fought. PlayWell
 * and Watch have a bout fought three times, each in a Session of its own: Arrive raises the
 * player, opens the map and enters it, then a hunt, a boss fight or a duel fills a Fought.
 * Imbalance compares the two outcomes and names the first thing that is wrong. The steps in
 * between work on the account, unit and room of the current Session, so one must exist, and
 * raising, opening and entering must keep that order.
 */
#include "game/tour/Balance.h"

#include <fmt/chrono.h>

#include <algorithm>

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/frame/DeviceClock.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Fighter.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Raids.h"
#include "net/Client.h"
#include "net/messages/clans.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Parameters.h"
#include "prefs/GameSettings.h"
#include "rules/Maps.h"
#include "rules/Modes.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Wayfarer.h"
#include "server/edge/RoomRun.h"
#include "server/edge/modes/Tower.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"
#include "server/model/Seasons.h"
#include "server/model/Variables.h"
#include "server/world/clan/Clans.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

constexpr double minute = 60;

// In the table's order. What is left out has nobody to defeat: duels, the training ground, the stair without an end,
// and the boss of all worlds, who is not meant to fall.
struct Kind {
  MapType type;
  const char* heading;
  bool needsFriends = false;
};
// Bouts sorts by the position in this array, and the table starts a part wherever the heading
// changes, so kinds with the same heading have to stand side by side. RAID_GOD is here twice, told
// apart by needsFriends.
constexpr Kind kinds[] = {{MapType::DUNGEON, fieldsHeading},
                          {MapType::RAID_GOD, "Raids"},
                          {MapType::EVENT_WAVE, "Raids"},
                          {MapType::RAID_GOD, "Raids that need friends, tried alone", true},
                          {MapType::MISSION, "Missions"},
                          {MapType::MISSION_WITH_SCENE, "Missions"},
                          {MapType::MOONLIGHT, "The tower, by floors"},
                          {MapType::TIME_LIMITED, "Timed dungeons"},
                          {MapType::TIME_LIMITED_REALM, "Timed dungeons"},
                          {MapType::RANK_CONQUER, "Conquests"},
                          {MapType::CHAOS, "Abysses"},
                          {MapType::CLAN, "Clan dungeons"},
                          {MapType::FALLEN, "The altar"},
                          {MapType::REALM, "The realm"}};

// A raid for more than one player goes to the entry with needsFriends; for other types the number
// of players makes no difference. The pointer leads into kinds itself, so it stays valid and can
// be compared for order.
const Kind* KindOf(const ResourceMap& map) {  // null when it is left out
  const bool needsFriends = map.type == MapType::RAID_GOD && map.maxPlayers > 1;
  auto fits = [&](const Kind& kind) { return kind.type == map.type && kind.needsFriends == needsFriends; };
  const Kind* kind = std::ranges::find_if(kinds, fits);
  return kind == std::end(kinds) ? nullptr : kind;
}

// Floor 1 lies at fieldLevel + 3, and each further floor adds levelsAFloor. Without a floor the
// highest of the map's three levels counts, so one left at 0 does no harm. If all are 0 the result
// is 0, which the other LevelOf takes as "has none".
int LevelOf(const ResourceMap& map, int floor = 0) {
  constexpr int above = 3;  // as units' rows have it
  if (floor > 0) return map.fieldLevel + (floor - 1) * levelsAFloor + above;
  return std::max({map.recommendedLevel, map.fieldLevel, map.level});
}

int HealthLeft() {
  const network::TUnit& me = MyPlayerUnit::Get()->TUnit();
  // Cut down to whole percents: 5 of 1000 gives 0, and HuntOn takes 0 for a defeat.
  return int(100 * Ratio(double(me.hp()), double(me.max_hp())));
}

// --- The way there

void JoinClanFor(const ResourceMap& map) {
  const KeptClan& clan = FoundClan(MyAccount(), {});
  // A variable of 0 or less means that there is nothing to set.
  auto count = [&](int variable, int value) {
    if (variable > 0) SetVariable(MyAccount().accounts, clan.record().id(), variable, value);
  };
  // The maps under this one count as cleared, by way of their variables. The map's own conditions
  // are set after them, so these win if both name the same variable.
  for (const ResourceMap* child : ResourceManager::Get().GetMapsByParent(map.id)) {
    count(child->clanvarID, child->clanvarClearAmount);
  }
  for (const ResourceMap::Clanvar& needed : map.clientClanvar) count(needed.key, needed.value);
  if (map.clanTicket > 0) Give(map.clanTicket, 1);
}

void FillAltarOf(const ResourceMap& map) {
  constexpr double untilOpen = 32;
  const auto fields = GetFields();
  // The first field of the same world serves for the count, so that world must have one. All the
  // defeats needed are counted in one go.
  const int field = (*std::ranges::find(fields, map.world, &ResourceMap::world))->id;
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 0, map.scoreThreshold, field});
  Pass(untilOpen);
}

// Fulfils on the account what the map asks for, so that Enter finds it open. It has to run once
// the player has his level and before he sets off.
void Open(const ResourceMap& map, int floor) {
  for (const ResourceMap* one : {&map.GetMainMap(), &map}) {
    for (int id : one->achievementIDs) AchievementOf(MyAccount(), id).set_state(GoalState::COMPLETED);
  }
  // This comes after the goals have been completed: a mission that is also among the
  // achievementIDs starts afresh all the same.
  if (const ResourceAchievement* mission = ResourceAchievement::Get(map.missionAchievementID)) {
    RestartGoal(MyAccount(), *mission);
    for (int part : mission->subIDs) RestartGoal(MyAccount(), *ResourceAchievement::Get(part));
  }
  HelpLampMaker(MyAccount());
  if (map.world > 0)
    CounterPeriod.Set(RecordOf(MyAccount(), ItemIDs::WORLD_UNLOCK_0 + map.world), NumberOf(Period::WEEK));
  // Enough for two entries: where 3 tickets are required, 6 are given. Hunting fields get none.
  if (map.ticket > 0 && map.type != MapType::DUNGEON) Give(map.ticket, 2 * map.requiredTicketCnt);
  // To stand before floor 5, four must have been climbed. The record goes by the id of the tower's
  // ticket.
  if (floor > 0) FloorsClimbed.Set(RecordOf(MyAccount(), map.ticket), floor - 1);
  if (map.type == MapType::CLAN) JoinClanFor(map);
  // What was changed above is told and awaited here, before the altar is filled or the player
  // leaves.
  MyAccount().Tell();
  AwaitNews();
  if (map.type == MapType::FALLEN) FillAltarOf(map);
  if (map.type == MapType::RANK_CONQUER) {
    SetScore(MyAccount(), RankingIDs::RANK_CONQUER, map.GetMainMap().requiredRankingScore);
  }
}

// Without a floor or a clan ticket the ordinary way will do. Otherwise a room is made, whose wave
// counts from one: a floor in the third place of map.waves is wave 3, and a clan dungeon begins
// with wave 1.
void Enter(const ResourceMap& map, int floor) {
  if (floor == 0 && map.clanTicket == 0) return GoTo(map.id);
  QuickMove::CreateRoom(map, {.wave = floor > 0 ? int(FindFloor(map, floor) - &map.waves[0]) + 1 : 1});
  ArrivesIn(map.id);
}

// --- The fight

// On the part of a phone's screen that panels, buttons and thumbs leave free
int CountInView() {
  constexpr Rect freeMiddle{-540, -290, 1080, 1010};
  const MyPlayerUnit& me = *MyPlayerUnit::Get();
  // The monsters come from the server's room, but their places from the client, since the screen
  // is what matters. One that the client does not know yet is not counted.
  return int(std::ranges::count_if(MyServerRoom().Monsters(), [&](const EdgeUnit* monster) {
    const MovableUnit* seen = GameContainer::Get()->GetUnitByID(monster->ID());
    return seen && !seen->IsAllyWith(&me) && freeMiddle.Contains(ToCanvas(seen->Center()));
  }));
}

// Hunts for three minutes, or until the player falls, and takes the least health of each minute.
// Leasts of 70, 60 and 80 make a health of 70. Minutes after a fall count as 0: 70 in the first
// and a fall in the second give 70 / 3, so 23.
Fought HuntOn(Fighter fighter) {
  constexpr int minutes = 3, many = 3;
  constexpr float screen = 14;
  // Won until proven otherwise, as the loop runs only while this holds.
  Fought hunt{.hasWon = true};
  int sum = 0, looks = 0, lively = 0;
  const double begun = DeviceTime();
  Vec2 place = MyPlayerUnit::Get()->position;
  float way = 0;
  for (int i = 0; i < minutes && hunt.hasWon; i++) {
    int least = 100;
    const double end = DeviceTime() + minute;
    // Does the measuring as well as the asking, so it has to be called often: the least health and
    // the way walked are gathered from call to call.
    auto isOver = [&] {
      least = std::min(least, HealthLeft());
      // Adding up the small steps gives the way really walked, where the distance from the start
      // would be near nothing for somebody who goes in circles.
      const Vec2 before = std::exchange(place, MyPlayerUnit::Get()->position);
      way += Distance(before, place);
      // One look a second, however often this is called: the first at once, the next when a full
      // second has gone by. So lively is a share of seconds and not of calls.
      if (DeviceTime() >= begun + looks) {
        looks++;
        lively += CountInView() >= many;
      }
      return least == 0 || DeviceTime() >= end;
    };
    Fight("the end of a minute", isOver, 2 * minute, fighter);
    hunt.hasWon = least > 0;
    sum += least;
    hunt.seconds += minute;
  }
  hunt.health = sum / minutes;
  hunt.lively = 100 * lively / looks;
  // Brought to one minute and to screens 14 wide: a way of 126 in 180 seconds is 42 a minute, or 3
  // screens.
  hunt.walked = int(std::lround(Ratio(way * float(minute), float(hunt.seconds) * screen)));
  return hunt;
}

// Where a scene comes first, the fight begins when it has been read.
void Begin(RoomRun& run) {
  constexpr const char* next = "Popup_Dialog2/Next";
  const ResourceMap& map = *GameContainer::Get()->resMap;
  // With a scene for the idle room the run is not started here; the dialog is tapped through
  // instead, until the room is playing.
  if (!map.scenes.Find(RoomState::IDLE)) run.Start();
  // The condition itself taps Next whenever the dialog is shown, so waiting is what moves the
  // scene on. The room is checked for null before its state is read.
  auto isPlaying = [] {
    if (CountShown(next) > 0) TapOn(next);
    return Room::Get() && Room::Get()->State() == RoomState::PLAYING;
  };
  WaitFor("the fight", isPlaying, minute);
}

// Who is sent to town or lets the boss get away has lost as well.
Fought FightBoss(Fighter fighter) {
  EdgeRoom& room = MyServerRoom();
  RoomRun& run = *room.run;
  Begin(run);
  Fought fight{};
  int64_t bossID = 0;
  double begun = DeviceTime(), all = 0;  // of the boss's health, in all its lives
  auto isOver = [&] {
    // Once the room is past PLAYING nothing is read any more, so health and dealt keep their
    // values from the last call during the fight.
    if (Room::Get()->State() > RoomState::PLAYING) return true;
    fight.health = HealthLeft();
    // The clock starts again when the first boss appears, so the way to him does not count. While
    // run.bossID is 0 the old id is kept; a boss who is replaced by another is followed without a
    // new start.
    if (run.bossID != 0 && std::exchange(bossID, run.bossID) == 0) begun = DeviceTime();
    if (const EdgeUnit* boss = room.Find(bossID)) {
      // Each further life counts as a full bar. With a maximum of 1000 and two extra lives, all is
      // 3000; when 500 and one extra life are left, 1500 remain and dealt is 50.
      const double left = double(boss->record->hp() + boss->record->extra_hp() * boss->record->max_hp());
      all = std::max(all, left);
      fight.dealt = int(100 * (1 - Ratio(left, all)));
    }
    // The ids differ when a boss has been there and run.bossID is back at 0. Falling ends the
    // fight only where one wakes in town; elsewhere it goes on.
    return bossID != run.bossID || (fight.health == 0 && run.wakesInTown);
  };
  Fight("the end of the fight", isOver, 10 * minute, fighter);
  fight.seconds = DeviceTime() - begun;
  fight.hasWon = run.HasWon() || fight.dealt == 100;
  // The last blow may fall after the last reading, so a win counts as the whole boss. Without a
  // boss dealt stays at -1, by which Imbalance knows that there was none.
  if (fight.hasWon && bossID != 0) fight.dealt = 100;
  // For the same reason a death in the last moment has to be entered here.
  if (MyPlayerUnit::Get()->IsDead()) fight.health = 0;
  return fight;
}

// With the resident who comes to the yard
Fought FightDuel(Fighter fighter) {
  const EdgeRoom& room = MyServerRoom();
  // The first in the room who is not played. The wait below must come before the result is used,
  // as there may be nobody yet.
  auto rival = [&] { return std::ranges::find_if_not(room.Players(), &EdgePlayer::IsPlayed); };
  WaitFor("company", [&] { return rival() != room.Players().end(); });
  const EdgeUnit& foe = (*rival())->Unit();
  EdgeClient::Get().SendPacket(About<network::InviteMakgora>((*rival())->Me().Player().id()));
  WaitForState(RoomState::PLAYING);
  const double begun = DeviceTime();
  Fought duel{};
  auto isOver = [&] {
    // As with a boss, the values stay as last read in play; who has won is taken from the room's
    // record afterwards.
    if (Room::Get()->State() > RoomState::PLAYING) return true;
    duel.health = HealthLeft();
    duel.dealt = int(100 * (1 - Ratio(double(foe.record->hp()), double(foe.record->max_hp()))));
    return false;
  };
  Fight("the end of the duel", isOver, 2 * minute, fighter);
  duel.seconds = DeviceTime() - begun;
  duel.hasWon = room.run->record.winner_team_tag() == Constants::TeamTag::TEAM_AWAY;  // who has challenged
  return duel;
}

void AwaitResidents() {
  const EdgeRoom& room = MyServerRoom();
  // Waits for a full room and does not look at bout.residents: with maxPlayers at 4 there have to
  // be four, the player among them.
  WaitFor("company", [&] { return std::ssize(room.Players()) == room.place.maxPlayers; });
}

// Every fight has a Session of its own, so neither goods nor progress pass from one to the next.
// The settings and the residents on the fields are fixed before Arrive, so that they hold from the
// first moment.
Fought FightOnce(const Bout& bout, Fighter fighter, bool keepsDistance, int luck) {
  Session game({.as = "beginner", .at = bout.day, .seed = luck, .residents = bout.residents});
  gameSettings.advancedAuto.Set(keepsDistance);
  const bool isHunt = ResourceMap::Get(bout.mapID)->type == MapType::DUNGEON;
  if (isHunt) TheServers().options.residentsOut = usualCompany;
  Arrive(bout);
  if (bout.residents > 0) AwaitResidents();
  if (bout.mapID == duelYard) return FightDuel(fighter);
  return isHunt ? HuntOn(fighter) : FightBoss(fighter);
}

// Winning counts first, then the damage, then the health; time does not count. On hunting fields
// dealt is always -1, so health decides between two of the same outcome.
auto SuccessOf(const Fought& fought) { return std::tuple(fought.hasWon, fought.dealt, fought.health); }

// The middle one of three, each with luck of its own
Fought FightOn(const Bout& bout, Fighter fighter, bool keepsDistance = false) {
  // The seeds are 1, 2 and 3 each time. Of a loss, a win with 30 left and a win with 70 left, the
  // sorted middle is the win with 30, so one stroke of luck does not decide the row.
  Fought fights[3];
  for (int i = 0; i < 3; i++) fights[i] = FightOnce(bout, fighter, keepsDistance, i + 1);
  std::ranges::sort(fights, {}, SuccessOf);
  return fights[1];
}

// --- The table's rows

// The first Wednesday in its season, and on which it is among the conquests of the week, if it is one
std::string DayFor(const ResourceMap& map) {
  // Goes on from the server's date in whole weeks, so the weekday stays the same. The map must be
  // on in some week to come, and a conquest also drawn in it, since only that ends the loop.
  DateTime day = ServerDate();
  auto isDrawn = [&] {
    return std::ranges::any_of(GetConquestMaps(day),
                               [&](auto& grade) { return std::ranges::count(grade, &map.GetMainMap()) > 0; });
  };
  const int mainID = map.GetMainMap().id;
  while ((map.type == MapType::RANK_CONQUER && !isDrawn()) || !IsOn(mainID, day)) day += std::chrono::days(7);
  return fmt::format("{:%F}", std::chrono::floor<std::chrono::seconds>(day));
}

bool IsBalanced(const ResourceMap& map) {
  // There must be something to defeat: a boss or monsters.
  const bool isPlayed = map.bossID > 0 || map.monsterID.Has();
  return isPlayed && map.mode > 0 && map.worldLevel + map.realmLevel == 0 && KindOf(map) && IsOpenNow(map);
}

}  // namespace

// Without those for levels beyond the highest. Each session reads the tables anew, so they go by their ids.
std::vector<Bout> Bouts() {
  std::vector<const ResourceMap*> maps = ResourceManager::Get().Maps();
  std::erase_if(maps, [](const ResourceMap* map) { return !IsBalanced(*map); });
  // The pointers lead into kinds, so comparing them gives the table's order; within a kind the
  // level decides. Being stable, the sort leaves maps of the same level in the order they had.
  std::ranges::stable_sort(maps, {}, [](const ResourceMap* map) { return std::pair(KindOf(*map), LevelOf(*map)); });
  std::vector<Bout> bouts, inCompany;
  for (const ResourceMap* map : maps) {
    if (map->type != MapType::MOONLIGHT) bouts.push_back({map->id, 0, DayFor(*map)});
    // A raid for four is fought twice: alone, and in company with residents set to 4. The second
    // kind is gathered apart and added at the end, so that its heading comes only once.
    if (KindOf(*map)->needsFriends) inCompany.push_back({map->id, 0, DayFor(*map), map->maxPlayers});
    for (const ResourceMap::Wave& floor : map->waves) {
      // Of a tower only the first floor and those with a boss are fought; the tower as a whole
      // gets no row.
      if (map->type == MapType::MOONLIGHT && (floor.boss || floor.floor == 1)) {
        bouts.push_back({map->id, floor.floor, DayFor(*map)});
      }
    }
  }
  std::ranges::copy(inCompany, std::back_inserter(bouts));
  return bouts;
}

std::vector<Bout> Evening() {
  constexpr int highestLevel = 60, below = 15;
  std::vector<Bout> bouts = Bouts();
  // Keeps what is meant for settlers from level 45 up (60 - 15), and leaves out raids for friends
  // that are tried alone.
  std::erase_if(bouts, [](const Bout& bout) {
    const bool isAlone = KindOf(*ResourceMap::Get(bout.mapID))->needsFriends && bout.residents == 0;
    return HeroOf(bout) != Hero::SETTLED || LevelOf(bout) < highestLevel - below || isAlone;
  });
  // Added after the sifting, which it would not survive: its level is 0 until the loop below sets
  // it.
  bouts.push_back({duelYard});
  for (Bout& bout : bouts) {
    // Set here, since Arrive would otherwise take the hero and the level that the map is meant
    // for. The level also puts the row under the evening's heading.
    bout.hero = Hero::SETTLED;
    bout.level = highestLevel;
  }
  return bouts;
}

void BecomeHero(Hero hero, int level) {
  switch (hero) {
    case Hero::PLAIN:
      return GrowUpTo(MyAccount(), level);
    case Hero::NEWCOMER:
      // Goes the same way as the wayfarer, but keeps his rubies.
      return WalkUpTo(TheServers(), MyAccount(), level, Rubies::KEPT);
    case Hero::WAYFARER:
      return WalkUpTo(TheServers(), MyAccount(), level);
    case Hero::SETTLED:
      return SettleAt(TheServers(), MyAccount(), level);
  }
}

void Arrive(const Bout& bout) {
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  // A hero or level given in the bout comes before those of the map.
  BecomeHero(bout.hero.value_or(HeroOf(bout)), bout.level > 0 ? bout.level : LevelOf(bout));
  Open(map, bout.floor);
  Enter(map, bout.floor);
}

Fought PlayWell(const Bout& bout) { return FightOn(bout, Fighter::PlaysWell); }

// Tries the second mode only when the first has lost, so a bout costs three fights or six. If both
// do equally well, the first one stands.
Fought Watch(const Bout& bout) {
  const Fought near = FightOn(bout, Fighter::Watches);
  if (near.hasWon) return near;
  const Fought far = FightOn(bout, Fighter::Watches, true);
  return SuccessOf(far) > SuccessOf(near) ? far : near;
}

std::string Imbalance(const Bout& bout, const Fought& watching, const Fought& playing) {
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  // A good duel lasts at least 15 seconds and leaves the watcher no more than 90 percent.
  if (map.id == duelYard) return watching.seconds < 15 || watching.health > 90 ? "the first throws decide it" : "";
  if (map.type == MapType::DUNGEON) {
    if (!watching.hasWon || watching.health < 55) return "nobody can be left alone there";
    // The poorer of the two counts, so both the watcher and the player need 80 percent of lively
    // seconds.
    if (std::min(watching.lively, playing.lively) < 80) return "one sees too few monsters";
    // Together with the 55 above this gives the range: a least health of 55 to 80 is right, and up
    // to 90 below level 5.
    const int most = LevelOf(bout) < 5 ? 90 : 80;  // newcomers are spared
    return watching.health > most ? "nobody is in danger" : "";
  }
  const bool hasBoss = playing.dealt >= 0;  // else there is nothing to step out of
  constexpr int unharmed = 50, early = 45;  // who wins with less health, or in the last seconds, has held his breath
  // Winning with 60 percent left after 40 seconds is too easy; the same after 50 seconds is not.
  if (hasBoss && watching.hasWon && watching.health >= unharmed && watching.seconds < early) return "it wins itself";
  // Here a defeat is what is wanted, so this has to stand before the line that complains of one.
  if (KindOf(map)->needsFriends && bout.residents == 0) return playing.hasWon ? "it needs no friends" : "";
  if (!playing.hasWon) return "it cannot be won";
  // Exactly 20 and exactly 60 seconds are still right. With residents the time is not judged.
  return hasBoss && bout.residents == 0 && (playing.seconds < 20 || playing.seconds > 60)
             ? "it does not take 20 to 60 s"
             : "";
}

// An evening's bout has the same key as the ordinary one on that map, as neither hero nor level is
// part of it. The plus keeps a raid with residents apart from the same raid alone.
std::string KeyOf(const Bout& bout) {
  return std::to_string(bout.mapID) + (bout.floor > 0 ? "/" + std::to_string(bout.floor) : "") +
         (bout.residents > 0 ? "+" : "");
}

// Goes by the map's own level where it has one, even if the bout is fought at another.
Hero HeroOf(const Bout& bout) { return MeantFor(*ResourceMap::Get(bout.mapID), LevelOf(bout)); }
int LevelOf(const Bout& bout) {
  const int own = LevelOf(*ResourceMap::Get(bout.mapID), bout.floor);
  return own > 0 ? own : bout.level;  // the yard has none
}
const char* HeadingOf(const Bout& bout) {
  // Asked first, so that raids of the evening stay with the evening, and the yard never gets as
  // far as KindOf, which has no entry for duels.
  if (bout.level > 0) return "An evening at level 60";
  return bout.residents > 0 ? "Raids that need friends, with residents"
                            : KindOf(*ResourceMap::Get(bout.mapID))->heading;
}
