// The displays of the time-limited dungeons and of the mirror world.
#include "engine/elements/Plain.h"
#include "engine/figures/Particles.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "lobby/display/LobbyHud.h"
#include "modes/hud/ModeManagerBase.h"
#include "modes/timed/Popup_TimeLimited_BuyTime.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

// The player's own time, and the room's countdown for a boss
class TimedManager : public ModeManagerBase {
  FIELDS(ModeManagerBase, txtTimeLeft, goBossTimer, txtBossTimer)
  ACTIONS(OnExtend)
 public:
  void Refresh() override {
    txtTimeLeft->SetTargetTimeAt(Room::Get()->Me().game().timer_until_at());
    goBossTimer->SetActive(TRoom().timer() > 0);
    txtBossTimer->SetTargetTimeAt(TRoom().timer_until_at());
  }

 protected:
  void Initialize() override {
    txtBossTimer->SetEndAction(this, [this] { goBossTimer->SetActive(false); });
    Run(ShowParty());
  }

 private:
  static Routine ShowParty() {
    co_await Frames(1);
    if (Panel_BulletinBoard::Get()) Panel_BulletinBoard::Get()->SetTimeLimitedParty();
  }
  std::string LeaveKey() const override { return "TimeLimited_Alert"; }
  void OnRoomStateWillEnded(Room&) override { GameManager::Get().ShowCenterLabel(L("TimeLimited_TimeIsUp")); }
  void OnExtend() { Popup_TimeLimited_BuyTime::Show(); }

  Ref<TextTimeLeft> txtTimeLeft, txtBossTimer;
  Ref<Node> goBossTimer;
};

class ModeManagerTimeLimited final : public TimedManager {
  FIELDS(TimedManager, objBossSpawnCounter, imgBossSpawnFilled, fxBossSpawn, objScore, txtNowLevel, imgLevelLock,
         txtScore, sliderScore, spriteLock, spriteUnlock)
 public:
  void Refresh() override {
    TimedManager::Refresh();
    objBossSpawnCounter->SetActive(resMap->timeLimitedUnitDeadThreshold > 0);
    objScore->SetActive(resMap->requiredScore.Count() > 0);
    if (objBossSpawnCounter->IsActiveSelf() && State() == RoomState::PLAYING)
      RefreshCounter(TRoom().mode_variables().kill());
    if (objScore->IsActiveSelf()) RefreshScore(TRoom().mode_variables());
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override {
    return map.type == MapType::TIME_LIMITED || map.type == MapType::TIME_LIMITED_WORLD;
  }

  void RefreshCounter(int left) {
    if (std::exchange(wasCounting, left > 0) && left == 0) fxBossSpawn->Restart();
    const int unit = resMap->uiBossSpawnSliderUnit;
    if (unit > 0 ? left % unit != 0 : left != 0) return;
    imgBossSpawnFilled->share = 1 - Ratio(float(left), float(resMap->timeLimitedUnitDeadThreshold));
  }

  void RefreshScore(const network::TRoomModeVariables& variables) {
    const int levels = resMap->requiredScore.Count() + 1, level = variables.level();
    const int required = resMap->requiredScore.Get(level);
    const float ratio = level >= levels ? 1 : Ratio(float(variables.score()), float(required));
    txtNowLevel->SetText(L("Panel_TimeLimited_NowLevel", level, levels));
    txtScore->SetText(level < levels ? Utility::SFormat("{0}/{1} ({2:0}%)", variables.score(), required, ratio * 100)
                                     : "MAX");
    sliderScore->Set(ratio);
    imgLevelLock->SetPicture(TRoom().param1() == 1 ? spriteLock : spriteUnlock);
  }

  Ref<Node> objBossSpawnCounter, objScore;
  Ref<Arc> imgBossSpawnFilled;
  Ref<Particles> fxBossSpawn;
  Ref<Label> txtNowLevel, txtScore;
  Ref<Image> imgLevelLock;
  Ref<Bar> sliderScore;
  const Picture *spriteLock = nullptr, *spriteUnlock = nullptr;
  bool wasCounting = false;
};
REGISTER(ModeManagerTimeLimited)

// Its map has the nodes "MirrorMap", "RealMap" and "Mirror"; the last with "Idle1" to "Idle3" and the shards "Anim".
class ModeManagerTimeLimited_MirrorWorld final : public TimedManager {
  FIELDS(TimedManager, txtStageDesc, animScreenEffect)
 public:
  void Refresh() override {
    TimedManager::Refresh();
    RefreshMirror();
    const int stage = TRoom().mode_variables().stage(), before = std::exchange(prevStage, stage);
    if (Node* root = OnMap("MirrorMap")) root->SetActive(stage < 3);
    if (Node* root = OnMap("RealMap")) root->SetActive(stage > 2);
    txtStageDesc->SetText(stage == 1   ? L("TimeLimited_Stage1")
                          : stage == 2 ? L("TimeLimited_Stage2")
                          : stage == 3 ? L("TimeLimited_Stage3")
                                       : "");
    if ((before == 2 && stage == 3) || (before == 3 && stage == 1)) BreakScreen();
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::TIME_LIMITED_REALM; }

  static Node* OnMap(std::string_view name) {
    GameContainer* field = GameContainer::Get();
    return field && field->mapRoot ? field->mapRoot->node->Find(name).Get() : nullptr;
  }

  // The mirror stands in the inspector like a unit whose health is the score that is missing.
  void RefreshMirror() {
    network::TUnit fake;
    fake.set_id(INT64_MAX);
    fake.set_name(L("MirrorFakeUnit"));
    fake.set_max_hp(resMap->requiredScore.Get(1));
    fake.set_hp(std::max<int64_t>(fake.max_hp() - TRoom().mode_variables().score(), 0));
    const float ratio = Ratio(float(fake.hp()), float(fake.max_hp())), before = std::exchange(prevHPRatio, ratio);
    if (LobbyHud::Get() && (ratio > 0 || before > 0)) LobbyHud::Get()->unitInspector->Show(fake, false);

    Node* mirror = OnMap("Mirror");
    if (!mirror) return;
    mirror->Find("Idle1")->SetActive(ratio > 0.5f);
    mirror->Find("Idle2")->SetActive(ratio <= 0.5f && ratio > 0);
    mirror->Find("Idle3")->SetActive(ratio <= 0);
    const bool cracks = (ratio <= 0.5f && before > 0.5f) || (ratio <= 0 && before > 0);
    if (!cracks) return;
    GameManager::Get().PlayFX("Mirror_Quajajang");
    Shake(mirror, 0.4f, 0.25f);
    mirror->Find<Particles>("Anim")->Restart();
  }

  void BreakScreen() {
    GameManager::Get().PlayFX("Screen_Busugi");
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
  int prevStage = INT32_MIN;  // so that nothing breaks at the first look
  float prevHPRatio = std::numeric_limits<float>::lowest();
};
REGISTER(ModeManagerTimeLimited_MirrorWorld)
