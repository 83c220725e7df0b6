// The display of a run in the abyss, the boss's fall, and the result.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/elements/Bar.h"
#include "modes/hud/ModeManagerBase.h"
#include "modes/results/ResultScreen.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "rules/Modes.h"
#include "shell/GameManager.h"
#include "world/GameContainer.h"

static float ProgressOf(const ResourceMap& map, const network::TRoom& room) {
  return GetScoreProgress(map, room.mode_variables().level(), room.mode_variables().score());
}

static void ShowResult(const network::TRoom& ended);

class ModeManagerChaos final : public ModeManagerBase {
  FIELDS(ModeManagerBase, panelIdle, panelPlaying, txtMapTitle, txtPlayerCount, btPlay, btInvite, scoreGauge, timer,
         txtRespawnRemainCount)
 public:
  void Refresh() override {
    const int state = State();
    const bool isWaiting = state < RoomState::PLAYING;
    const bool mayStart = IsMaster() && (state == RoomState::IDLE || state == RoomState::ENDED);
    panelIdle->SetActive(isWaiting);
    panelPlaying->SetActive(state == RoomState::PLAYING);
    txtMapTitle->SetText(resMap->name);
    txtPlayerCount->SetText(L("Room_Players", TRoom().players_size(), TRoom().max_players()));
    if (isWaiting) txtRespawnRemainCount->SetText(L("Panel_MultiRaid_RespawnCount", GetRespawnsAllowed()));
    if (state == RoomState::PLAYING) ShowRespawnsLeft();
    ShowCountdown(*timer);
    scoreGauge->Set(ProgressOf(*resMap, TRoom()));
    btPlay->node->SetActive(mayStart);
    btInvite->node->SetActive(mayStart && TRoom().players_size() < TRoom().max_players());
    btExit->node->SetActive(!Room::Get()->IsStarted() || resMap->showExit);
  }

  void HandleEvent(const GameEvent& event) override {
    ModeManagerBase::HandleEvent(event);
    if (!IsShown() || !GameContainer::Get()) return;
    if (event.type == GameEventType::BOSS_UNIT_UPDATED) {
      if (auto* boss = event.args[0].As<Ref<MovableUnit>>()) bossUnit = *boss;
    } else if (event.type == GameEventType::UNIT_LEFT) {
      const auto* kind = event.args[1].As<ResourceUnit>();
      const Vec2* place = GameContainer::Get()->leftUnitPos.TryGetValue(event.args[0].Number());
      if (kind && kind->ContainsTag(Tag::BOSS) && place) lastBossPos = *place;
    }
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::CHAOS; }
  void Initialize() override { ShowRespawnsLeft(); }  // also to who comes back after the end

  // Those of a run that has ended stay, whoever leaves then.
  void ShowRespawnsLeft() { txtRespawnRemainCount->SetText(GetRespawnText(GetRespawnsAllowed(), NeverNegative)); }

  // The field runs the end, since this display is hidden meanwhile.
  void OnRoomStateEnded(Room& room) override {
    if (bossUnit) lastBossPos = bossUnit->node->GlobalPosition();
    const bool isCleared = room.TRoom().winner_team_tag() != 0;
    if (isCleared && !lastBossPos) LogWarning("[ModeManagerChaos] Boss position is Null");
    GameContainer::Get()->Run(
        ShowEnd(room.TRoom(), isCleared ? lastBossPos : std::nullopt, resMap->gameResultShowDelay));
  }

  static Routine ShowEnd(network::TRoom ended, std::optional<Vec2> bossPlace, float delay) {
    if (bossPlace) {
      co_await ShowFall(*bossPlace);
      co_await Seconds(delay);
    }
    ShowResult(ended);
  }

  static Routine ShowFall(Vec2 place) {
    constexpr float cameraMoves = 1.5f;
    const Ref<GameContainer> field = GameContainer::Get();
    struct Restriction {
      Ref<GameContainer> field;
      ~Restriction() {
        if (field) field->Run(field->Restrict({}));
      }
    } const restriction{field};
    auto& won = Room::Get()->MyTRoomPlayer().game().rewards();
    const std::vector<network::TItem> rewards(won.begin(), won.end());
    co_await field->Restrict(onlyLooksOn);
    co_await field->MoveCamera(place, {.duration = cameraMoves, .ease = Ease::InOutSine});
    co_await field->SpawnDropItems(place, rewards, 0);
    co_await field->MoveCameraToPlayer({.duration = cameraMoves, .ease = Ease::InOutSine});
  }

  Ref<Node> panelIdle, panelPlaying;
  Ref<Label> txtMapTitle, txtPlayerCount, txtRespawnRemainCount;
  Ref<AnimatedButton> btPlay, btInvite;
  Ref<Bar> scoreGauge;
  Ref<TextTimeLeft> timer;

  Ref<MovableUnit> bossUnit;
  std::optional<Vec2> lastBossPos;
};
REGISTER(ModeManagerChaos)

class Popup_GameResult_Chaos final : public ResultScreen {
  FIELDS(ResultScreen, txtTime, txtProgress, sliderProgress, panelBossKill)
 public:
  void OnCancel() override { UIPopup::OnCancel(); }  // the party may begin again

 private:
  void Initialize(const network::TRoom& room) override {
    const bool isWin = room.winner_team_tag() != 0;
    ShowOutcome(isWin);
    PlayFX(isWin ? "result_win" : "result_lose");
    txtTime->SetText(GetPlayTimeText(room.elapsed_time()));
    sliderProgress->Set(ProgressOf(*resMap, room));
    txtProgress->SetText(Utility::SFormat("{0}%", int(sliderProgress->Value() * 100)));
    panelBossKill->SetActive(isWin);
  }

  std::string JoinScreen() const override {
    return resMap->type == MapType::CHAOS ? "Popup_JoinAbyssOfChaos:" + std::to_string(resMap->group) : "";
  }

  Ref<Label> txtTime, txtProgress;
  Ref<Bar> sliderProgress;
  Ref<Node> panelBossKill;
};
REGISTER(Popup_GameResult_Chaos)

static void ShowResult(const network::TRoom& ended) {
  if (Ref unread = GameManager::Get().GetPopup<Popup_GameResult_Chaos>()) unread->Hide();
  GameManager::Get().ShowPopup<Popup_GameResult_Chaos>()->ended =
      std::make_shared<network::TRoom>(ended);  // the next run may be on
}
