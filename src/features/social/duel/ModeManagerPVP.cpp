// Over the yard for duels. The two who fight see only their time; the others also see who they are, and may watch them.
#include "core/Constants.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/messages/rooms.pb.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

class ModeManagerPVP : public ModeManagerBase {
  FIELDS(ModeManagerBase, goTitle, txtTitle, txtHint, goFighters, txtPlayerHome, txtPlayerAway, goClock, txtTimeLeft,
         txtObserve, btObserve)
  ACTIONS(OnObserve)
 public:
  void Refresh() override;
  void LateUpdate() override;

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.ContainsTag(Tag::MAKGORA); }
  void Initialize() override { WarnInTime(*txtTimeLeft, Warning::Last17Percent); }
  void OnObserve();

  bool isFighter = false;
  Ref<Node> goTitle, goFighters, goClock;
  Ref<Label> txtTitle, txtHint, txtPlayerHome, txtPlayerAway, txtObserve;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<AnimatedButton> btObserve;
};
REGISTER(ModeManagerPVP)

void ModeManagerPVP::Refresh() {
  using namespace Constants::TeamTag;
  const bool isStarted = State() >= RoomState::PLAYING;
  isFighter = false;
  for (const network::TPlayer& player : TRoom().players()) {
    const uint32_t team = player.game().team();
    if (!isStarted || (team != TEAM_HOME && team != TEAM_AWAY)) continue;
    (team == TEAM_HOME ? txtPlayerHome : txtPlayerAway)->SetLiteralText(player.public_().name());
    isFighter |= player.id() == Room::Get()->Me().id();
  }
  txtTitle->SetText(resMap->name);
  goTitle->SetActive(!isFighter);
  txtHint->node->SetActive(State() == RoomState::IDLE);
  goFighters->SetActive(isStarted && !isFighter);
  goClock->SetActive(isStarted);
  ShowCountdown(*txtTimeLeft);
  btObserve->node->SetActive(State() == RoomState::PLAYING && !isFighter);
  btExit->node->SetActive(!isFighter);

  GameContainer* field = GameContainer::Get();
  if (field && State() == RoomState::ENDED) field->ResetCameraTarget();
  bool watchesOther = field && field->observeTargetUnitID != 0 && field->observeTargetUnitID != MyPlayerUnit::id;
  txtObserve->SetText(watchesOther ? L("Panel_PVP_Observe_NextPlayer") : L("Panel_PVP_Observe"));
}

// Who fights sees both: the camera looks between them, as far as that leaves the hero well on the screen.
void ModeManagerPVP::LateUpdate() {
  constexpr float farthest = 4;  // world units
  GameContainer* field = GameContainer::Get();
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!IsShown() || !field || !field->camera || !me) return;
  float aside = 0;
  for (const MovableUnit* unit : field->Units()) {
    const bool isRival = isFighter && State() == RoomState::PLAYING && unit->UnitType() == MovableUnit::Type::PLAYER &&
                         !unit->isLocalPlayer && !unit->IsAllyWith(me);
    if (isRival) aside = std::clamp((unit->position.x - me->position.x) / 2, -farthest, farthest);
  }
  field->camera->targetOffset.x = aside;
}

void ModeManagerPVP::OnObserve() {
  GameContainer::Get()->ObserveNextTarget();
  Refresh();
}
