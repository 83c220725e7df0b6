#include "modes/hud/ModeManagerBase.h"

#include "core/Renew.h"
#include "core/TimeTexts.h"
#include "data/Localizer.h"
#include "data/ResourceMap.h"
#include "lobby/display/LobbyHud.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "shell/Ask.h"
#include "shell/rooms/QuickMove.h"

bool ModeManagerBase::SetActiveByResMap(const ResourceMap& map) {
  resMap = IsActiveByResMap(map) ? &map : nullptr;
  objPanel->SetActive(resMap);
  if (!IsShown()) return resMap;
  btExit->node->SetActive(map.showExit);
  Initialize();
  Refresh();
  if (State() == RoomState::ENDED) HandleStateChanged();  // while the map was loading
  return true;
}

// The first Refresh comes with the map.
void ModeManagerBase::Started() { Listen(); }

void ModeManagerBase::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  if (!IsShown()) return;
  switch (event.type) {
    case SOCKET_GOT_PACKET:
      return HandlePacket(event.args[0].As<network::Packet>());
    case MAP_LOADED:
      return OnMapLoaded();
    case ROOM_STATE_UPDATED:
      return HandleStateChanged();
    case MY_ROOM_UPDATED:
      if (Utility::Renew(lastUpdatedTime, TRoom().timer())) wasHandleUrgent = wasHandleTimeOut = false;
      if (State() == RoomState::PLAYING) HandleStateChanged();  // which has no event of its own
      return;
    case MY_MODE_VARIABLES_UPDATED:
      return OnModeVariablesUpdated(*event.args[0].As<network::TRoomModeVariables>());
    default:
      return;
  }
}

void ModeManagerBase::HandleStateChanged() {
  Room& room = *Room::Get();
  if (!Utility::Renew(handledState, room.State())) return;
  switch (room.State()) {
    case RoomState::IDLE:
      return OnRoomStateIdle(room);
    case RoomState::FINAL_READY:
      return OnRoomStateFinalReady(room);
    case RoomState::PLAYING:
      return OnRoomStatePlaying(room);
    case RoomState::WILL_ENDED:
      return OnRoomStateWillEnded(room);
    case RoomState::ENDED:
      wasHandleUrgent = wasHandleTimeOut = false;
      return OnRoomStateEnded(room);
  }
}

void ModeManagerBase::Update() {
  if (!IsShown() || State() != RoomState::PLAYING || TRoom().timer() <= 0) return;
  const double left = TimerLeft(TRoom());
  if (left <= resMap->urgentTime && !std::exchange(wasHandleUrgent, true)) OnHandleUrgent();
  if (left <= 0 && !std::exchange(wasHandleTimeOut, true)) OnHandleTimeOut();
}

// --- Buttons

void ModeManagerBase::OnExit() {
  LobbyHud::Get()->AskToLeave(L(LeaveKey()), [] { QuickMove::JoinTown({.asksFirst = false}); });
}

void ModeManagerBase::OnStart() { EdgeClient::Get().SendPacket(network::StartGame()); }
void ModeManagerBase::OnInvite() { GameManager::Get().ShowPopup("Popup_PartyInvite"); }
void ModeManagerBase::OnMenu() { LobbyHud::Get()->OnMenu(); }

void ModeManagerBase::OnPrivate() {
  if (!IsShown()) return;
  network::EditRoom request;
  request.set_is_private(!TRoom().is_private());
  Ask(this, request, {}, {.withLoading = false, .server = EdgeClient::Get()});
}

// --- Texts

bool ModeManagerBase::IsMaster() { return TRoom().master_player_id() == Room::Get()->MyTRoomPlayer().id(); }

int ModeManagerBase::GetRespawnsAllowed() const { return resMap->respawnCnt.Get(TRoom().players_size()); }

std::string ModeManagerBase::GetRespawnText(int allowed, bool clamped) {
  int64_t left = int64_t(allowed) - TRoom().mode_variables().respawn();
  return Utility::SFormat("{0}/{1}", clamped ? std::max<int64_t>(left, 0) : left, allowed);
}

void ModeManagerBase::WarnInTime(TextTimeLeft& timer, Warning rule) {
  Ref<Label> label = timer.node->Get<Label>();
  timer.SetUpdateAction(this, [this, label, rule](int left) {
    if (!IsShown()) return;
    bool isLate = rule == Warning::Last30Seconds ? left < 31 : left > 0 && left <= 0.17 * resMap->timer;
    label->color = isLate && State() == RoomState::PLAYING ? warningColor : Color();
  });
}

std::string ModeManagerBase::GetWholeTimeText() const { return Utility::BeautyTimeHHMMSS(resMap->timer); }

void ModeManagerBase::ShowCountdown(TextTimeLeft& timer) const {
  const bool runs = State() == RoomState::PLAYING && TRoom().timer() > 0 && TRoom().timer_paused_at() == 0;
  timer.SetEnabled(runs);
  if (runs) return timer.SetTargetTimeAt({edgeClock, TRoom().timer_until_at()});
  Label& label = *timer.node->Get<Label>();
  label.color = Color();  // it may have warned of the end of the last game
  const bool hasRun = State() >= RoomState::PLAYING && TRoom().timer() > 0;
  const int left = Saturate<int>(std::ceil(std::max(TimerLeft(TRoom()), 0.0)));
  label.SetText(hasRun ? CountdownFormat{timer.type, timer.count, timer.formatKey}.ToText(left) : GetWholeTimeText());
}
