/*
 * Finds out what an hour of each pastime brings by playing it against the servers. The list is
 * made first, for a level: the rooms and fields that suit it, then errands, the chest and the
 * games of events. Each entry holds a function that opens a session of its own, plays, and takes
 * the difference between what the account had before and after. That difference is scaled to an
 * hour, or to what a day allows where a place has a limit.
 */
#include "game/tour/Hours.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <map>

#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/frame/DeviceClock.h"
#include "game/autoplay/Fighter.h"
#include "game/tour/EventSteps.h"
#include "game/tour/Raids.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dispatches.h"
#include "rules/Games.h"
#include "rules/ItemParams.h"
#include "rules/Maps.h"
#include "rules/PetNumbers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Scores.h"
#include "server/model/Seasons.h"
#include "shell/player/MyPlayer.h"
#include "world/Room.h"

namespace {

constexpr double minutesOfHour = 60;

const ResourceManager& Tables() { return ResourceManager::Get(); }

// --- Counting

int64_t kills = 0;
// The count belongs to the program and not to an account, and is never set back, so only the
// difference between two readings means anything.
const DeedListeners listeners{{Tag::ACH_DEFEAT_MONSTER, [](Account&, const Deed& deed) { kills += deed.count; }}};

// Reads what is owned at this moment, so whatever is spent in between lowers the gain. An account
// without a score for experience counts as 0.
Hour Now() {
  return {.coins = double(Owned(ItemIDs::COIN)),
          .rubies = double(Owned(ItemIDs::RUBY)),
          .experience = double(ScoreOf(MyAccount(), RankingIDs::PLAYER_EXP).value_or(0)),
          .kills = double(kills)};
}

// The words in often pass through unchanged; only the numbers are multiplied.
Hour operator*(double times, const Hour& hour) {
  return {times * hour.coins, times * hour.rubies, times * hour.experience, times * hour.kills, hour.often};
}
// Keeps the words of the first hour and drops those of the second.
Hour operator+(const Hour& a, const Hour& b) {
  return {a.coins + b.coins, a.rubies + b.rubies, a.experience + b.experience, a.kills + b.kills, a.often};
}

// Only what happens inside play is counted. Preparations such as gifts and growth have to be done
// before the call, or they would show up as earnings.
Hour GainOf(const std::function<void()>& play) {
  const Hour before = Now();
  play();
  return Now() + -1 * before;
}

// --- Places

void Come(Bout bout, int level) {
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  if (map.type == MapType::REALM) AchievementOf(MyAccount(), map.conquerAchievementID).set_state(GoalState::COMPLETED);
  // The bout was passed by value, so the level is changed in a copy and the caller's list stays as
  // it was.
  bout.level = level;
  Arrive(bout);
}

// For the tickets of a day; where other places give them, for one
int TimesADay(const ResourceMap& map) {
  GoTo(MapIDs::LOBBY);
  // Takes away all tickets before the day is skipped, so that those found afterwards are the day's
  // own. Three tickets at two a fight make 3 / 2 = 1 time. A place that gives none still counts as
  // one, and a price of 0 is taken as 1.
  Give(map.ticket, -Owned(map.ticket));
  SkipTime(oneDay);
  Pass(1);
  return std::max(int(Owned(map.ticket)) / std::max(int(map.requiredTicketCnt), 1), 1);
}

// Friends are taken for granted, and a scene is read.
void Begin(const ResourceMap& map) {
  constexpr const char* next = "Popup_Dialog2/Next";
  if (map.maxPlayers > 1 && Room::Get()->State() == RoomState::IDLE) MyServerRoom().run->Start();
  WaitFor("the fight", [] {
    // Runs at each look of the wait, so a scene of several lines is tapped through one by one. The
    // room is tested for null before its state is read.
    if (CountShown(next) > 0) TapOn(next);
    return Room::Get() && Room::Get()->State() == RoomState::PLAYING;
  });
}

// What pays by waves or steps, or with what its boss drops, is fought for, by somebody who cannot lose.
Hour Win() {
  EdgeRoom& room = MyServerRoom();
  const ResourceMap& map = *ResourceMap::Get(room.record->map_id());
  const bool hasSteps = map.maxWave > 1 || map.requiredScore.Count() > 1 || map.addItemGroups.empty();
  if (hasSteps) TrainFarBeyond();
  // Training may just have changed the player, who is already in the room, so the room is given
  // his present record before the fight begins.
  room.Refresh(*TheServers().rooms.FindPlayer(MyPlayer::Get()->ID()));
  Begin(map);
  return GainOf([&] {
    hasSteps ? FightToEnd() : WinRun();
    // Still within the measured part, so that rewards arriving shortly after the win are counted
    // too.
    Pass(2);
  });
}

// Where nothing is asked for it, again and again: a fight a minute. A mission's room is there for the mission, and each
// floor of a tower pays once.
Hour WinAll(const Bout& bout, int level) {
  Session game({.as = "beginner", .at = bout.day});
  Come(bout, level);
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  Hour prize = Win();
  // These are left at the prize of one win: they can't be repeated at will, and multiplying them
  // would promise too much.
  if (map.missionAchievementID != 0 || map.type == MapType::MOONLIGHT) {
    prize.often = map.type == MapType::MOONLIGHT ? "each floor once" : "with its mission";
    return prize;
  }
  if (map.ticket == 0) {
    constexpr int wins = 10;  // for the luck of one would count sixty times
    // Starts at 1, since one win is already in the prize. The way through the lobby leaves the old
    // room before each further fight. If ten wins bring 500 coins together, the hour has 60 / 10 *
    // 500 = 3,000.
    for (int i = 1; i < wins; i++) {
      GoTo(MapIDs::LOBBY);
      GoTo(map.id);
      prize = prize + Win();
    }
    return minutesOfHour / wins * prize;
  }
  // Comes after the win, because it leaves for the lobby and takes the tickets away. One prize is
  // then multiplied by the times.
  const int times = TimesADay(map);
  prize = times * prize;
  prize.often = fmt::format("{} a day", times);
  return prize;
}

// A place that lets its players in for some minutes a day
Hour PlayThrough(const Bout& bout, int level) {
  Session game({.as = "beginner", .at = bout.day});
  Come(bout, level);
  // Stops five seconds before the place's own timer would. The time runs from the arrival, so the
  // wait for the room to start is part of it. The gain is the whole of a day's visit and isn't
  // scaled to an hour.
  const double end = DeviceTime() + ResourceMap::Get(bout.mapID)->GetMainMap().timer - 5;
  Hour all = GainOf([=] {
    WaitForState(RoomState::PLAYING);
    Fight("the end of its time", [=] { return DeviceTime() >= end; }, 2 * oneHour);
  });
  all.often = "once a day";
  return all;
}

// A room that opens for each so many monsters of the fields before it. A fight takes a minute.
Hour HuntAndWin(const Bout& field, const Bout& room, int needed, int level) {
  // Hunts first, in a session that has ended before the next one opens.
  const Hour hunt = HuntFor(10, field, level);
  Session game({.as = "beginner", .at = room.day});
  Come(room, level);
  const Hour prize = Win();
  // A round is the hunt for the needed monsters and one minute of fighting. With 600 kills an
  // hour, 10 a minute, and 90 needed, it takes 9 + 1 minutes, so there are 60 * 10 / (90 + 10) = 6
  // wins. They cost 6 of the 60 minutes, which leaves 0.9 of the hunt.
  const double aMinute = hunt.kills / minutesOfHour, wins = minutesOfHour * aMinute / (needed + aMinute);
  return (1 - wins / minutesOfHour) * hunt + wins * prize;
}

// --- What goes on without the player

void ConquerUpTo(int level) {
  for (const ResourceMap* field : GetFields()) {
    if (LevelOf(Bout{field->id}) <= level && field->conquerAchievementID != 0)
      AchievementOf(MyAccount(), field->conquerAchievementID).set_state(GoalState::GOT_REWARD);
  }
  GrowUpTo(MyAccount(), level);
  // Told once, after the conquests and the growth are both in the account.
  MyAccount().Tell();
  Pass(1);
}

// The best map that is left for it
void SendOff(int petID, int slot) {
  network::TItem* pet = nullptr;
  // Points at the item in the account itself, so the closeness set below counts for the errand.
  // The gift has to yield at least one item.
  for (const network::TItem& given : Give(MyAccount(), petID)) pet = &OwnedItem(MyAccount(), given.id());
  pet->mutable_option()->mutable_pet_option()->set_closeness(RowOf(petID).maxCloseness);
  const ResourceMap* best = nullptr;
  for (const ResourceMap* map : Tables().Maps())
    if (MayPlace(MyAccount(), *pet, *map, slot) && (!best || map->conquerOrder > best->conquerOrder)) best = map;
  // With no map left for this slot the pet stays at home, and the slot adds nothing to the hour.
  if (!best) return;
  network::UseCashItem request;
  request.set_item_id(pet->id());
  request.set_param1(PetUse::JOIN_DISPATCH);
  request.set_param2(slot);
  request.set_param3(best->id);
  Ask(request);
  // A second request, as the first only assigns pet and map to the slot. This one names nothing
  // but the slot, so it must come after.
  network::StartStopPetConquers leave;
  leave.set_idx(slot);
  leave.set_start(true);
  Ask(leave);
}

Hour SendPets(int grade, int level) {
  Session game({.as = "beginner"});
  ConquerUpTo(level);
  std::vector<int> pets;
  for (const ResourceItem* pet : Tables().GetItemsByType(ItemType::PET))
    if (DoesErrands(*pet) && pet->grade == grade) pets.push_back(pet->id);
  return GainOf([&] {
    // Needs at least one pet of the grade. If there is just one kind, the remainder picks it for
    // both slots, and SendOff gives a new one each time.
    for (int slot : {0, 1}) SendOff(pets[size_t(slot) % pets.size()], slot);
    SkipTime(oneHour);
    // The pets are called back inside the measured part, so what their return pays is counted.
    // Exactly one hour was skipped, so nothing has to be scaled.
    for (int slot : {0, 1}) {
      network::StartStopPetConquers back;
      back.set_idx(slot);
      back.set_stop(true);
      Ask(back);
    }
  });
}

Hour FillChest(int level) {
  Session game({.as = "beginner"});
  ConquerUpTo(level);
  return GainOf([] {
    SkipTime(oneHour);
    OpenLink("Popup_OfflineReward");
    TapOn("GetReward");
    Pass(1);
  });
}

// --- The games of events: the stakes of a day, and whatever the tokens that they win buy at the stall

struct Game {
  const char* name;
  int eventID, stake, offer;  // the offer sells more of the stake
  void (*play)();             // with one
};

void Craft(int recipeID, int param1 = 0) {
  network::CreateItem request;
  request.set_item_data_id(recipeID);
  request.set_param1(param1);
  Ask(request);
}

void TurnACard() {
  // Tries the numbers from 1 upwards and takes the first that the rules allow for the cards turned
  // so far. It relies on there being one.
  int number = 1;
  while (
      !MayTurn(RowOf(EventIDs::smallDeck), number, uint32_t(TurnedCards(RecordOf(MyAccount(), EventIDs::smallDeck)))))
    number++;
  Craft(EventIDs::smallDeck, number);
}

void RollADie() {
  network::UseCashItem request;
  request.set_item_data_id(EventIDs::diceBoard);
  request.set_param1(EventIDs::plainDie);
  Ask(request);
}

constexpr int wheel = 2800111;
constexpr Game games[] = {
    {"The festival wheel", 2800100, EventIDs::wheelToken, 2800023, [] { Craft(wheel); }},
    {"The ghost cards", 2800500, EventIDs::cardCandle, 2800026, TurnACard},
    {"The lantern parade", EventIDs::diceBoard, EventIDs::plainDie, 2800025, RollADie},
};

// The first Wednesday on which it is played
std::string DayOf(int eventID) {
  // Steps of seven days keep the weekday, so the result is a Wednesday only if the server's date
  // is one at the start.
  DateTime day = ServerDate();
  while (!IsOn(eventID, day)) day += std::chrono::days(7);
  return fmt::format("{:%F}", std::chrono::floor<std::chrono::seconds>(day));
}

Hour Play(const Game& game, const std::string& day) {
  // Luck is evened out over forty days of stakes played in one go, and the sum is divided by forty
  // at the end.
  constexpr int days = 40;
  Session session({.as = "beginner", .at = day});
  const int aDay = StakesADay(RowOf(game.stake));
  const int price = RowOf(game.offer).materialItems[0].count;
  Give(EventIDs::festivalTag, -Owned(EventIDs::festivalTag));
  // Sets the stakes to an exact number, taking some away if the account has too many. At 5 a day
  // there are 200. The tags were emptied just before, so only those won here can buy more.
  Give(game.stake, days * aDay - Owned(game.stake));
  const Hour won = GainOf([&] {
    // Plays as long as there is a stake, and buys when there is none but the tags suffice. It ends
    // when neither is possible, so bought stakes are played as well.
    while (Owned(game.stake) > 0 || Owned(EventIDs::festivalTag) >= price) {
      const int64_t before = Owned(game.stake);
      before > 0 ? game.play() : Craft(game.offer);
      // Each round has to change the number of stakes. A refused play or purchase would otherwise
      // repeat without end.
      Expect(Owned(game.stake) != before, game.name);
    }
  });
  Hour all = 1.0 / days * won;
  all.often = fmt::format("{} a day", aDay);
  return all;
}

// --- The list

bool IsTimed(const ResourceMap& map) {
  return map.type == MapType::TIME_LIMITED || map.type == MapType::TIME_LIMITED_WORLD ||
         map.type == MapType::TIME_LIMITED_REALM;
}

std::string NameOf(const ResourceMap& map) {
  if (map.type == MapType::REALM)
    return fmt::format("{}, {}", std::string(map.GetMainMap().name), std::string(map.name));
  return std::string(map.name) + (map.difficulty.empty() ? "" : ", " + std::string(map.difficulty));
}

// Of each place the hardest of its rooms that is meant for about the level
std::vector<Bout> RoomsFor(int level) {
  constexpr int about = 3;
  std::map<std::pair<bool, int>, Bout> best;
  for (const Bout& bout : Bouts()) {
    const ResourceMap& map = *ResourceMap::Get(bout.mapID);
    const bool isField = map.type == MapType::DUNGEON || map.type == MapType::REALM;
    // At level 30 a bout of up to level 33 is let in, but the map itself may not ask for more than
    // 30.
    if (LevelOf(bout) > level + about || map.level > level || map.type == MapType::CLAN) continue;
    // A field is filed under its own ID and so keeps its own row. Other rooms are filed under
    // their main map, where the difficulties compete and the highest level stays; among equals it
    // is the first.
    auto [known, isFirst] = best.try_emplace({isField, isField ? map.id : map.GetMainMap().id}, bout);
    if (!isFirst && LevelOf(bout) > LevelOf(known->second)) known->second = bout;
  }
  std::vector<Bout> rooms;
  for (auto& [main, bout] : best) rooms.push_back(bout);
  // Stable, so that rooms of the same type keep the order of their IDs from the map.
  std::ranges::stable_sort(rooms, {}, [](const Bout& bout) { return ResourceMap::Get(bout.mapID)->type; });
  return rooms;
}

// The field whose monsters open it, and how many
std::pair<int, int> KeyTo(const ResourceMap& room) {
  // A threshold is met in the first field of the same world, which has to exist. Without a
  // threshold, a repeatable goal names the map and the number. Field 0 in the result means that no
  // monsters open the room.
  if (room.scoreThreshold > 0) {
    const auto fields = GetFields();
    return {(*std::ranges::find(fields, room.world, &ResourceMap::world))->id, room.scoreThreshold};
  }
  for (int id : room.achievementIDs) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (goal && goal->ContainsTag(Tag::REPEAT)) return {goal->currentMapID, goal->completeParam1};
  }
  return {};
}

