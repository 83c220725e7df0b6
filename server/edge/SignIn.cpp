#include "core/TownMap.h"
#include "data/ResourceManager.h"
#include "net/AchIDs.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "rules/RoomKinds.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/edge/Respawn.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Maps.h"

namespace {

constexpr const char* worldClosed = "SentOut_WorldClosed";

// Where the player was last, unless that has closed.
void EnterWorld(EdgePlayer& me, bool wantsTutorial) {
  const network::TAccount& account = me.Me().Record();
  if (EdgeRoom* held = me.servers.rooms.FindAwaiting(account.player().id())) return held->Enter(me, {});
  ReturnStake(me.Me());
  const bool isPupil = wantsTutorial && !account.player().public_().name().empty() &&
                       !HasAchieved(me.Me(), AchIDs::TUTORIAL_ENDED) && ResourceMap::Get(MapIDs::TUTORIAL);
  std::optional<Place> last = FindPlace(account.player().public_().current_map_id());
  const ResourceMap* field = last ? ResourceMap::Get(last->mapID) : nullptr;
  const bool wasInField = !isPupil && last && account.has_pos_x() && (!field || RoomKindOf(*field).isPlace);
  const bool hasClosed = wasInField && field && !IsWorldOpen(me.Me(), *field);
  if (hasClosed) me.Me().missed = worldClosed;
  if (wasInField && !hasClosed) return me.servers.rooms.For(last->mapID).Enter(me, {account.pos_x(), account.pos_y()});
  EdgeRoom& room = me.servers.rooms.For(isPupil ? MapIDs::TUTORIAL : MapIDs::LOBBY);
  room.Enter(me, room.place.entrance);
}

// What was paid for on the world server, and whose proof was lost with a line or with the servers.
void ReturnUnused(Account& account) {
  const auto used = std::exchange(*account.Record().mutable_used_items(), {});
  for (const auto& [proof, dataID] : used) Give(account, dataID);
}

// Whose line to this server came back first has not heard yet that the game goes on with another device.
void CheckIsNotElsewhere(EdgePlayer& me, const Account& account, const std::string& device) {
  const auto* signedIn = static_cast<const WorldPlayer*>(account.client);
  if (!signedIn || signedIn->device == device) return;
  me.Dismiss();
  throw Refusal{StatusCode::LOGIN_EXPIRED, "AlertServerEnded"};
}

// Clients also log in silently, time and again, when what their unit wears or can do has changed.
network::LoginEdge::Result LogIn(EdgePlayer& me, const network::LoginEdge& request) {
  Account* account = me.servers.accounts.Find(request.sns_id(), request.chain_id());
  if (!account) throw Refusal{StatusCode::LOGIN_EXPIRED};
  CheckIsNotElsewhere(me, *account, request.device_id());
  me.servers.accounts.HandleSignIn(request.sns_id(), request.device_id());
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
    ReturnUnused(*account);
    EnterWorld(me, request.tutorial());
    TellWhatWasMissed(me);
  }

  network::LoginEdge::Result result;
  result.set_server_id(edgeServerID);
  return result;
}

// Once opened, a world is until Monday.
void CloseWorlds(LocalServers& servers, const NewDay& day) {
  if (!day.isNewWeek) return;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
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
const OnSignOut onSignOut{ReturnUnused};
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
