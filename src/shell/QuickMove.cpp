#include "shell/QuickMove.h"

#include "core/Localization.h"
#include "core/RoomMode.h"
#include "core/TownMap.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/MapLocks.h"
#include "shell/PlayState.h"

namespace {


GameManager& Game() { return GameManager::Get(); }

void End(const RoomEntry& how, bool entered) {
  if (how.done) how.done(entered);
}

// Where a player who wants to go to `map` really goes; null, with the reasons, when everything is locked.
const ResourceMap* Resolve(const ResourceMap& map, std::string& reasons) {
  constexpr int mostSteps = 10;  // the tables may lead in a circle
  const ResourceMap* at = &map;
  for (int step = 0; step < mostSteps; step++) {
    const ResourceMap *prime = ResourceMap::Get(at->primeMapID), *secondary = ResourceMap::Get(at->secondaryMapID);
    if (prime && !Utility::CheckLock(*prime)) {
      at = prime;
    } else if (!Utility::CheckLock(*at, reasons)) {
      return at;
    } else if (secondary && !Utility::CheckLock(*secondary, reasons)) {
      at = secondary;
    } else {
      return nullptr;
    }
  }
  LogError("Map {} leads in a circle", map.id);
  return at;
}

void Enter(const ResourceMap& map, RoomEntry how) {
  if (map.ContainsTag(Tag::CREATE_ROOM)) return QuickMove::CreateRoom(map, std::move(how));
  if (how.id) return QuickMove::JoinRoomByChannelID(*how.id, map.mode, std::move(how));
  QuickMove::JoinRoomByMapID(map.id, map.mode, std::move(how));
}

}  // namespace

bool QuickMove::CheckPower(const ResourceMap& map, std::function<void(bool)> answer) {
  if (playState.power >= float(map.battlePower)) return answer(true), true;
  Game().ShowAlert(nullptr, AlertType::YES_NO, L("Popup_QuickMove_Warning"),
                   [answer = std::move(answer)](int button) { answer(button == UIPopup::OK); });
  return false;
}

void QuickMove::JoinRoom(const ResourceMap& map, RoomEntry how) {
  std::string reasons;
  const ResourceMap* target = Resolve(map, reasons);
  if (!target) {
    if (!reasons.empty()) Game().ShowAlert(reasons);
    End(how, false);
  } else if (std::exchange(how.isCheckPower, false)) {
    CheckPower(*target, [target, how](bool goOn) { goOn ? Enter(*target, how) : End(how, false); });
  } else {
    Enter(*target, std::move(how));
  }
}

// --- Asking the server

namespace {

template <class Request>
void Send(const Request& request, const RoomEntry& how) {
  auto fail = [how](int) {
    QuickMove::HandleArrival();
    Game().ShowToast(L(std::to_string(StatusCode::FAILED)));
    End(how, false);
  };
  auto hear = [how](const network::JoinRoom::Result& result) {
    bool worked = Game().HandleCommonStatus(result);
    if (!worked) QuickMove::HandleArrival();
    End(how, worked);
  };
  EdgeClient::Get().SendPacket(nullptr, request, hear, {.failed = fail, .withLoading = how.withLoading});
}

}  // namespace

void QuickMove::CreateRoom(const ResourceMap& map, RoomEntry how) {
  if (isLoading) return End(how, false);
  if (std::exchange(how.isCheckPower, false)) {
    CheckPower(map, [&map, how](bool goOn) { goOn ? CreateRoom(map, how) : End(how, false); });
    return;
  }
  isLoading = true;
  network::CreateRoom request;
  request.set_map_id(map.id);
  request.set_mode(map.mode);
  request.set_rank_mode(how.isRankMode);
  if (!how.spawner.empty()) request.set_spawner(how.spawner);
  if (!how.name.empty()) request.set_name(how.name);
  if (how.wave) request.set_wave(*how.wave);
  if (how.level) request.set_level(*how.level);
  if (how.param1) request.set_param1(*how.param1);
  Send(request, how);
}

void QuickMove::JoinRoomByMapID(int mapID, int mode, RoomEntry how) {
  if (isLoading) return End(how, false);
  isLoading = true;
  network::JoinRoom request;
  request.set_map_id(mapID);
  request.set_mode(mode);
  request.set_force(how.isForce);
  if (!how.spawner.empty()) request.set_spawner(how.spawner);
  Send(request, how);
}

void QuickMove::JoinRoomByChannelID(int64_t channelID, int mode, RoomEntry how) {
  if (isLoading) return End(how, false);
  isLoading = true;
  network::JoinRoom request;
  request.set_id(channelID);
  request.set_mode(mode);
  request.set_force(how.isForce);
  Send(request, how);
}

void QuickMove::JoinTown(RoomEntry how) { JoinRoomByMapID(townMapID, RoomMode::FIELD, std::move(how)); }
