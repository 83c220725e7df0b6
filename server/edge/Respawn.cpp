#include "server/edge/Respawn.h"

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "rules/ItemParams.h"
#include "rules/Maps.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/Buffs.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/RoomRun.h"
#include "server/model/Bag.h"
#include "server/model/Items.h"

namespace {

constexpr int wakesAfter = 30;  // seconds
constexpr double getsUpIn = 0.3;
constexpr int getawayBuffs[] = {3002, 3008};  // for who gets up among the monsters
constexpr const char* gladToBeBack = "/emotion 11001";

// In the system's time; 0: never. The client counts down to it.
network::TItem& AutoRespawn(Account& account) { return RecordOf(account, ItemIDs::AUTO_RESPAWN); }

// Who stands already may be running, and farther than was last heard.
void Revive(EdgePlayer& me) {
  const bool getsUp = me.Unit().record->dead();
  me.Unit().record->set_dead(false);
  me.Unit().Heal();
  me.Room().UpdateUnit(me.Unit(), getsUp);
}

// The advert that pays for a ticket may take longer than the wait, or cost the line: then it leads back from town.
Account::Fall LastFall(EdgePlayer& me) {
  const Account::Fall fall = std::exchange(me.Me().fall, {});
  const bool isRecent = Utility::GetSystemTime() < fall.until;
  if (!isRecent || !IsTown(me.Room().run->map)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  return fall;
}

void UseTicket(EdgePlayer& me) {
  const bool isDown = me.Unit().record->dead();
  const Account::Fall fall = isDown ? Account::Fall{me.Room().place.mapID} : LastFall(me);
  const ResourceMap* map = ResourceMap::Get(fall.mapID);
  if (map && map->ContainsTag(Tag::NO_RESPAWN_TICKET)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(me.Me(), ItemIDs::TICKET_REVIVE, 1);
  if (isDown) {
    Revive(me);
  } else {
    me.Room().Leave(me);
    me.servers.rooms.For(fall.mapID, &me).Enter(me, fall.place);
  }
  for (int buffID : getawayBuffs) AddBuff(me.Room(), me.Unit(), buffID);
  network::Say line;
  line.set_unit_id(me.Unit().ID());
  line.set_text(gladToBeBack);
  me.Room().After(getsUpIn, [&room = me.Room(), line] { room.Tell(line); });
}

// There one gets back the tickets that cost an advert, once the bag has room: by mail they would come at each fall.
void GoToTown(EdgePlayer& me) {
  const ResourceItem* ticket = ResourceItem::Get(ItemIDs::TICKET_REVIVE);
  int64_t missing = ticket ? int64_t(TicketsForAdverts(*ticket)) - CountOf(me.Me(), ticket->id) : 0;
  if (missing > 0 && HasRoom(me.Me(), *ticket)) Give(me.Me(), ticket->id, missing);

  EdgeRoom& room = me.Room();
  const ResourceMap& map = MapOf(room);
  const ResourceMap* town = map.GetLobbyMap();
  if (!town || town == &map) {
    me.Unit().position = room.BesideOthers(room.place.entrance, me);
    return Revive(me);
  }
  EdgeRoom& lobby = me.servers.rooms.For(town->id);
  room.Leave(me);
  lobby.Enter(me, lobby.place.entrance);
}

network::RespawnNow::Result Respawn(EdgePlayer& me, const network::RespawnNow& request) {
  if (!me.Unit().record->dead() && !request.use_ticket()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  request.use_ticket() ? UseTicket(me) : GoToTown(me);
  RespawnsAt.Set(AutoRespawn(me.Me()), 0);
  return {};
}

// Unless the player has got up meanwhile
void WakeAfter(EdgePlayer& me, int seconds, void (*wake)(EdgePlayer&)) {
  EdgeRoom& room = me.Room();
  const int at = int(Utility::GetSystemTime()) + seconds;
  RespawnsAt.Set(AutoRespawn(me.Me()), at);
  room.After(seconds, [&room, at, wake, unitID = me.Unit().ID()] {
    EdgeUnit* unit = room.Find(unitID);
    bool isSameDeath =
        unit && unit->player && unit->record->dead() && RespawnsAt(AutoRespawn(unit->player->Me())) == at;
    if (isSameDeath) wake(*unit->player);
  });
}

const Handlers handlers{Respawn};

}  // namespace

void AwaitRespawn(EdgePlayer& me) {
  constexpr double longestAdvert = 180;
  me.Me().fall = {me.Room().place.mapID, me.Unit().position, Utility::GetSystemTime() + wakesAfter + longestAdvert};
  WakeAfter(me, wakesAfter, [](EdgePlayer& sleeper) {
    Respawn(sleeper, {});
    if (!IsTown(sleeper.Room().run->map)) return;  // some worlds have none
    sleeper.Me().missed = "SentOut_Fell";
    TellWhatWasMissed(sleeper);
  });
}

void AwaitRespawnHere(EdgePlayer& me, int seconds) { WakeAfter(me, seconds, ReviveAtEntrance); }
void StayDown(EdgePlayer& me) { RespawnsAt.Set(AutoRespawn(me.Me()), 0); }

bool IsDownForGood(const EdgePlayer* player) {
  return player->Unit().record->dead() && RespawnsAt(AutoRespawn(player->Me())) == 0;
}

void ReviveAtEntrance(EdgePlayer& me) {
  if (me.Unit().record->dead()) me.Unit().position = me.Room().BesideOthers(me.Room().place.entrance, me);
  RespawnsAt.Set(AutoRespawn(me.Me()), 0);
  Revive(me);
}

// What comes after the introduction is read there. Residents go home.
void SendToTown(EdgePlayer& me, const std::string& whyKey) {
  if (!me.IsPlayed()) return me.Room().Leave(me);
  EdgeRoom& town = me.servers.rooms.For(MapIDs::LOBBY);
  me.Room().Leave(me);
  town.Enter(me, town.place.entrance);
  me.Send(town.Introduce(me));
  if (!whyKey.empty()) TellWhy(me, whyKey);
}

void TellWhy(EdgePlayer& me, const std::string& key) {
  network::Alert why;
  why.set_text(WordsFor(&me.Me(), key));
  me.Send(why);
}

void TellWhatWasMissed(EdgePlayer& me) {
  constexpr double introduced = 0.5;  // seconds
  const std::string why = std::exchange(me.Me().missed, {});
  if (why.empty()) return;
  me.Room().After(introduced, [&rooms = me.servers.rooms, id = me.Me().Player().id(), why] {
    if (EdgePlayer* player = rooms.FindPlayer(id)) TellWhy(*player, why);
  });
}
