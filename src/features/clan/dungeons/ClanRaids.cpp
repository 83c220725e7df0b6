// The join screens of a clan's event and of its two raids.
#include "core/ItemIDs.h"
#include "core/Renew.h"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/clan/dungeons/Clanvars.h"
#include "features/shop/offers/OfferRules.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "modes/join/WeeklyGradeRow.h"
#include "net/messages/account.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "shell/rooms/QuickMove.h"
#include "ui/Nodes.h"

static GameManager& Game() { return GameManager::Get(); }

static void ShowRules(Node& line, std::string_view key) {
  const std::vector<std::string> texts = Localizer::Get().GetList(key);
  auto text = texts.begin();
  // The iterator moves along with the children, so there must not be more of them than texts.
  for (Node* one : Utility::GetRecycleChildren(&line, int(texts.size()))) one->GetInChildren<Label>()->SetText(*text++);
}

static bool CheckWeeklyLimit() {
  // Holding even one of this item means that the week's share is used up. The player is told here,
  // so callers just stop.
  if (MyPlayer::Get()->GetOrCreateItem(ItemIDs::CLAN_WEEK_LIMIT)->count() < 1) return true;
  Game().ShowAlert(L("Popup_JoinClanBossRaidRoom_AlertWeeklyLimit"));
  return false;
}

// --- The event, whose difficulties the clan opens by its victories

class Popup_JoinClan2ndEvent : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, txtName, btCreate, objRule, leftTime, sliderProgress)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  Popup_JoinClan2ndEvent() { KeepDifficultyAs("Popup_JoinClan2stEvent_Difficulty"); }

  void Started() override {
    if (!resMapSelected) return Hide();
    for (const ResourceMap* map : resMapsGrouped) {
      // Renew asks only for ids that are already keys, so every difficulty's variable is entered
      // before anything is loaded. Until the answer comes they count as 0.
      if (map->clanvarID > 0) clanvars.values.try_emplace(map->clanvarID);
    }
    Popup_JoinRaidGodRoom::Started();
    ShowRules(*objRule, "Popup_JoinClan2ndEvent_Desc");
    // The redraw runs Refresh, which sets the next midnight as the new target.
    leftTime->SetEndAction(this, [this] { Redraw(); });
  }

  void Refresh() override {
    Popup_JoinRaidGodRoom::Refresh();
    // Events redraw this screen often, but rooms and progress are asked for only when the selected
    // difficulty has changed.
    if (Utility::Renew(loadedMap, resMapSelected)) LoadDifficulty();
    btSkip->node->SetActive(false);
    txtName->SetText(resMapSelected->name);
    leftTime->SetTargetTimeAt(NextMidnight());
    const ResourceAchievement* goal = FindClanvarGoal(resMapSelected->clanvarID);
    // A difficulty without a goal shows an empty bar.
    sliderProgress->Set(goal ? Ratio(float(clanvars(goal->param1)), float(goal->completeParam1)) : 0);
  }

  bool CheckPlayable() { return CheckWeeklyLimit(); }

 private:
  void LoadDifficulty() {
    // Two separate requests go out, and either may be answered first. Only a failure of the one
    // for rooms closes the screen.
    clanvars.Renew(this);
    network::GetRooms request;
    request.set_map_id(resMapSelected->id);
    Load(this, request, {}, {.failed = [this] { Hide(); }, .server = EdgeClient::Get()});
  }

  void RefreshBlockPlay() override {
    std::string reason;
    // A missing ticket is named before missing victories. Map 7 would look for the text ending in
    // NoTicket_7 and otherwise use the general one.
    if (resTicket && !HasTickets()) {
      reason = LRaw(Utility::SFormat("Popup_JoinClanBossRaidRoom_NoTicket_{0}", resMap->id),
                    L("Popup_JoinClanBossRaidRoom_NoTicket"));
    } else if (!HasRequiredClanvars(*resMapSelected, clanvars)) {
      reason = L("Popup_JoinClanBossRaidRoom_ClientClanvar");
    }
    ShowBlockPlay(reason);
    // An empty reason means that nothing is in the way, so creating a room follows the same
    // verdict as playing.
    btCreate->SetInteractable(reason.empty());
  }

  Ref<Label> txtName;
  Ref<AnimatedButton> btCreate;
  Ref<Node> objRule;
  Ref<TextTimeLeft> leftTime;
  Ref<Slider> sliderProgress;
  Clanvars clanvars;
  const ResourceMap* loadedMap = nullptr;  // the difficulty whose rooms and progress have been asked for
};
REGISTER(Popup_JoinClan2ndEvent)

// --- What both raids share: a room that the master opens with the clan's ticket, and the week

