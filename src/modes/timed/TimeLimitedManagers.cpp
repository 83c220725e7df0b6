// The displays of the time-limited dungeons and of the mirror world.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/elements/Plain.h"
#include "engine/figures/Particles.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "lobby/display/LobbyHud.h"
#include "modes/hud/ModeManagerBase.h"
#include "modes/timed/Popup_TimeLimited_BuyTime.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Rooms.h"
#include "shell/Sounds.h"
#include "shell/player/PlayState.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

// The player's own time, and the room's countdown for a boss
class TimedManager : public ModeManagerBase {
  FIELDS(ModeManagerBase, txtTimeLeft, goBossTimer, txtBossTimer)
  ACTIONS(OnExtend)
 public:
  void Refresh() override {
    txtTimeLeft->SetTargetTimeAt({edgeClock, Room::Get()->MyTRoomPlayer().game().timer_until_at()});
    txtBossTimer->SetTargetTimeAt({edgeClock, TRoom().timer_until_at()});
    const bool hasEnded = txtBossTimer->TargetTimeAt() && txtBossTimer->Time() < 0;
    goBossTimer->SetActive(TRoom().timer() > 0 && !hasEnded);
  }

 protected:
  std::string LeaveKey() const override { return "TimeLimited_Alert"; }
  void Initialize() override {
    btExit->node->SetActive(true);
    txtBossTimer->SetEndAction(this, [this] { goBossTimer->SetActive(false); });
    Run(ShowParty());
  }

 private:
  static Routine ShowParty() {
    co_await Frames(1);
    if (Panel_BulletinBoard::Get()) Panel_BulletinBoard::Get()->SetTimeLimitedParty();
  }
  void OnExtend() { Popup_TimeLimited_BuyTime::Show(); }

  Ref<TextTimeLeft> txtTimeLeft, txtBossTimer;
  Ref<Node> goBossTimer;
};

// How near the next boss is, to which the room counts its kills down. The outer ring fills over the first half of them,
// the inner one over the second, and the disc over all, by whole steps of so many monsters.
class BossSpawnLeftCount final : public EventBehaviour {
  FIELDS(EventBehaviour, maskOutline, maskInline, maskInCircle, fxOutline, fxInline, fxInCircle)
 public:
  // At each count, since a whole step may pass between two pictures.
  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_MODE_VARIABLES_UPDATED) Refresh();
  }
  void Refresh() override {
    const Room* room = Room::Get();
    if (!playState.map || !room || room->State() != RoomState::PLAYING) return;
    const int all = playState.map->timeLimitedUnitDeadThreshold, step = playState.map->uiBossSpawnSliderUnit;
    if (all <= 0) return;
    const int left = room->TRoom().mode_variables().kill();
    const float halves = 2 * Clamp01(1 - Ratio(float(left), float(all)));
    if (step > 0 ? left % step == 0 : left == 0) {
      maskOutline->share = Clamp01(halves);
      maskInline->share = Clamp01(halves - 1);
      maskInCircle->share = halves / 2;
    }
    const float before = std::exchange(lastHalves, halves);
    if (before >= 0 && before < 1 && halves >= 1) fxOutline->Restart();
    if (before >= 0 && before < 2 && halves >= 2) {
      for (auto& fx : {fxOutline, fxInline, fxInCircle}) fx->Restart();
    }
  }

 private:
  Ref<Arc> maskOutline, maskInline, maskInCircle;
  Ref<Particles> fxOutline, fxInline, fxInCircle;
  float lastHalves = -1;  // none yet
};
REGISTER(BossSpawnLeftCount)

