#include "server/edge/residents/Answers.h"

#include <algorithm>

#include "net/messages/players.pb.h"
#include "rules/Entry.h"
#include "server/LocalServers.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Talk.h"
#include "server/world/account/Residents.h"

namespace {

constexpr double toThink = 3;  // seconds

// Null for who is at home
Resident* FindOut(LocalServers& servers, Account& resident) {
  return dynamic_cast<Resident*>(servers.rooms.FindPlayer(resident.Player().id()));
}

std::string WhyNotFrom(const Resident* guest, const EdgeRoom& room) {
  if (!guest || guest->IsAboutToGo()) return "GoesHome";
  if (guest->room->run->isGame) return "Busy";
  return WhyNotThere(guest->Me(), room);
}

void GoOver(LocalServers& servers, Resident& guest, EdgeRoom& room, Vec2 place) {
  Account& one = guest.Me();
  std::erase_if(guest.room->run->locals->all, [&](auto& other) { return other.get() == &guest; });
  room.run->MakeRoom();
  room.run->locals->Receive(servers, one, place).wasAsked = true;
}

}  // namespace

std::string WhyNotThere(const Account& resident, const EdgeRoom& room) {
  const RoomRun& run = *room.run;
  if (!run.admitsResidents || !HasLevelsFor(resident, run.map)) return "TooHard";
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
    Resident* guest = FindOut(servers, resident);
    if (!there || (guest && guest->room == there->room)) return;
    const std::string whyNot = WhyNotFrom(guest, *there->room);
    SayLineTo(servers, resident, there->Me(), whyNot.empty() ? "Comes" : whyNot);
    if (whyNot.empty()) GoOver(servers, *guest, *there->room, there->unit->position);
  });
}

void AnswerSoon(LocalServers& servers, Account& resident, Account& player, const std::string& kind) {
  const EdgePlayer* listener = servers.rooms.FindPlayer(player.Player().id());
  if (!listener || !FindOut(servers, resident)) return;
  listener->room->After(toThink, [&servers, &resident, listenerID = player.Player().id(), kind] {
    const EdgePlayer* there = servers.rooms.FindPlayer(listenerID);
    if (there) SayLineTo(servers, resident, there->Me(), kind);
  });
}
