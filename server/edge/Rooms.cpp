// Going from room to room, and what the room's master decides.
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Parameters.h"
#include "rules/Maps.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/Respawn.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/model/Periods.h"
#include "server/world/social/Social.h"

namespace {

// --- Entering and leaving

Vec2 WayIn(Account& account, const EdgeRoom& room, const std::string& spawner) {
  const network::TItem* flag = spawner == "[FLAG]" ? account.FindItemByDataID(ItemIDs::MAP_FLAG) : nullptr;
  if (flag && FlagMap(*flag) == room.place.mapID) return {float(FlagX(*flag)), float(FlagY(*flag))};
  return room.place.Entrance(spawner);
}

void Go(EdgePlayer& me, EdgeRoom& room, const std::string& spawner = "") {
  Account& account = me.Me();
  if (!room.run->IsOpen()) {
    const bool isPlayed = room.record->state() <= RoomState::PLAYING;
    throw Refusal{StatusCode::GAME_ALREADY_STARTED, isPlayed ? "Refusal_GameStarted" : "Refusal_GameEnded"};
  }
  room.run->Admit(me);
  if (me.room) me.room->Leave(me);
  room.Enter(me, WayIn(account, room, spawner));
  if (IsTown(room.run->map)) LastTown.Set(RecordOf(account, ItemIDs::FIELD_DATA), room.place.mapID);
}

EdgeRoom& RoomWithSpace(EdgePlayer& me, int64_t roomID) {
  EdgeRoom* room = me.servers.rooms.Find(roomID);
  if (!room) throw Refusal{StatusCode::NOT_EXIST_ROOM};
  if (room != me.room && room->IsFull()) throw Refusal{StatusCode::ROOM_FULL};
  return *room;
}

network::JoinRoom::Result JoinRoom(EdgePlayer& me, const network::JoinRoom& request) {
  EdgeRoom& room = request.id() ? RoomWithSpace(me, request.id()) : me.servers.rooms.For(request.map_id(), &me);
  Go(me, room, request.spawner());
  return room.Introduce(me);
}

network::JoinRoom::Result CreateRoom(EdgePlayer& me, const network::CreateRoom& request) {
  me.Me();
  if (!IsOneLine(request.name())) throw Refusal{StatusCode::WRONG_NAME};
  EdgeRoom& room = me.servers.rooms.Open(request.map_id());
  room.record->set_name(request.name());
  room.record->set_is_private(request.name() == "SINGLE");
  room.record->set_init_wave(request.wave());
  room.record->set_wave(request.wave());
  room.record->set_param1(request.param1());
  room.record->set_param2(request.param2());
  room.run->Open(request);
  Go(me, room, request.spawner());
  return room.Introduce(me);
}

void JoinField(EdgePlayer& me, const network::JoinField& request) {
  Go(me, me.servers.rooms.For(request.map_id()), request.spawner());
}

// Everybody is always somewhere: who leaves a room finds himself in town.
network::LeaveRoom LeaveRoom(EdgePlayer& me, const network::LeaveRoom&) {
  Go(me, me.servers.rooms.For(MapIDs::LOBBY));
  return {};
}

// An invitation leads to its room, and nowhere else that its sender has gone meanwhile. False without one.
bool UseInvitation(Account& me, const EdgePlayer& host) {
  std::erase_if(me.invitations, [](auto& one) { return ServerSeconds() >= one.until; });
  const int64_t hostID = host.Me().Player().id(), roomID = host.room->record->id();
  const bool leadsElsewhere =
      std::ranges::any_of(me.invitations, [=](auto& one) { return one.hostID == hostID && one.roomID != roomID; });
  const bool isInvited = std::erase_if(me.invitations, [=](auto& one) { return one.hostID == hostID; }) > 0;
  if (leadsElsewhere) throw Refusal{StatusCode::NOT_EXIST_ROOM, "Refusal_HostHasLeft"};
  return isInvited;
}

network::FollowFriend::Result FollowFriend(EdgePlayer& me, const network::FollowFriend& request) {
  EdgePlayer* other = me.servers.rooms.FindPlayer(request.player_id());
  if (!other) other = MeetInTown(me.servers, request.player_id());
  if (!other) throw Refusal{StatusCode::TARGET_OFFLINE};
  if (HasBlocked(other->Me(), me.Me().Player().id())) throw Refusal{StatusCode::NOT_ALLOWED_FOLLOWS};
  const bool isWelcome = UseInvitation(me.Me(), *other) || other->Me().Player().public_().allow_follow();
  if (!isWelcome) throw Refusal{StatusCode::NOT_ALLOWED_FOLLOWS};
  if (other->room == me.room) throw Refusal{StatusCode::FAILED_IN_SAME_ROOM};
  Go(me, RoomWithSpace(me, other->room->record->id()));
  return {};
}

// Of a map or, for the head of a group that is not played itself, of its difficulties
std::vector<EdgeRoom*> RoomsOf(EdgeRooms& rooms, int mapID) {
  const ResourceMap* head = ResourceMap::Get(mapID);
  if (!head || head->mode > 0) return rooms.On(mapID);
  std::vector<EdgeRoom*> found;
  for (const ResourceMap* map : ResourceManager::Get().GetMapsByGroup(MapRank::Sub, mapID)) {
    std::ranges::copy(rooms.On(map->id), std::back_inserter(found));
  }
  return found;
}

network::GetRooms::Result GetRooms(EdgePlayer& me, const network::GetRooms& request) {
  network::GetRooms::Result result;
  for (EdgeRoom* room : RoomsOf(me.servers.rooms, request.map_id())) {
    if (room->record->is_private() || !room->run->IsOpen() || !room->run->IsFor(me)) continue;
    auto& stub = *result.add_rooms();
    stub.set_id(room->record->id());
    stub.set_name(room->record->name());
    stub.set_players(int(std::ranges::count_if(room->run->participants, &Participant::IsPlayed)));  // also who is away
    stub.set_max_players(room->record->max_players());
    if (const Participant* master = room->run->Find(room->run->MasterID()))
      stub.set_master_player_name(master->account.Player().public_().name());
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
  if (request.is_private() && room.run->map.ContainsTag(Tag::NOT_PRIVATE)) throw Refusal{StatusCode::CANNOT_DO_NOW};
  if (!IsOneLine(request.name())) throw Refusal{StatusCode::WRONG_NAME};
  if (request.has_name()) room.record->set_name(request.name());
  if (request.has_is_private()) room.record->set_is_private(request.is_private());
  room.UpdateRoom();
  return {};
}

network::KickRoomPlayer::Result KickPlayer(EdgePlayer& me, const network::KickRoomPlayer& request) {
  EdgeRoom& room = MyRoom(me);
  if (room.record->state() != RoomState::IDLE) throw Refusal{StatusCode::GAME_ALREADY_STARTED, "System_AlreadyStarted"};
  EdgePlayer* other = me.servers.rooms.FindPlayer(request.player_id());
  if (!other || other->room != &room) throw Refusal{StatusCode::TARGET_NOT_IN_SAME_ROOM};
  SendToTown(*other, "SentOut_ByMaster");
  return {};
}

// --- A game from its start to its end

void StartGame(EdgePlayer& me, const network::StartGame&) { me.Room().run->SayStart(me); }

// Only for oneself: the others have paid as well, and go on.
void EndGame(EdgePlayer& me, const network::PlayerEndGame&) {
  RoomRun& run = *me.Room().run;
  const Participant* one = run.Find(me.Me().Player().id());
  if (!one || !one->hasPaid) throw Refusal{StatusCode::CANNOT_DO_NOW};  // who watches has no say
  run.participants.size() > 1 || run.outlastsPlayers ? SendToTown(me) : run.Lose();
}

network::SetModeVariable::Result SetVariable(EdgePlayer& me, const network::SetModeVariable& request) {
  RoomRun& run = *me.Room().run;
  run.SetVariable(me, request.key(), request.value());
  run.TellChanges();  // else the reply would show the old value again
  return {};
}

const Handlers handlers{JoinRoom, CreateRoom, JoinField, LeaveRoom, FollowFriend, GetRooms,
                        EditRoom, KickPlayer, StartGame, EndGame,   SetVariable};

}  // namespace
