#include "modes/results/ResultScreen.h"

#include <fmt/format.h>

#include "core/Parse.h"
#include "core/TownMap.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "items/RewardRules.h"
#include "modes/join/JoinRules.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "rules/RoomKinds.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "world/Room.h"

// Cut, not rounded. 75.67f lies just below 75.67.
static double InHundredths(float seconds) {
  constexpr double slack = 1e-7;
  return std::floor(double(seconds) * 100 * (1 + slack)) / 100;
}

static std::string InMinutes(int minutes, std::string_view secondsFormat, double seconds) {
  const std::string text = Utility::SFormat(secondsFormat, seconds);
  return minutes > 0 ? Utility::SFormat("{0}m {1}", minutes, text) : text;
}

std::string GetPlayTimeText(float elapsedTime) {
  const double time = InHundredths(elapsedTime);
  const int minutes = Saturate<int>(time / 60);
  return InMinutes(minutes, "{0:0}s", time - 60.0 * minutes);
}

// Boards count whole seconds.
std::string GetExactPlayTimeText(float elapsedTime, const ResourceMap& map) {
  const double time = InHundredths(elapsedTime);
  const int minutes = Saturate<int>(time / 60);
  const double exact = time - 60.0 * minutes;
  return InMinutes(minutes, "{0:0.##}s", map.rankingID > 0 ? std::floor(exact) : exact);
}

ItemList GetMyRewards(const network::TRoom& room) {
  const network::TPlayer* me = FindPlayer(room, MyPlayer::Get()->ID());
  if (!me) return {};
  ItemList items = ToPointers(me->game().rewards());
  std::erase_if(items, [&](const ItemPtr& item) { return item->data_id() == me->public_().avatar().data_id(); });
  Utility::UpdateAddItems(items);
  return items;
}

// --- The way back

namespace {

// It outlives the scene in which the result was shown.
struct Homecoming final : EventListener {
  Homecoming() { gameEvents.AddListener(this); }

  void HandleEvent(const GameEvent& event) override {
    if (event.type != GameEventType::MAP_LOADED) return;
    std::string wanted = std::exchange(link, {});
    if (!wanted.empty() && playState.map && playState.map->id == MapIDs::LOBBY) OpenScreen(wanted);
  }

  std::string link;
};

}  // namespace

void ReturnToTown(std::string link, OwnedCall<bool> done) {
  static Homecoming& homecoming = *new Homecoming;
  QuickMove::JoinTown({.done = {nullptr, [link, done](bool hasEntered) {
                                  if (hasEntered) homecoming.link = link;
                                  done(hasEntered);
                                }}});
}

// --- The screen

void ResultScreen::Started() {
  resMap = Room::Get() && Room::Get()->Map() ? Room::Get()->Map() : playState.map;
  if (!Room::Get() || !resMap) return Hide();
  txtMap->SetText(resMap->name);
  if (!ended) ended = std::make_shared<network::TRoom>(Room::Get()->TRoom());
  Initialize(*ended);
  UIPopup::Started();
}

void ResultScreen::Refresh() {
  const bool isNextOn = Room::Get() && Room::Get()->IsStarted();
  followsRoom &= Room::Get() && !isNextOn;
  if (followsRoom) ended = std::make_shared<network::TRoom>(Room::Get()->TRoom());
  InitRewards();
  InitAgain();
  if (!isNextOn) return;
  btAgain->node->SetActive(true);  // who still reads has paid, and stands in the fight behind it
  btAgain->SetInteractable(true);
}

void ResultScreen::InitRewards() {
  ItemList items = GetMyRewards(*ended);
  objReward->SetActive(!items.empty());
  if (rewardTable) rewardTable->Show(items);
}

void ResultScreen::InitAgain() { btAgain->node->SetActive(false); }

void ResultScreen::ShowOutcome(bool isWin) {
  goWin->SetActive(isWin);
  goLose->SetActive(!isWin);
}

std::string ResultScreen::JoinScreen() const {
  const RoomKind& kind = RoomKindOf(resMap->type);
  if (kind.goesOnAtItsDoor) {
    const ResourceMap* door = ResourceMap::Get(resMap->group);
    return door ? door->popupName : "";
  }
  return *kind.goesOnAt ? fmt::format("{}:{}", kind.goesOnAt, resMap->id) : "";
}

void ResultScreen::OnTown() {
  followsRoom = false;
  ReturnToTown(JoinScreen());
}

// Closed, it would leave the player in a room that is over, without a way out.
void ResultScreen::OnCancel() {
  const bool isOver = resMap && (resMap->maxPlayers < 2 || !btAgain || !btAgain->node->IsActiveSelf());
  if (!isOver) return UIPopup::OnCancel();
  PlayClick();
  OnTown();
}

void ResultScreen::OnAgain() {
  if (resMap->maxPlayers > 1) return UIPopup::OnCancel();  // the party stays together
  const ResourceItem* ticket = ResourceItem::Get(resMap->ticket);
  if (ticket && GetTicketCount(ticket->id) < 1) {
    return Popup_Raid_BuyTicket::Show(*ticket, {this, [this](bool hasBought) { waitEdgeServerLogin = hasBought; }});
  }
  auto wait = [this](bool isOnTheWay) {
    followsRoom = !isOnTheWay;
    if (Alive()) btAgain->SetInteractable(!isOnTheWay);
  };
  QuickMove::JoinRoom(*resMap, {.done = {this, wait}});
  wait(QuickMove::IsLoading());
}

void ResultScreen::HandleEvent(const GameEvent& event) {
  if (resMap && event.type == GameEventType::EDGE_SERVER_LOGINED && std::exchange(waitEdgeServerLogin, false))
    OnAgain();
}
