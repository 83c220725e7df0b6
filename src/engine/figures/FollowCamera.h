#pragma once
// Glides after a node of the field and decides what the field shows.
#include "engine/frame/Tween.h"
#include "engine/object/Node.h"

class FollowCamera : public Component {
  FIELDS(Component, speed, targetOffset, fixedUpdate, cameraShakeKappa, cameraShakeMu)
 public:
  Ref<Node> target;  // none: it stays where it is
  float speed = 3;   // the share of the way to the target that it goes in a second
  Vec2 targetOffset;
  bool fixedUpdate = true;        // follows in physics steps and is shown between them; false: in frames
  bool isPaused = false;          // it keeps its target, but stays where it is
  Rect limits;                    // the view stays inside; an axis on which it is not smaller is free
  float cameraShakeKappa = 1000;  // how hard the spring of a shake pulls back
  float cameraShakeMu = 10;       // how fast a shake calms down

  Vec2 Position() const { return position; }
  void SetPosition(Vec2 place);
  Vec2 Within(Vec2 place) const;  // the nearest one from where the view stays inside its limits
  // Lets go of the target and goes to the place, also beyond the limits. The tween can be waited for.
  Tween MoveTo(Vec2 place, float seconds);
  Tween ZoomTo(float halfHeight, float seconds);

  // In a random direction. A new shake takes over from the last one.
  void Shake(float velocity);
  void Shake2(float magnitude, float duration);  // does not calm down before its time is over

  void UpdatePosition(float seconds);  // the first one jumps to the target

  void Activated() override;
  void PhysicsStep() override;
  void LateUpdate() override;

 private:
  float Swing(float seconds);
  static void Direct();

  Vec2 position, before;  // now, and one physics step ago
  bool hasFollowed = false;
  float shakeAmount = 0, shakeVelocity = 0, steadySeconds = 0;
  Vec2 shakeDirection;
};