class ClanRaidScreen : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, objRule, leftTime)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED, MY_CLAN_UPDATED)
 public:
  void Started() override {
    // This return ends only the base part, so the derived screens test resMapSelected again before
    // they load rooms.
    if (!resMapSelected) return Hide();
    Popup_JoinRaidGodRoom::Started();
    ShowRules(*objRule, "Popup_JoinClanBossRaidRoom_Desc");
    CountDown();
  }

  void LateUpdate() override {
    // The rest day and the week's last hour begin without any event from the server, so each new
    // hour on its clock redraws the screen.
    if (Utility::Renew(hour, CurrentHour())) Redraw();  // raids rest at the end of the week
  }

 protected:
  void LoadRooms() {
    network::GetRooms request;
    request.set_map_id(resMap->id);
    auto worked = [this](const network::GetRooms::Result& result) {
      // An empty answer still fills the optional. That difference matters: no value means not
      // known yet, while an empty list lets the master create a room.
      rooms.emplace(result.rooms().begin(), result.rooms().end());
      HandleRooms();
    };
    Load(this, request, worked, {.failed = [this] { Hide(); }, .server = EdgeClient::Get()});
  }

  // Called once `rooms` has been filled, for screens that must adapt to what came.
  virtual void HandleRooms() {}
  bool NeedsMaster() const { return resMap->clanTicket > 0; }
  bool HasRoom() const { return rooms && !rooms->empty(); }
  // False until the rooms have been answered, so the master is not offered a second room while one
  // may already be open.
  bool IsCreatable() const { return NeedsMaster() && rooms && rooms->empty() && MyPlayer::Get()->IsClanMaster(); }
  // The clan's ticket takes precedence over the player's wherever the map has one, and HasTicket
  // and GetCreateText count the same one.
  int TicketID() const { return NeedsMaster() ? resMap->clanTicket : resMap->ticket; }
  bool HasTicket() const { return GetTicketCount(TicketID()) > 0; }

  std::string GetCreateText() const {
    const int64_t held = GetTicketCount(TicketID());
    std::string count = Utility::SFormat(held < 1 ? "<color=#FF3434>{0}</color>" : "{0}", held);
    const ResourceItem* ticket = ResourceItem::Get(TicketID());
    if (ticket && ticket->maxCount > 0) count += Utility::SFormat("/{0}", ticket->maxCount);
    return L("Popup_JoinClanBossRaidRoom_CreateRoom", count);
  }

  void JoinClanRoom() {
    QuickMove::JoinRoomByMapID(resMapSelected->id, resMapSelected->mode, {.spawner = "", .done = RedrawIfRefused()});
  }
  OwnedCall<bool> RedrawIfRefused() {  // something else may have done so meanwhile, and switched Play off
    return {this, [this](bool hasEntered) {
              // Nothing is redrawn after a successful entry. The screen may have closed before the
              // answer, hence the test.
              if (!hasEntered && Alive()) Redraw();
            }};
  }

  std::optional<std::vector<network::TRoomStub>> rooms;  // none until they have come

 private:
  // Whole hours since the epoch: 7199 seconds give 1 and 7200 give 2, so the value changes exactly
  // on the hour.
  static int CurrentHour() { return int(worldClock.ServerTime() / 3600); }

  // To the end of this week, and then of the next
  void CountDown() {
    // The target is worked out from the server's date at each call, so calling this again when the
    // time is up moves it on by a week.
    leftTime->SetTargetTimeAt({worldClock, StartOfNextWeek(worldClock.ServerDateTime())});
    leftTime->SetEndAction(this, [this] {
      CountDown();
      Redraw();
    });
  }

  Ref<Node> objRule;
  Ref<TextTimeLeft> leftTime;
  int hour = CurrentHour();
};

// --- The raid with difficulties. Once there is a room, its map is the difficulty.

class Popup_JoinClanBossRaidRoom : public ClanRaidScreen {
  FIELDS(ClanRaidScreen, txtPlay, txtName, imgDifficultBar)
 public:
  Popup_JoinClanBossRaidRoom() { KeepDifficultyAs("Popup_JoinClanBossRaidRoom_Difficulty"); }
  void Started() override {
    ClanRaidScreen::Started();
    if (resMapSelected) LoadRooms();
  }

 private:
  void HandleRooms() override {
    if (!HasRoom()) return;
    // The open room decides the difficulty: if its map is third in the group, the index is 2. A
    // map outside the group falls back to 0.
    auto played = std::ranges::find(resMapsGrouped, ResourceMap::Get(rooms->front().map_id()));
    difficulty->Set(played == resMapsGrouped.end() ? 0 : int(played - resMapsGrouped.begin()));
  }

  void RefreshBlockPlay() override {
    if (imgTicket) imgTicket->node->Parent()->Parent()->SetActive(false);  // the button counts the tickets
    txtName->SetText(resMapSelected->name);
    imgDifficultBar->SetLook(HasRoom() ? "off" : "rest");
    txtPlay->SetText(IsCreatable() ? GetCreateText() : L("Popup_JoinClanBossRaidRoom_Join"));
    // Sunday is judged by the server's date, not the device's.
    const bool rests = IsSunday(worldClock.ServerDateTime()) && !GameManager::debugModeNoLimit;
    ShowBlockPlay(rests ? L("Popup_JoinClanBossRaidRoom_SundayLimit") : "");
    // This only ever switches Play off, so it cannot undo a block set just above. A master about
    // to create needs a ticket, and everybody else needs a room; before the rooms have come,
    // neither holds.
    if (!(IsCreatable() ? HasTicket() : HasRoom())) btPlay->SetInteractable(false);
  }

