// The search for an opponent, and the one who was found: both teams, another search, the start of the match.
#include "core/Random.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "engine/input/ScreenChange.h"
#include "features/ranking/ladder/LadderParts.h"
#include "items/cells/Cell_Player.h"
#include "net/PushHandlers.h"
#include "net/StatusCode.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/RoomScenes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/GameTexts.h"

using Opponent = network::GetRankHonorOpponent::Result;

ENUM(MatchSide, OPPONENT, ME)

class Popup_Matching : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtTip)
 public:
  void Started() override {
    UIPopup::Started();
    txtTip->SetText(L(Utility::SFormat("Game_Tip_{0}", Utility::RandomRange(1, 4))));
    Run(CountDots());
  }

 private:
  Routine CountDots() {
    for (size_t dots = 0;; dots++) {
      txtTitle->SetText(L("Popup_Matching_Title") + std::string(dots % 4, '.'));
      co_await Seconds(0.5);
    }
  }

  Ref<Label> txtTitle, txtTip;
};
REGISTER(Popup_Matching)

class Popup_RankHonor_Matching : public UIPopup {
  FIELDS(UIPopup, tab, tabOffencePreset, cellPlayer, imgTier, txtPoint, stands, slots, btReroll, txtTimeLeftReroll,
         btBattle, imgTicket, txtTickets, txtTimeLeftBattle, panelAutoMode, txtTimeLeftAutoMode)
  ACTIONS(Reroll, PlayBattle, OnAutoModeExit)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  void Initialize(const Opponent& given) {
    constexpr double autoStartsIn = 5;
    const bool isFirst = !offer.has_opponent();
    MeansAnother(node);  // this opponent, and the next price
    offer = given;
    tab->SelectSilently(MatchSide::OPPONENT);
    txtTimeLeftBattle->SetEndAction(this, [this] { Hide(); });
    txtTimeLeftBattle->SetTargetTimeAt(
        {edgeClock, edgeClock.ServerTime() + GameData::Get().GetFloat("Popup_RankHonor_Matching_AutoCancelSecond", 0)});
    Redraw();
    if (!isFirst || !Ladder::autoMode) return;
    panelAutoMode->SetActive(true);
    txtTimeLeftAutoMode->SetEndAction(this, [this] { Run(PlayByItself()); });
    txtTimeLeftAutoMode->SetTargetTimeAt({edgeClock, edgeClock.ServerTime() + autoStartsIn});
  }

  void Started() override {
    if (!offer.has_opponent()) return Hide();
    UIPopup::Started();
    tab->onChanged.Set(this, [this] { Redraw(); });
    tabOffencePreset->onChanged.Set(this, [this] {
      GameManager::Get().ShowToast(L("Popup_RankHonor_Content_OffencePreset_Select", tabOffencePreset->Selected() + 1));
      Redraw();
    });
  }

  void Refresh() override {
    const bool isMe = tab->Value<MatchSide>() == MatchSide::ME;
    const network::TPlayerPublic& player = isMe ? MyPlayer::Get()->Public() : offer.opponent().public_();
    const TeamItems team = isMe ? MyTeam() : offer.opponent_preset_detail();
    cellPlayer->Refresh(player);
    cellPlayer->txtLevel->SetText(Utility::GetPlayerLevelText(player));
    imgTier->SetPicture(GetTierSprite(player.rank_point()));
    txtPoint->SetLiteralText(std::to_string(player.rank_point()));
    tabOffencePreset->node->SetActive(isMe);
    stands->Show(team);
    slots->Show(team);
    ShowSearchPrice(*btReroll->node);
    ShowSearchCooldown(*txtTimeLeftReroll, this, [this] { Redraw(); });
    ShowTickets(*imgTicket, *txtTickets);
    btReroll->SetInteractable(!IsUnderWay());
    btBattle->SetInteractable(!isJoining);
  }

  void OnCancel() override {
    leaving = Confirm(this, L("Popup_RankHonor_Matching_Content_LeaveAlert_Desc"), [this] {
      Ladder::autoMode = false;
      Hide();
    });
    leaving->SetTitle(L("Popup_RankHonor_Matching_Content_LeaveAlert"));
  }

 private:
  TeamItems MyTeam() { return Ladder::MyItemsOf(Ladder::MyTeam(tabOffencePreset->Selected() + 1)); }

  void Reroll() {
    network::GetRankHonorOpponent request;
    request.set_prev_player_id(offer.opponent().id());
    Ask(this, request);  // the reply shows itself, see ShowOpponent
  }

  void PlayBattle() {
    roomHooks.leaveGame([screen = Ref<Popup_RankHonor_Matching>(this)] {
      if (screen) screen->OpenRoom();
    });
  }

  // The reply takes the player into the room by itself.
  void OpenRoom() {
    const ResourceMap* arena = ResourceMap::Get(MapIDs::RANK_HONOR);
    if (IsUnderWay() || !arena) return;
    network::CreateRoom request;
    request.set_map_id(arena->id);
    request.set_mode(arena->mode);
    request.set_rank_mode(true);
    request.set_opponent_player_id(offer.opponent().id());
    *request.mutable_my_stats() = offer.my_stats();
    *request.mutable_opponent_stats() = offer.opponent_stats();
    *request.mutable_my_preset_detail() = MyTeam();
    *request.mutable_opponent_preset_detail() = offer.opponent_preset_detail();
    OnAutoModeExit();
    isJoining = true;
    Redraw();
    auto reply = [this](const network::JoinRoom::Result& result) {
      isJoining = StatusCode::IsSuccess(result.status()) && result.has_room();  // a refusal is silent
      Redraw();
    };
    auto failed = [this](int status) {
      isJoining = false;
      Redraw();
      const bool isThere = playState.map && playState.map->id == MapIDs::RANK_HONOR;
      if (!isThere) clientHooks.showFailure(status);
    };
    SendPacketToEdge(request, reply, {.failed = failed, .withLoading = true, .checkPopupDestroyed = true});
  }

  // Another opponent may just be on the way, or the player is about to leave.
  Routine PlayByItself() {
    co_await Until{[this] { return !IsUnderWay() && !leaving; }};
    if (panelAutoMode->IsActive()) PlayBattle();
  }

  void OnAutoModeExit() { panelAutoMode->SetActive(false); }
  bool IsUnderWay() const { return isJoining || IsAsking(this); }

  Ref<UITabBar_Old> tab, tabOffencePreset;
  Ref<Cell_Player> cellPlayer;
  Ref<Image> imgTier, imgTicket;
  Ref<Label> txtPoint, txtTickets;
  Ref<TeamStands> stands;
  Ref<TeamSlots> slots;
  Ref<AnimatedButton> btReroll, btBattle;
  Ref<TextTimeLeft> txtTimeLeftReroll, txtTimeLeftBattle, txtTimeLeftAutoMode;
  Ref<Node> panelAutoMode;

  Opponent offer;
  bool isJoining = false;    // a room answers as for every join, and takes the player away
  Ref<Popup_Alert> leaving;  // asks whether the player wants to
};
REGISTER(Popup_RankHonor_Matching)

static void ShowOpponent(const Opponent& offer) {
  GameManager& game = GameManager::Get();
  game.HideLoading();
  if (!StatusCode::IsSuccess(offer.status())) return offer.message().empty() ? void() : game.ShowToast(offer.message());
  game.HideAllPopupByType<Popup_Matching>();
  auto screen = game.GetPopup<Popup_RankHonor_Matching>();
  (screen ? screen : game.ShowPopup<Popup_RankHonor_Matching>())->Initialize(offer);
}

const PushHandlers pushes{ShowOpponent};
