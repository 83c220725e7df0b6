#include "shell/rooms/QuickMove.h"

#include <set>

#include "core/Localization.h"
#include "core/RoomMode.h"
#include "core/TownMap.h"
#include "data/ResourceMap.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "shell/player/Stats.h"
#include "shell/rooms/MapLocks.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/RoomScenes.h"

static GameManager& Game() { return GameManager::Get(); }

static void WarnAndThen(const ResourceMap& map, const RoomEntry& how, std::function<void()> goOn) {
  if (!how.isCheckPower) return goOn();
  QuickMove::CheckPower(nullptr, map, [how, goOn](bool agrees) { agrees ? goOn() : how.done(false); });
}

bool QuickMove::CheckPower(Object* owner, const ResourceMap& map, std::function<void(bool)> answer) {
  if (Stats::Power() >= float(map.battlePower)) return answer(true), true;
  Game().ShowAlert(owner, AlertType::YES_NO, L("Popup_QuickMove_Warning"),
                   [answer = std::move(answer)](int button) { answer(button == UIPopup::OK); });
  return false;
}

// --- Where a player really goes

// The map itself, or the one that stands in for it; null, with the reasons, when everything is locked.
static const ResourceMap* Resolve(const ResourceMap& map, std::string& reasons) {
  const ResourceMap *prime = ResourceMap::Get(map.primeMapID), *secondary = ResourceMap::Get(map.secondaryMapID);
  if (prime && !Utility::CheckLock(*prime)) return prime;
  if (!Utility::CheckLock(map, reasons)) return &map;
  if (secondary && !Utility::CheckLock(*secondary, reasons)) return secondary;
  if (reasons.empty()) Utility::CheckLock(map.GetMainMap(), reasons);  // only that one is locked
  return nullptr;
}

static void Enter(const ResourceMap& map, RoomEntry how) {
  how.isCheckPower = false;
  if (map.ContainsTag(Tag::CREATE_ROOM)) return QuickMove::CreateRoom(map, std::move(how));
  if (how.id) return QuickMove::JoinRoomByChannelID(*how.id, map.mode, std::move(how));
  QuickMove::JoinRoomByMapID(map.id, map.mode, std::move(how));
}

// The tables may lead in a circle: a map that comes up for the second time is entered.
static void Follow(const ResourceMap& map, const RoomEntry& how, std::set<int> passed) {
  passed.insert(map.id);
  WarnAndThen(map, how, [&map, how, passed] {
    std::string reasons;
    const ResourceMap* target = Resolve(map, reasons);
    if (!target) {
      if (!reasons.empty()) Game().ShowAlert(reasons);
    } else if (passed.contains(target->id) || target->ContainsTag(Tag::CREATE_ROOM)) {
      Enter(*target, how);
    } else {
      Follow(*target, how, passed);
    }
  });
}

void QuickMove::JoinRoom(const ResourceMap& map, RoomEntry how) { Follow(map, how, {}); }

// --- Asking the server

static void LeaveAndThen(const RoomEntry& how, std::function<void()> goOn) {
  how.asksFirst ? roomHooks.leaveGame(std::move(goOn)) : goOn();
}

template <class Request>
static void Send(const Request& request, const RoomEntry& how) {
  auto fail = [how](int) {
    QuickMove::HandleArrival();
    // The server has let the player in, and only the reply that names the room was lost.
    if (playState.map && playState.map->id != roomHooks.mapID()) Connections::Get().RenewEdgeLine();
    clientHooks.showFailure(StatusCode::FAILED);
    how.done(false);
  };
  auto hear = [how](const network::Packet& reply) {  // which may come without a result
    network::JoinRoom::Result result;
    const bool worked = Utility::Read(reply, result) && Game().HandleCommonStatus(result);
    if (!worked || !result.has_room()) QuickMove::HandleArrival();  // no map may ever come
    how.done(worked);
  };
  EdgeClient::Get().SendPacket(nullptr, request, hear, {.failed = fail, .withLoading = how.withLoading});
}

static network::CreateRoom Creation(const ResourceMap& map, const RoomEntry& how) {
  network::CreateRoom request;
  request.set_map_id(map.id);
  request.set_mode(map.mode);
  request.set_rank_mode(how.isRankMode);
  if (!how.name.empty()) request.set_name(how.name);
  if (how.wave) request.set_wave(*how.wave);
  if (how.level) request.set_level(*how.level);
  if (how.param1) request.set_param1(*how.param1);
  if (how.spawner) request.set_spawner(*how.spawner);
  return request;
}

void QuickMove::CreateRoom(const ResourceMap& map, RoomEntry how) {
  if (isLoading) return;
  auto create = [&map, how] {
    isLoading = true;
    Send(Creation(map, how), how);
    tellGuides(map.id);
  };
  WarnAndThen(map, how, [create, how] { LeaveAndThen(how, create); });
}

void QuickMove::JoinRoomByMapID(int mapID, int mode, RoomEntry how) {
  LeaveAndThen(how, [=] {
    if (isLoading) return;
    isLoading = true;
    network::JoinRoom request;
    request.set_map_id(mapID);
    request.set_mode(mode);
    request.set_force(how.isForce);
    if (how.spawner) request.set_spawner(*how.spawner);
    Send(request, how);
    tellGuides(mapID);
  });
}

void QuickMove::JoinRoomByChannelID(int64_t channelID, int mode, RoomEntry how) {
  LeaveAndThen(how, [=] {
    if (isLoading) return;
    isLoading = true;
    network::JoinRoom request;
    request.set_id(channelID);
    request.set_mode(mode);
    request.set_force(how.isForce);
    Send(request, how);
  });
}

void QuickMove::JoinTown(RoomEntry how) {
  how.spawner = "";
  JoinRoomByMapID(MapIDs::LOBBY, RoomMode::FIELD, std::move(how));
}

void QuickMove::JoinField(int mapID, const std::string& spawner) {
  network::JoinField request;
  request.set_map_id(mapID);
  request.set_spawner(spawner);
  EdgeClient::Get().SendPacket(request);
}
