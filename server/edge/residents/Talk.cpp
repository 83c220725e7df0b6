/*
 * Picks text keys for residents and decides who says them, when, and by which channel. NextLine
 * draws keys from one shuffled stock per kind, which all rooms share until the servers start
 * again; SayLine and SayLineTo bring such a key to the room or to one player. TalkNowAndThen is
 * for regular calls and paces a whole room through talkAt in its Locals, while GreetBack answers a
 * player after a short delay and paces itself through greetedAt.
 */
#include "server/edge/residents/Talk.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <numeric>

#include "core/RoomMode.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"
#include "server/world/social/Social.h"

namespace {

constexpr Vec2 view{4.5f, 7};  // around a player, in which a bubble over somebody can be read

// Of each kind: the numbers of the lines that are still to be said, and the last one
struct Lines {
  std::vector<int> unsaid;
  int last = 0;
};
std::map<std::string, Lines> lines;

std::string KeyOf(const std::string& kind, int number) { return fmt::format("Resident_{}_{}", kind, number); }

// Relies on WordsFor giving back the key itself where there is no text. Numbers must run from 1
// without a gap: with texts 1, 2 and 4 the count is 2, and the fourth is never said.
int CountLines(const std::string& kind) {
  int count = 0;
  while (WordsFor(nullptr, KeyOf(kind, count + 1)) != KeyOf(kind, count + 1)) count++;
  return count;
}

// Its key; empty when there is none.
std::string NextLine(const std::string& kind, SeededRandom& luck) {
  auto& [unsaid, last] = lines[kind];
  if (unsaid.empty()) {
    unsaid.resize(size_t(CountLines(kind)));
    std::iota(unsaid.begin(), unsaid.end(), 1);
    Utility::Shuffle(unsaid, [&](int n) { return luck.Next(n); });
    // Lines are taken from the back, so a fresh shuffle that ends in the line said last would
    // repeat it at once. With a single line front and back are the same, and it does repeat.
    if (!unsaid.empty() && unsaid.back() == last) std::swap(unsaid.front(), unsaid.back());
  }
  if (unsaid.empty()) return "";
  last = unsaid.back();
  unsaid.pop_back();
  return KeyOf(kind, last);
}

Resident* NearestTo(const EdgePlayer& player) {
  Resident* nearest = nullptr;
  float distance = INFINITY;
  for (const auto& one : player.room->run->locals->all) {
    if (one->room != player.room || one->unit->record->dead()) continue;
    const Vec2 way = one->unit->position - player.unit->position;
    if (std::abs(way.x) > view.x || std::abs(way.y) > view.y || way.Length() >= distance) continue;
    nearest = one.get();
    distance = way.Length();
  }
  return nearest;
}

// What there is to talk about
std::string KindFor(const EdgeRoom& room, const EdgePlayer& listener) {
  constexpr float badly = 0.4f;
  const network::TUnit& body = *listener.unit->record;
  if (room.place.mode == RoomMode::EVENT_FISH) return "Pond";
  if (!MapOf(room).IsHuntable()) return "Town";
  return float(body.hp()) < badly * float(body.max_hp()) ? "Hurt" : "Field";
}

void WriteNowAndThen(EdgeRoom& room) {
  const auto& all = room.run->locals->all;
  if (all.empty()) return;
  // A function, not a line, is handed over: a line leaves the stock only if it gets called.
  SayInSilentChannels(all.back()->Me(), [&] { return NextLine("Channel", room.luck); });
}

const OnServersStart onServersStart{[](LocalServers&) { lines.clear(); }};

}  // namespace

void SayLine(Resident& speaker, const std::string& kind, const std::string& name) {
  const std::string line = NextLine(kind, speaker.room->luck);
  if (!line.empty()) speaker.Say(line, name);
}

void SayLineTo(LocalServers& servers, Account& speaker, Account& listener, const std::string& kind) {
  const EdgePlayer *there = servers.rooms.FindPlayer(listener.Player().id()),
                   *here = servers.rooms.FindPlayer(speaker.Player().id());
  // The listener's room lends its random numbers, so a listener who is in no room gets nothing,
  // not even a letter.
  const std::string line = there ? NextLine(kind, there->room->luck) : "";
  const std::string& name = listener.Player().public_().name();
  if (line.empty()) return;
  const bool isInWriting = kind == "Letter";
  if (here && here->room == there->room && !isInWriting)
    return SayInRoom(speaker, there->room->record->id(), line, name);
  if (AreFriends(speaker, listener)) return WriteDirectly(speaker, listener, line + '\t' + name);
  if (AreClanMates(speaker, listener)) return SayInClan(speaker, line, name);
  Tell(listener, (speaker.Player().public_().name() + ": " + WordsFor(&listener, line)).c_str(), name);
}

// A level that somebody has reached is news at once.
void TalkNowAndThen(EdgeRoom& room) {
  constexpr float shortest = 100, longest = 240;  // seconds
  Locals& locals = *room.run->locals;
  WriteNowAndThen(room);
  for (EdgePlayer* player : room.Players()) {
    if (!player->IsPlayed() || !player->isWelcomed) continue;
    const int level = player->unit->record->level();
    // Stored before a speaker is looked for, so a rise with nobody near is used up and not told
    // later. A player seen for the first time has 0 here, which counts as no rise.
    const int before = std::exchange(locals.levels[player->unit->ID()], level);
    const bool hasRisen = before > 0 && level > before;
    Resident* speaker = NearestTo(*player);
    if (!speaker) continue;
    if (locals.talkAt == 0) locals.talkAt = room.time + Utility::GetRandomRange(room.luck, 15, shortest);
    if (hasRisen) speaker->Show(Emotions::wellDone);
    if (room.time < locals.talkAt) continue;
    // One clock for the room: after a line to one player, the others in this loop wait as well.
    locals.talkAt = room.time + Utility::GetRandomRange(room.luck, shortest, longest);
    SayLine(*speaker, hasRisen ? "Level" : KindFor(room, *player), player->Me().Player().public_().name());
  }
}

void GreetBack(const EdgePlayer& player) {
  constexpr double toThink = 1.2, pause = 8;  // seconds
  EdgeRoom& room = *player.room;
  if (!player.IsPlayed() || room.time < room.run->locals->greetedAt + pause || !NearestTo(player)) return;
  room.run->locals->greetedAt = room.time;
  room.After(toThink, [&room, unitID = player.unit->ID()] {
    // Looked up again by ID, as the player or the resident may have gone in the meantime.
    const EdgeUnit* unit = room.Find(unitID);
    Resident* friendly = unit && unit->player ? NearestTo(*unit->player) : nullptr;
    if (!friendly) return;
    room.LookAt(*friendly->unit, unit->position);
    friendly->Show(Emotions::hello);
    if (room.luck.Next(2) == 0) SayLine(*friendly, "Hello", unit->player->Me().Player().public_().name());
  });
}
