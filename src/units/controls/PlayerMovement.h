#pragma once
// How the player's own unit moves, and what the edge server hears of it.
#include "units/skills/PlayerSkills.h"

class PlayerMovement : public PlayerSkills {
 public:
  void Move(Vec2 towards);  // in this physics step, at full speed
  Ref<Node> moveTarget;     // it walks left or right towards this, whatever Move says
  void StopMove(bool clearTarget = true);
  void DisableMove(float seconds) override;
  bool IsMoving() const { return moveVector != Vec2(); }
  void UpdateMove();                            // one step
  void SendUnitMove(bool fixPosition = false);  // tells the server at once
  void ClearUnitState() override { RemoveState(UnitState::RUNNING); }

  void HandleStateChanged() override;
  void HandleKnockbacked(const network::UnitKnockbacked& push) override;
  void Update() override;

 protected:
  void ReportMove();  // if it is time to

  bool moved = false, manuallyMoved = false;  // in this frame
  bool collided = false;                      // with what stood in its way, in the last step
  double moveDisabledUntil = 0;               // of the edge server

 private:
  void SlideAlongWalls();
  bool IsReversed() const;  // a buff lets it go the other way

  Vec2 moveVector;            // what the next step is asked for
  Vec2 knockback;             // its velocity
  double knockbackUntil = 0;  // of the edge server

  // What the server was told last
  float syncTimer = -1;  // seconds until it is told again
  Vec2 sentVelocity, sentDirection;
  int sentState = 0;
};
