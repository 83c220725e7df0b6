#include "core/RoomMode.h"
#include "core/TownMap.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/edge/Respawn.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"

namespace {

constexpr const char* worldClosed = "SentOut_WorldClosed";

// At its entrance. Who was in a game that is over, or that the others have gone on with, reads so.
void EnterAnew(EdgePlayer& me, int mapID, const char* otherwise) {
  constexpr double introduced = 0.5;  // seconds
  const int64_t id = me.Me().Player().id();
  const bool isMissing = std::ranges::any_of(me.servers.rooms.On(me.Me().Player().public_().current_map_id()),
                                             [id](EdgeRoom* room) { return room->GoesOnWithout(id); });
  const char* why = me.servers.rooms.TakeLate(id) ? "SentOut_TooLate" : isMissing ? "SentOut_LineLost" : otherwise;
  EdgeRoom& room = me.servers.rooms.For(mapID);
  room.Enter(me, room.place.entrance);
  if (!why) return;
  room.After(introduced, [&rooms = me.servers.rooms, id, why] {
    if (EdgePlayer* player = rooms.FindPlayer(id)) TellWhy(*player, why);
  });
}

// Where the player was last, unless that was a game of several or has closed.
void EnterWorld(EdgePlayer& me, bool wantsTutorial) {
  const network::TAccount& account = me.Me().Record();
  if (EdgeRoom* match = me.servers.rooms.FindAwaiting(account.player().id()))
    return match->Enter(me, match->place.entrance);
  const bool isPupil = wantsTutorial && !account.player().public_().name().empty() &&
                       !HasAchieved(me.Me(), AchIDs::TUTORIAL_ENDED) && ResourceMap::Get(tutorialMapID);
  std::optional<Place> last = FindPlace(account.player().public_().current_map_id());
  const bool wasInField = !isPupil && last && last->mode == RoomMode::FIELD && account.has_pos_x();
  const ResourceMap* field = wasInField ? ResourceMap::Get(last->mapID) : nullptr;
  const bool hasClosed = field && !IsWorldOpen(me.Me(), *field);
  if (wasInField && !hasClosed)
    me.servers.rooms.For(last->mapID).Enter(me, {account.pos_x(), account.pos_y()});
  else
    EnterAnew(me, isPupil ? tutorialMapID : townMapID, hasClosed ? worldClosed : nullptr);
}

// Clients also log in silently, time and again, when what their unit wears or can do has changed.
network::LoginEdge::Result LogIn(EdgePlayer& me, const network::LoginEdge& request) {
  Account* account = me.servers.accounts.Find(request.sns_id(), request.chain_id());
  if (!account) throw Refusal{StatusCode::LOGIN_EXPIRED};
  me.servers.accounts.HandleSignIn(request.sns_id());
  EdgePlayer* before = me.servers.rooms.FindPlayer(account->Player().id());
  if (before && before != &me) {
    before->room->Lose(*before);
    before->Dismiss();
  }
  if (me.room && me.account != account) me.room->Lose(me);
  me.Become(*account);
  account->Player().mutable_public_()->set_edge_server_id(edgeServerID);
  if (request.silent() && me.room) {
    me.room->Refresh(me);
  } else {
    if (me.room) me.room->Lose(me);
    EnterWorld(me, request.tutorial());
  }

  network::LoginEdge::Result result;
  result.set_server_id(edgeServerID);
  result.set_server_name(WordsFor(account, edgeServerName));
  return result;
}

// Once opened, a world is until Monday.
void CloseWorlds(LocalServers& servers, const NewDay& day) {
  if (!day.isNewWeek) return;
  for (const ResourceMap* map : ResourceManager::Get().GetMaps()) {
    for (EdgeRoom* room : servers.rooms.On(map->id)) {
      for (EdgePlayer* player : std::vector(room->Players())) {
        if (!room->run->isGame && !IsWorldOpen(player->Me(), *map)) SendToTown(*player, worldClosed);
      }
    }
  }
}

// Clients say so before they go on to another edge server.
void LogOut(EdgePlayer& me, const network::Disconnected&) { me.End(); }

const Handlers handlers{LogIn, LogOut};
const OnServersNewDay onServersNewDay{CloseWorlds};

// Left the game while hunting, and goes on there. Looks and roads begin in town: they have --map.
const Prepared hunter("hunter", [](Account& account) {
  constexpr int reedBankMapID = 10101;
  const Vec2 entrance = FindPlace(reedBankMapID)->entrance;
  account.Player().mutable_public_()->set_current_map_id(reedBankMapID);
  account.Record().set_pos_x(entrance.x);
  account.Record().set_pos_y(entrance.y);
});

}  // namespace
