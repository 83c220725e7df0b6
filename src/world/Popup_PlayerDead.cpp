#include "world/Popup_PlayerDead.h"

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/RoomMode.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

REGISTER(Popup_PlayerDead)

namespace {

GamePrefs<bool> autoUseReviveTicket("Popup_PlayerDead_AutoUseReviveTicket", false, true);

bool HasTag(Tag tag) { return playState.map && playState.map->ContainsTag(tag); }
float MinRespawnDelay() { return playState.map ? playState.map->minRespawnDelay : 0; }

int OwnedTickets() {
  if (!MyPlayer::Get()) return 0;
  const ItemPtr& tickets = MyPlayer::Get()->GetOrCreateItem(ItemIDs::TICKET_REVIVE);
  return tickets->count() + tickets->param3();
}

}  // namespace

void Popup_PlayerDead::Created() {
  UIPopup::Created();
  deadAt = edgeClock.Time();
  toggleAutoUseReviveTicket->SetSilently(autoUseReviveTicket.Get());
  PlatformManager::LogEvent("Dead", {{"id", std::to_string(playState.map ? playState.map->id : 0)}});
}

void Popup_PlayerDead::HandleEvent(const GameEvent& event) {
  switch (event.type) {
    case GameEventType::SOCKET_DISCONNECTED:
    case GameEventType::EDGE_SOCKET_DISCONNECTED:
      return Hide();
    case GameEventType::MY_PLAYER_ITEM_UPDATED:
    case GameEventType::MY_UNIT_UPDATED:
    case GameEventType::MY_ROOM_UPDATED:
      return Refresh();
    default:
      return;
  }
}

void Popup_PlayerDead::Refresh() {
  bool isOver = Room::Get() && Room::Get()->State() > RoomState::PLAYING;
  bool isAlive = MyPlayerUnit::Get() && !MyPlayerUnit::Get()->IsDead();
  if (isOver || isAlive) return Hide();

  txtTimeLeft->node->SetActive(false);
  const ItemPtr& respawn = MyPlayer::Get() ? MyPlayer::Get()->GetItemByDataID(ItemIDs::AUTO_RESPAWN) : nullptr;
  if (respawn && respawn->param1() > edgeClock.Time()) {
    CountDown("Popup_PlayerDead_Countdown", respawn->param1(), false);
  }
  ShowWayToTown();
  ShowTicket();
}

void Popup_PlayerDead::CountDown(std::string_view formatKey, double until, bool usesTicket) {
  txtTimeLeft->node->SetActive(true);
  txtTimeLeft->formatKey = formatKey;
  txtTimeLeft->SetEndAction(this, [this, usesTicket] {
    if (usesTicket) OnRespawn(true, false, true);
  });
  txtTimeLeft->SetTargetTimeAt(until);
}

void Popup_PlayerDead::ShowWayToTown() {
  btLeave->node->SetActive(!HasTag(Tag::NO_RESPAWN_LEAVE));
  const ResourceMap* town = playState.map ? playState.map->GetLobbyMap() : nullptr;
  txtDesc->SetText(town ? L("Popup_PlayerDead_Desc_F", town->GetName()) : L("Popup_PlayerDead_Desc"));
  btLeave->node->GetInChildren<Label>()->SetText(town ? L("Popup_PlayerDead_Revive_F", town->GetName())
                                                      : L("Popup_PlayerDead_Revive"));
}

void Popup_PlayerDead::ShowTicket() {
  const ResourceItem* ticket = ResourceItem::Get(ItemIDs::TICKET_REVIVE);
  bool isAllowed = ticket && playState.map && !HasTag(Tag::NO_RESPAWN_TICKET);
  btUseReviveTicket->node->SetActive(isAllowed);
  toggleAutoUseReviveTicket->node->Parent()->SetActive(isAllowed);
  if (!isAllowed) return;

  int owned = OwnedTickets(), forAdverts = int(ticket->param1.Get(1));
  needsAD = forAdverts > 0 && forAdverts >= owned;
  std::string count = ticket->maxCount > 0 ? fmt::format("{}/{}", owned - forAdverts, ticket->maxCount - forAdverts)
                                           : std::to_string(owned - forAdverts);
  txtCount->SetText(needsAD ? ticket->name : ticket->name + " " + count);
  btUseReviveTicket->SetInteractable(owned > 0);
  if (owned <= 0 || needsAD || !autoUseReviveTicket.Get()) return;
  CountDown("Popup_PlayerDead_Countdown_ReviveTicket", deadAt + (MinRespawnDelay() > 0 ? MinRespawnDelay() : 1), true);
}

void Popup_PlayerDead::OnToggle(bool isOn) {
  autoUseReviveTicket.Set(isOn);
  Refresh();
  if (!isOn) return;
  auto answered = [this](int answer) {
    if (answer == OK) return;
    autoUseReviveTicket.Set(false);
    if (!Alive()) return;
    toggleAutoUseReviveTicket->SetSilently(false);
    Refresh();
  };
  GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Popup_PlayerDead_AutoUseReviveTicket_Alert"), answered);
}

// --- the way back

void Popup_PlayerDead::OnTicket() {
  if (!needsAD) return OnRespawn(true, false, false);
  auto watched = [this](bool isComplete) {
    if (isComplete && Alive()) OnRespawn(true, true, false);
  };
  PlatformManager::ShowVideoAD(this, watched, true);
}

void Popup_PlayerDead::OnRespawn(bool useTicket, bool isAD, bool ignoreRespawnDelay) {
  if (useTicket && !ignoreRespawnDelay && edgeClock.Time() < deadAt + MinRespawnDelay()) {
    return GameManager::Get().ShowToast(L("Popup_PlayerDead_MinRespawnDelay_Alert"));
  }
  if (std::exchange(revived, true)) return;
  if (useTicket || !HasTag(Tag::RESPAWN_SHOW_CONFIRM_WHEN_LOBBY)) return Send(useTicket, isAD);
  GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Confirm_RespawnToLobby"), [this](int answer) {
    if (!Alive()) return;
    if (answer == OK)
      Send(false, false);
    else
      revived = false;
  });
}

void Popup_PlayerDead::Send(bool useTicket, bool isAD) {
  network::RespawnNow request;
  request.set_use_ticket(useTicket);
  auto reply = [=, this](const network::RespawnNow::Result& result) {
    revived = false;
    if (useTicket && !isAD && MyPlayer::Get()) MyPlayer::Get()->temporaryGotItems.usedReviveTicket++;
    if (GameManager::Get().HandleCommonStatus(result)) PlatformManager::LogEvent("Revive");
  };
  SendPacketToEdge(request, reply, {.failed = [this](int) { revived = false; }});
}