class ModeManagerTimeLimited final : public TimedManager {
  FIELDS(TimedManager, objBossSpawnCounter, objScore, txtNowLevel, imgLevelLock, txtScore, sliderScore, spriteLock,
         spriteUnlock)
 public:
  void Refresh() override {
    TimedManager::Refresh();
    objBossSpawnCounter->SetActive(resMap->timeLimitedUnitDeadThreshold > 0);
    objScore->SetActive(resMap->requiredScore.Count() > 0);
    if (objScore->IsActiveSelf()) RefreshScore(TRoom().mode_variables());
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override {
    return map.type == MapType::TIME_LIMITED || map.type == MapType::TIME_LIMITED_WORLD;
  }

  void RefreshScore(const network::TRoomModeVariables& variables) {
    const int levels = resMap->requiredScore.Count() + 1, level = variables.level();
    const int required = resMap->requiredScore.Get(level);
    const float ratio = level >= levels ? 1 : Ratio(float(variables.score()), float(required));
    txtNowLevel->SetText(L("Panel_TimeLimited_NowLevel", level, levels));
    txtScore->SetText(level < levels ? Utility::SFormat("{0}/{1} ({2:0}%)", variables.score(), required, ratio * 100)
                                     : "MAX");
    sliderScore->Set(ratio);
    imgLevelLock->SetPicture(IsLevelLocked(TRoom()) ? spriteLock : spriteUnlock);
  }

  Ref<Node> objBossSpawnCounter, objScore;
  Ref<Label> txtNowLevel, txtScore;
  Ref<Image> imgLevelLock;
  Ref<Bar> sliderScore;
  const Picture *spriteLock = nullptr, *spriteUnlock = nullptr;
};
REGISTER(ModeManagerTimeLimited)

// Its map has the nodes "MirrorMap", "RealMap" and "Mirror"; the last with "Idle1" to "Idle3" and the shards "Anim".
class ModeManagerTimeLimited_MirrorWorld final : public TimedManager {
  FIELDS(TimedManager, txtStageDesc, animScreenEffect)
 public:
  void Refresh() override {
    if (!TRoom().has_mode_variables()) return;
    TimedManager::Refresh();
    ShowMirror();
    const int stage = TRoom().mode_variables().stage();
    if (Node* root = OnMap("MirrorMap")) root->SetActive(stage < 3);
    if (Node* root = OnMap("RealMap")) root->SetActive(stage > 2);
    txtStageDesc->SetText(stage == 1   ? L("TimeLimited_Stage1")
                          : stage == 2 ? L("TimeLimited_Stage2")
                          : stage == 3 ? L("TimeLimited_Stage3")
                                       : "");
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::TIME_LIMITED_REALM; }

  static Node* OnMap(std::string_view name) {
    GameContainer* field = GameContainer::Get();
    return field && field->mapRoot ? field->mapRoot->node->Find(name).Get() : nullptr;
  }

  void Initialize() override {
    TimedManager::Initialize();
    FollowVariables();
  }
  void OnModeVariablesUpdated(const network::TRoomModeVariables&) override { FollowVariables(); }

  // Nothing breaks when the player comes to a mirror that has cracked before.
  void FollowVariables() {
    if (!TRoom().has_mode_variables()) return;
    const int stage = TRoom().mode_variables().stage(), stageBefore = std::exchange(prevStage, stage);
    if ((stageBefore == 2 && stage == 3) || (stageBefore == 3 && stage == 1)) BreakScreen();
    const float left = MirrorLeft(), before = std::exchange(prevHPRatio, left);
    if ((left <= 0.5f && before > 0.5f) || (left <= 0 && before > 0)) Crack();
  }

  float MirrorLeft() const {
    return 1 - Ratio(float(TRoom().mode_variables().score()), float(resMap->requiredScore.Get(1)));
  }

  void ShowMirror() {
    const float left = MirrorLeft();
    Inspect();
    Node* mirror = OnMap("Mirror");
    if (!mirror) return;
    mirror->Find("Idle1")->SetActive(left > 0.5f);
    mirror->Find("Idle2")->SetActive(left <= 0.5f && left > 0);
    mirror->Find("Idle3")->SetActive(left <= 0);
  }

  // The mirror stands in the inspector like a unit whose health is the score that is missing.
  void Inspect() {
    network::TUnit fake;
    fake.set_id(INT64_MAX);
    fake.set_name(L("MirrorFakeUnit"));
    fake.set_max_hp(resMap->requiredScore.Get(1));
    fake.set_hp(std::max<int64_t>(fake.max_hp() - TRoom().mode_variables().score(), 0));
    if (!LobbyHud::Get()) return;
    LobbyHud::Get()->unitInspector->UpdateHP(fake, false);
    LobbyHud::Get()->unitInspector->UpdateShield(fake);
  }

  void Crack() {
    Node* mirror = OnMap("Mirror");
    if (!mirror) return;
    PlayFX("Mirror_Quajajang");
    Shake(mirror, 0.4f, 0.25f);
    mirror->Find<Particles>("Anim")->Restart();
  }

  void BreakScreen() {
    PlayFX("Screen_Busugi");
    StopTweens(animScreenEffect.Get());
    animScreenEffect->SetActive(true);
    animScreenEffect->opacity = 1;
    Particles::RestartAll(*animScreenEffect);
    FadeTo(animScreenEffect.Get(), 0, 0.7f).SetDelay(0.4f).Then([glass = animScreenEffect] {
      glass->SetActive(false);
    });
  }

  Ref<Label> txtStageDesc;
  Ref<Node> animScreenEffect;
  int prevStage = std::numeric_limits<int>::lowest();
  float prevHPRatio = std::numeric_limits<float>::lowest();
};
REGISTER(ModeManagerTimeLimited_MirrorWorld)
