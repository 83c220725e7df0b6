// Going from room to room, and what the room's master decides.
#include "core/Clock.h"
#include "core/RoomMode.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"

namespace {

// --- Entering and leaving

void Go(EdgePlayer& me, EdgeRoom& room, const std::string& spawner = "") {
  me.Me();
  if (me.room) me.room->Leave(me);
  room.Enter(me, room.place.Entrance(spawner));
}

EdgeRoom& RoomWithSpace(EdgePlayer& me, int64_t roomID) {
  EdgeRoom* room = me.servers.rooms.Find(roomID);
  if (!room) throw Refusal{StatusCode::NOT_EXIST_ROOM};
  if (room != me.room && room->IsFull()) throw Refusal{StatusCode::ROOM_FULL, "That room is full."};
  return *room;
}

network::JoinRoom::Result JoinRoom(EdgePlayer& me, const network::JoinRoom& request) {
  EdgeRoom& room = request.id() ? RoomWithSpace(me, request.id()) : me.servers.rooms.For(request.map_id());
  Go(me, room, request.spawner());
  return room.Introduce(me);
}

network::JoinRoom::Result CreateRoom(EdgePlayer& me, const network::CreateRoom& request) {
  me.Me();
  EdgeRoom& room = me.servers.rooms.Open(request.map_id());
  room.record->set_name(request.name());
  room.record->set_is_private(request.name() == "SINGLE");
  room.record->set_init_wave(request.wave());
  room.record->set_wave(request.wave());
  Go(me, room, request.spawner());
  return room.Introduce(me);
}

void JoinField(EdgePlayer& me, const network::JoinField& request) {
  Go(me, me.servers.rooms.For(request.map_id()), request.spawner());
}

// Everybody is always somewhere: who leaves a room finds himself in town.
network::LeaveRoom LeaveRoom(EdgePlayer& me, const network::LeaveRoom&) {
  Go(me, me.servers.rooms.For(townMapID));
  return {};
}

network::FollowFriend::Result FollowFriend(EdgePlayer& me, const network::FollowFriend& request) {
  EdgePlayer* other = me.servers.rooms.FindPlayer(request.player_id());
  if (!other) throw Refusal{StatusCode::TARGET_OFFLINE, "That player is not here."};
  if (!other->Me().Player().public_().allow_follow()) throw Refusal{StatusCode::NOT_ALLOWED_FOLLOWS};
  if (other->room == me.room) throw Refusal{StatusCode::FAILED_IN_SAME_ROOM};
  Go(me, RoomWithSpace(me, other->room->record->id()));
  return {};
}

network::GetRooms::Result GetRooms(EdgePlayer& me, const network::GetRooms& request) {
  network::GetRooms::Result result;
  for (EdgeRoom* room : me.servers.rooms.On(request.map_id())) {
    if (room->record->is_private()) continue;
    auto& stub = *result.add_rooms();
    stub.set_id(room->record->id());
    stub.set_name(room->record->name());
    stub.set_players(int(room->Players().size()));
    stub.set_max_players(room->record->max_players());
    stub.set_mode(room->record->mode());
    stub.set_map_id(room->record->map_id());
  }
  return result;
}

// --- The master

EdgeRoom& MyRoom(EdgePlayer& me) {
  if (me.Room().record->master_player_id() != me.Me().Player().id()) throw Refusal{StatusCode::MASTER_ONLY};
  return *me.room;
}

network::EditRoom::Result EditRoom(EdgePlayer& me, const network::EditRoom& request) {
  EdgeRoom& room = MyRoom(me);
  if (request.has_name()) room.record->set_name(request.name());
  if (request.has_is_private()) room.record->set_is_private(request.is_private());
  room.UpdateRoom();
  return {};
}

network::KickRoomPlayer::Result KickPlayer(EdgePlayer& me, const network::KickRoomPlayer& request) {
  EdgeRoom& room = MyRoom(me);
  EdgePlayer* other = me.servers.rooms.FindPlayer(request.player_id());
  if (!other || other->room != &room) throw Refusal{StatusCode::TARGET_NOT_IN_SAME_ROOM};
  other->Send(network::LeaveRoom());
  Go(*other, me.servers.rooms.For(townMapID));
  return {};
}

// --- A game from its start to its end

void Enter(EdgeRoom& room, int state) {
  room.record->set_state(state);
  room.UpdateRoom();
}

void StartGame(EdgePlayer& me, const network::StartGame&) {
  constexpr double getReady = 3;
  EdgeRoom& room = MyRoom(me);
  int state = room.record->state();
  if (state != RoomState::IDLE && state != RoomState::ENDED) return;
  Enter(room, RoomState::FINAL_READY);
  room.After(getReady, [&room] { Enter(room, RoomState::PLAYING); });
}

void EndGame(EdgePlayer& me, const network::PlayerEndGame&) {
  constexpr double comeToRest = 2;
  EdgeRoom& room = MyRoom(me);
  if (room.record->state() != RoomState::PLAYING) return;
  Enter(room, RoomState::WILL_ENDED);
  room.After(comeToRest, [&room] { Enter(room, RoomState::ENDED); });
}

const Handlers handlers{JoinRoom, CreateRoom, JoinField,  LeaveRoom, FollowFriend,
                        GetRooms, EditRoom,   KickPlayer, StartGame, EndGame};

}  // namespace
