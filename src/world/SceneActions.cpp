// The camera of the field, and whom it follows.
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

void GameContainer::ResetCameraTarget(bool noTarget) {
  observeTargetUnitID = 0;
  if (!camera) return;
  MyPlayerUnit* mine = noTarget ? nullptr : MyPlayerUnit::Get();
  camera->target = mine ? mine->node : nullptr;
  camera->fixedUpdate = true;
}

void GameContainer::ObserveNextTarget() {
  bool onlyOthers = !HasTag(Tag::OBSERVER);
  if (onlyOthers && !HasTag(Tag::OBSERVER_ALIVE)) return;
  std::vector<MovableUnit*> players;
  for (MovableUnit* unit : Units()) {
    bool isSpectator = !unit->isLocalPlayer && unit->TUnit().team_tag() == Constants::TeamTag::NEUTRAL;
    bool isPlayer = unit->UnitType() == MovableUnit::Type::PLAYER && !unit->IsDead();
    if (isPlayer && !(onlyOthers && isSpectator)) players.push_back(unit);
  }
  if (players.empty()) return ResetCameraTarget();
  int64_t before = onlyOthers && observeTargetUnitID == 0 ? MyPlayerUnit::id : observeTargetUnitID;
  auto next = std::ranges::find(players, before, &MovableUnit::ID);
  if (next == players.end() || ++next == players.end()) next = players.begin();
  observeTargetUnitID = (*next)->ID();
  if (!camera) return;
  camera->target = (*next)->node;
  camera->fixedUpdate = false;
}
