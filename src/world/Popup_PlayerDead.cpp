#include "world/Popup_PlayerDead.h"

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/RoomMode.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "rules/ItemParams.h"
#include "rules/Maps.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "world/OnceInField.h"
#include "world/Room.h"

REGISTER(Popup_PlayerDead)

constexpr const char *countdownKey = "Popup_PlayerDead_Countdown",
                     *ticketCountdownKey = "Popup_PlayerDead_Countdown_ReviveTicket";

static bool HasTag(Tag tag) { return playState.map && playState.map->ContainsTag(tag); }

static float MinRespawnDelay() { return playState.map ? playState.map->minRespawnDelay : 0; }

int Popup_PlayerDead::OwnedTickets() {
  if (!MyPlayer::Get()) return 0;
  const ItemPtr& tickets = MyPlayer::Get()->GetOrCreateItem(ItemIDs::TICKET_REVIVE);
  return tickets->count() + ExtraTickets(*tickets);
}

void Popup_PlayerDead::Initialize() {
  toggleAutoUseReviveTicket->SetIsOnWithoutNotify(autoUseReviveTicket.Get());
  deadAt = worldClock.ServerTime();
  isAskingAboutAuto = hasTriedAuto = false;
  Redraw();
  PlatformManager::LogEvent("Dead", {{"id", std::to_string(playState.map ? playState.map->id : 0)}});
}

void Popup_PlayerDead::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  if (event.type == SOCKET_DISCONNECTED || event.type == EDGE_SOCKET_DISCONNECTED) Hide();
}

void Popup_PlayerDead::Refresh() {
  autoTicketAt = 0;
  bool isOver = Room::Get() && Room::Get()->State() > RoomState::PLAYING;
  bool isAlive = MyPlayerUnit::Get() && !MyPlayerUnit::Get()->IsDead();
  if (isOver || isAlive) return Hide();

  txtTimeLeft->node->SetActive(false);
  const ItemPtr& respawn = MyPlayer::Get() ? MyPlayer::Get()->GetItemByDataID(ItemIDs::AUTO_RESPAWN) : nullptr;
  const ServerMoment byItself(edgeClock, respawn ? RespawnsAt(*respawn) : 0);
  if (byItself.IsAhead()) CountDown(countdownKey, byItself);
  ShowWayToTown();
  ShowTicket();
}

void Popup_PlayerDead::CountDown(std::string_view formatKey, ServerMoment until) {
  txtTimeLeft->node->SetActive(true);
  txtTimeLeft->formatKey = formatKey;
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
  if (!isAllowed) return;

  int owned = OwnedTickets(), forAdverts = TicketsForAdverts(*ticket);
  needsAD = forAdverts > 0 && forAdverts >= owned;
  txtAD->node->Parent()->SetActive(needsAD);
  txtAD->SetText(ticket->name);
  txtCount->node->Parent()->SetActive(!needsAD);
  txtCount->SetText(Utility::SFormat("{0} {1}/{2}", ticket->name, owned - forAdverts, ticket->maxCount - forAdverts));
  btUseReviveTicket->GetInteractor().Update(owned > 0).Apply();
  if (owned <= 0 || needsAD || !autoUseReviveTicket.Get() || isAskingAboutAuto || hasTriedAuto) return;
  autoTicketAt = deadAt + (MinRespawnDelay() > 0 ? MinRespawnDelay() : 1);
  CountDown(L(ticketCountdownKey) == ticketCountdownKey ? countdownKey : ticketCountdownKey,
            {worldClock, autoTicketAt});
}

// No ticket is used before the player has said yes, nor at the next death when the question has gone with its screen.
void Popup_PlayerDead::OnToggle(bool isOn) {
  autoUseReviveTicket.Set(false);
  isAskingAboutAuto = isOn;
  if (!isOn) return Redraw();
  auto answered = [this](int answer) {
    autoUseReviveTicket.Set(answer == OK);
    if (!Alive()) return;
    isAskingAboutAuto = false;
    toggleAutoUseReviveTicket->SetIsOnWithoutNotify(answer == OK);
    Redraw();
  };
  GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Popup_PlayerDead_AutoUseReviveTicket_Alert"), answered);
}

// --- the way back

// Once: after a refusal the player decides.
void Popup_PlayerDead::Update() {
  if (autoTicketAt <= 0 || worldClock.ServerTime() < autoTicketAt || IsAsking(this) ||
      std::exchange(hasTriedAuto, true))
    return;
  OnRespawn(WayBack::TicketByItself);
}

void Popup_PlayerDead::OnTicket() {
  if (!needsAD) return OnRespawn(WayBack::Ticket);
  // The countdown went on behind it, and may have led to town, or be on the way there. And who was helped up meanwhile
  // may have fallen again.
  auto goBack = [this, memory = Keep(this), playerID = MyPlayer::Get()->ID()] {
    const bool isInTown = playState.map && IsTown(*playState.map), isDown = MyPlayerUnit::Get()->IsDead();
    if ((isDown || isInTown) && MyPlayer::Get()->ID() == playerID) OnRespawn(WayBack::Advert);
  };
  const auto arrive = platformHooks.ownsAdFree() ? OnceInField : OnceBackInField;  // who is spared it was never away
  auto watched = [arrive, goBack](bool isComplete) {
    if (isComplete) arrive(goBack);
  };
  PlatformManager::ShowVideoAD(nullptr, watched, true);
}

void Popup_PlayerDead::OnRespawn(WayBack way) {
  const bool isDelayed = way == WayBack::Ticket || way == WayBack::Advert;
  if (isDelayed && worldClock.ServerTime() < deadAt + MinRespawnDelay()) {
    return GameManager::Get().ShowToast(L("Popup_PlayerDead_MinRespawnDelay_Alert"));
  }
  if (way == WayBack::Advert || way == WayBack::TicketByItself) PlayClick();  // else a button has just done so
  if (way != WayBack::Town || !HasTag(Tag::RESPAWN_SHOW_CONFIRM_WHEN_LOBBY)) return Send(way);
  Confirm(this, L("Confirm_RespawnToLobby"), [this, way] { Send(way); });
}

void Popup_PlayerDead::Send(WayBack way) {
  network::RespawnNow request;
  request.set_use_ticket(way != WayBack::Town);
  // The unit is alive, and the screen has gone, before the reply comes.
  auto done = [=](auto&) {
    const bool isOwnTicket = way == WayBack::Ticket || way == WayBack::TicketByItself;
    if (isOwnTicket && MyPlayer::Get()) MyPlayer::Get()->temporaryGotItems.usedReviveTicket++;
    PlatformManager::LogEvent("Revive");
  };
  // Somebody may have helped in the same moment, and nobody has asked for what happens by itself.
  const auto notice = way == WayBack::TicketByItself ? GameManager::Notice::None : GameManager::Notice::Alert;
  const AskOptions options{.withLoading = false, .notice = notice, .outlives = true, .server = EdgeClient::Get()};
  Alive() ? Ask(this, request, done, options) : Load(nullptr, request, done, options);
}