Pastime PastimeIn(const Bout& bout, int level) {
  // The order of the tests matters: fields first, then places with a time of their own, then those
  // opened by monsters, and the rest as plain rooms. The functions hold copies, for they run after
  // this call has returned.
  const ResourceMap& map = *ResourceMap::Get(bout.mapID);
  if (map.type == MapType::DUNGEON || map.type == MapType::REALM)
    return {level, "Hunting: " + NameOf(map), [=] { return HuntFor(10, bout, level); }};
  if (IsTimed(map)) return {level, NameOf(map), [=] { return PlayThrough(bout, level); }};
  if (auto [field, needed] = KeyTo(map); field != 0) {
    const std::string name = fmt::format("Hunting: {}, and {}", NameOf(*ResourceMap::Get(field)), NameOf(map));
    return {level, name, [=, field = field, needed = needed] { return HuntAndWin({field}, bout, needed, level); }};
  }
  return {level, NameOf(map), [=] { return WinAll(bout, level); }};
}

}  // namespace

Hour HuntFor(int minutes, const Bout& field, int level) {
  Session game({.as = "beginner", .at = field.day});
  Come(field, level);
  const double end = DeviceTime() + minutes * 60;
  const Hour gain = GainOf(
      [=] { Fight("the end of the hunt", [=] { return DeviceTime() >= end; }, 2 * minutes * 60, Fighter::Watches); });
  // Ten minutes are multiplied by 6. The fight is allowed twice the planned time before it is
  // given up.
  return minutesOfHour / minutes * gain;
}

std::vector<Pastime> Pastimes(int level) {
  std::vector<Pastime> all;
  for (const Bout& bout : RoomsFor(level)) all.push_back(PastimeIn(bout, level));
  // Level 5 gives 0 + 1 and is lifted to 2, level 30 gives 3, and level 60 gives 6 and is cut to
  // 5.
  const int grade = std::clamp(level / 12 + 1, 2, 5);
  all.push_back({level, "Two pets on errands", [=] { return SendPets(grade, level); }});
  all.push_back({level, "The wayside chest", [=] { return FillChest(level); }});
  // The games last as long as the program, so a reference to them may be kept. The day is worked
  // out now, while the caller's session is open.
  for (const Game& game : games)
    all.push_back({level, game.name, [&game, day = DayOf(game.eventID)] { return Play(game, day); }});
  return all;
}
