#include "server/edge/residents/Answers.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "core/Clock.h"
#include "net/messages/players.pb.h"
#include "rules/Entry.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Talk.h"
#include "server/world/account/Residents.h"
#include "server/world/social/Social.h"

namespace {

constexpr double toThink = 3;  // seconds

// When the last one comes, in the system's time, by resident, player and kind
std::map<std::tuple<int64_t, int64_t, std::string>, double> answers;

// Null for who is at home
Resident* FindOut(LocalServers& servers, Account& resident) {
  return dynamic_cast<Resident*>(servers.rooms.FindPlayer(resident.Player().id()));
}

std::string WhyNotFrom(const Resident* elsewhere, const Account& resident, const EdgeRoom& room) {
  if (elsewhere && elsewhere->room->run->isGame) return "Busy";  // to its end, however late it is
  if (elsewhere && elsewhere->IsAboutToGo()) return "GoesHome";
  return WhyNotThere(resident, room);
}

Resident& Fetch(LocalServers& servers, Account& resident, EdgeRoom& room, Vec2 place) {
  if (const Resident* before = FindOut(servers, resident))
    std::erase_if(before->room->run->locals->all, [before](auto& other) { return other.get() == before; });
  room.run->MakeRoom();
  Resident& guest = room.run->locals->Receive(servers, resident, place);
  guest.wasAsked = true;
  return guest;
}

const OnServersStart onServersStart{[](LocalServers&) { answers.clear(); }};

}  // namespace

std::string WhyNotThere(const Account& resident, const EdgeRoom& room) {
  const RoomRun& run = *room.run;
  if (!run.admitsResidents || BlockedByLevels(resident, run.map) != BlockPlayReason::NONE) return "TooHard";
  return run.IsOpen() && !room.IsFull() ? "" : "Late";
}

std::vector<Account*> WhoWouldCome(LocalServers& servers, const EdgeRoom& room, int level) {
  std::vector<Account*> all = Residents(servers);
  std::erase_if(all, [&](Account* one) { return FindOut(servers, *one) || !WhyNotThere(*one, room).empty(); });
  std::ranges::stable_sort(all, {}, [level](Account* one) {
    const network::TPlayerPublic& known = one->Player().public_();
    return std::abs(known.level() + known.world_level() - level);
  });
  return all;
}

void AnswerInvitation(const EdgePlayer& host, Account& resident) {
  host.room->After(toThink, [&servers = host.servers, &resident, hostID = host.Me().Player().id()] {
    const EdgePlayer* there = servers.rooms.FindPlayer(hostID);
    const Resident* elsewhere = FindOut(servers, resident);
    if (!there || (elsewhere && elsewhere->room == there->room)) return;
    if (HasBlocked(there->Me(), resident.Player().id())) return;  // since then
    const std::string whyNot = WhyNotFrom(elsewhere, resident, *there->room);
    SayLineTo(servers, resident, there->Me(), whyNot.empty() ? "Comes" : whyNot);
    if (whyNot.empty()) Fetch(servers, resident, *there->room, there->unit->position);
  });
}

EdgePlayer* MeetInTown(LocalServers& servers, int64_t residentID) {
  Account* one = servers.accounts.Find(residentID);
  if (!one || !IsAwake(*one)) return nullptr;
  EdgeRoom& town = servers.rooms.For(MapIDs::LOBBY);
  return &Fetch(servers, *one, town, town.place.entrance);
}

void AnswerSoon(LocalServers& servers, Account& resident, Account& player, const std::string& kind) {
  const EdgePlayer* listener = servers.rooms.FindPlayer(player.Player().id());
  if (!listener || !IsAwake(resident)) return;
  const double now = Utility::GetSystemTime();
  double& comesAt = answers[{resident.Player().id(), player.Player().id(), kind}];
  if (now < comesAt && comesAt <= now + toThink) return;  // the steps of one gift get one answer
  comesAt = now + toThink;
  listener->room->After(toThink, [&servers, &resident, listenerID = player.Player().id(), kind] {
    const EdgePlayer* there = servers.rooms.FindPlayer(listenerID);
    if (there && !HasBlocked(there->Me(), resident.Player().id())) SayLineTo(servers, resident, there->Me(), kind);
  });
}