  void OnSetDifficult(int delta) override {
    // With a room open its map is fixed, so the arrows do nothing.
    if (!HasRoom()) ClanRaidScreen::OnSetDifficult(delta);
  }

  void OnJoin() override {
    if (!CheckWeeklyLimit()) return;
    // One button serves both cases: it joins unless this player can create the clan's room, which
    // is confirmed first.
    if (!IsCreatable()) return JoinClanRoom();
    Confirm(this, L("Popup_JoinClanBossRaidRoom_AlertCreateRoom"),
            [this] { QuickMove::CreateRoom(*resMapSelected, {.done = RedrawIfRefused()}); });
  }

  Ref<Label> txtPlay, txtName;
  Ref<Surface> imgDifficultBar;
};
REGISTER(Popup_JoinClanBossRaidRoom)

// --- The raid of one map, with the grades of the week

class Popup_JoinClanBossRaidRoom_SingleMap : public ClanRaidScreen {
  FIELDS(ClanRaidScreen, btCreate, txtCreate, weeklyGrade, imgBossPicture)
  ACTIONS(OnCreate, OnRanking)
 public:
  void Started() override {
    weeklyGrade->taken = [](const ItemList& items) {
      auto isContribution = [](const ItemPtr& item) { return item->data_id() == ItemIDs::CLAN_CONTRIBUTION; };
      // A reward that holds contribution also changes the clan's own figures, so the record is
      // fetched again. Other rewards need no request.
      if (std::ranges::any_of(items, isContribution)) Clan::GetClan({}, WithLoading);
    };
    ClanRaidScreen::Started();
    // Maps played with the player's own ticket never ask for rooms, so `rooms` stays without a
    // value and the tests below must not depend on it for them.
    if (resMapSelected && NeedsMaster()) LoadRooms();
  }

  // The base class's Refresh is not called, so whatever this screen shows must be set here.
  void Refresh() override {
    const ResourceUnit* unit = ResourceUnit::Get(resMapSelected->bossID);
    imgScene->SetPicture(resMap->spriteBar.Get());
    // The picture stands in only for a boss whose figure could not be shown. Without a unit there
    // is neither, and the test order keeps `unit` from being read when null.
    imgBossPicture->SetPicture(boss->Show(unit) || !unit ? nullptr : unit->sprite.Get());
    goBlockPlay->SetActive(CheckInvisibleTime() && !GameManager::debugModeNoLimit);
    InitPlayButton();
  }

 private:
  Maps Difficulties() const override { return {resMap}; }

  // With the player's own ticket both buttons show, and each needs that ticket. With the clan's
  // ticket just one shows: Create for a master when there is no room, otherwise Play, which then
  // needs a room but no ticket.
  void InitPlayButton() {
    constexpr const char* noTicket = "Popup_JoinClanBossRaidRoom_Toast_NoTicket";
    btCreate->node->SetActive(!NeedsMaster() || IsCreatable());
    btCreate->GetInteractor().Update(HasTicket(), noTicket).Apply();
    txtCreate->SetText(GetCreateText());
    btPlay->node->SetActive(!IsCreatable());
    btPlay->GetInteractor()
        .Update(NeedsMaster() || HasTicket(), noTicket)
        .Update(!NeedsMaster() || HasRoom(), "Popup_JoinClanBossRaidRoom_Toast_NoRooms")
        .Apply();
  }

  // True means closed: Refresh shows the block by it, and CheckPlayable refuses.
  static bool CheckInvisibleTime() { return IsLastHourOfWeek(worldClock.ServerDateTime()); }

  static bool CheckPlayable() {
    if (!CheckWeeklyLimit()) return false;
    if (!CheckInvisibleTime()) return true;
    Game().ShowAlert(L("Popup_JoinClanBossRaidRoom_NoEntry"));
    return false;
  }

  void OnJoin() override { JoinClanRoom(); }

  void OnCreate() {
    if (!NeedsMaster()) return QuickMove::CreateRoom(*resMap);
    Confirm(this, L("Popup_JoinClanBossRaidRoom_AlertCreateRoom"), [this] {
      // Checked after the answer and not before the question, since the last hour may begin while
      // the question stands open.
      if (CheckPlayable()) QuickMove::CreateRoom(*resMap);
    });
  }

  void OnRanking() { ShowClanRankings(); }

  Ref<AnimatedButton> btCreate;
  Ref<Label> txtCreate;
  Ref<WeeklyGradeRow> weeklyGrade;
  Ref<Image> imgBossPicture;
};
REGISTER(Popup_JoinClanBossRaidRoom_SingleMap)
