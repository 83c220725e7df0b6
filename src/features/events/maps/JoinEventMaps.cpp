// The screens from which the maps of events are entered. Tickets for them are not sold here.
#include "core/ItemIDs.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "features/events/maps/EntryTime.h"
#include "features/events/parts/Parts.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "net/messages/rooms.pb.h"
#include "rules/Modes.h"
#include "shell/rooms/QuickMove.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"

void GetJoinableNextTime(Component* owner, const ResourceMap& map, std::function<void(std::optional<DateTime>)> done) {
  network::GetMapInfo request;
  request.add_map_ids(map.id);
  auto answered = [map = &map, done](const network::GetMapInfo::Result& result) {
    auto stub = std::ranges::find(result.maps(), map->id, &network::TMapStub::map_id);
    if (stub == result.maps().end()) return done({});
    std::vector<int> hours(stub->hours().begin(), stub->hours().end());
    std::erase_if(hours, [](int hour) { return hour < 0 || hour > 23; });
    if (hours.empty()) return done({});
    done(Utility::FromSeconds(GetEntryTime(hours, map->joinableUntil, edgeClock.Time())));
  };
  Load(owner, request, answered, {.failed = [done] { done({}); }, .withLoading = false});
}

class JoinEventScreen : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, txtModeDesc, timerEntry, btShop, btCreate)
  ACTIONS(OnShop, OnPass, OnRanking)

 public:
  void Started() override {
    if (!resMapSelected) return Hide();
    auto lines = Localizer::Get().GetList(Utility::SFormat("Popup_JoinEventMap_{0}_Desc", resMap->id));
    auto line = lines.begin();
    for (Node* cell : Utility::GetRecycleChildren(txtModeDesc->node, int(lines.size())))
      cell->Get<Label>()->SetText(*line++);
    btShop->node->SetActive(Shop());
    Popup_JoinRaidGodRoom::Started();
    if (resMap->joinableUntil > 0) LoadEntryTime();
  }

 protected:
  virtual const ResourceItem* Shop() const {
    const ItemRows& rows = ResourceManager::Get().GetItemsByType(ItemType::SYSTEM);
    auto found = std::ranges::find(rows, resMap->id, &ResourceItem::currentMapID);
    return found == rows.end() ? nullptr : *found;
  }
  virtual Verdict MayPlayNow() { return MayPlay(*resMapSelected, resTicket); }
  virtual void OnRanking() {
    constexpr int boardID = 110005;
    if (auto* board = ResourceItem::Get(boardID)) OpenScreen("Popup_Ranking:" + std::to_string(board->rankingID));
  }

  int64_t HeldTickets() const { return resTicket ? GetTicketCount(resTicket->id) : 0; }
  bool IsBeforeEntry() const { return timerEntry->TimeLeft() >= 1; }

  void RefreshBlockPlay() override {
    const Verdict mayPlay = QuickMove::debugModeNoLimit ? Verdict() : MayPlayNow();
    ShowBlockPlay(mayPlay);
    if (HeldTickets() < 1) btPlay->SetInteractable(false);
    btCreate->node->SetActive(resMapSelected->maxPlayers > 1);  // alone, every room is a new one
    btCreate->SetInteractable(mayPlay && HeldTickets() >= 1);
    if (!resTicket) return;
    SetTicketCountText(Utility::SFormat("{0}/{1}", HeldTickets(), resTicket->maxCount));
    SetTicketSprite(resTicket->sprite.Get());
  }

  Ref<TextTimeLeft> timerEntry;

 private:
  void LoadEntryTime(bool isAgain = false) {
    GetJoinableNextTime(this, *resMap, [=, this](std::optional<DateTime> next) {
      constexpr double tryAgainIn = 10;
      if (!next) return isAgain ? void(Run(AwaitClosing(edgeClock.Time() + tryAgainIn))) : Hide();
      timerEntry->SetEndAction(this, [this] { Redraw(); });
      const double opens = Utility::ToSeconds(*next);
      timerEntry->SetTargetTimeAt(opens);
      Redraw();
      Run(AwaitClosing(opens + resMap->joinableUntil));
    });
  }
  Routine AwaitClosing(double closes) {
    co_await Until{[closes] { return edgeClock.Time() >= closes; }};
    LoadEntryTime(true);
  }
  void OnShop() { ShowPopup("Popup_EventShop:" + std::to_string(Shop()->id)); }
  void OnPass() { ShowPopup("Popup_SeasonPass:2"); }

  Ref<Label> txtModeDesc;
  Ref<AnimatedButton> btShop, btCreate;
};

// With difficulties
class Popup_JoinEventMap : public JoinEventScreen {
  const ResourceItem* Shop() const override { return ResourceItem::Get(ItemIDs::YEAR_ONE_BOSS_EVENT_SHOP); }

  void OnRanking() override {
    for (const ResourceItem* board : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
      if (board->rankingID != resMapSelected->rankingID) continue;
      OpenScreen(board->group ? "Popup_Ranking:GROUP:" + std::to_string(board->group)
                              : "Popup_Ranking:" + std::to_string(board->rankingID));
      return;
    }
  }
};
REGISTER(Popup_JoinEventMap)

// One map, whose tickets count before its levels.
class JoinSeasonalMap : public JoinEventScreen {
  void Refresh() override {
    JoinEventScreen::Refresh();
    btSkip->node->SetActive(false);
  }

  Verdict MayPlayNow() override {
    const Verdict mayPlay = HeldTickets() < 1 ? tooFewTickets : HasLevelsFor(*MyPlayer::Get(), *resMap);
    return mayPlay && IsBeforeEntry() ? notAtThisHour : mayPlay;
  }
};

class Popup_JoinEventMap_Chuseok final : public JoinSeasonalMap {};
REGISTER(Popup_JoinEventMap_Chuseok)
class Popup_JoinEventMap_Halloween final : public JoinSeasonalMap {};
REGISTER(Popup_JoinEventMap_Halloween)
class Popup_JoinEventMap_Spring final : public JoinSeasonalMap {};
REGISTER(Popup_JoinEventMap_Spring)

// With difficulties
class Popup_JoinEventMap_Valentine final : public JoinEventScreen {
 public:
  Popup_JoinEventMap_Valentine() { KeepDifficultyAs("Popup_JoinEventMap_Valentine_Difficult"); }
};
REGISTER(Popup_JoinEventMap_Valentine)
