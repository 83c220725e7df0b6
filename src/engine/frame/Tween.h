#pragma once
// Values that move over time: MoveTo(row, {0, 0}, 0.2f).SetEase(Ease::OutCubic).SetDelay(0.03f * i);
// A tween runs on while its target is inactive, and ends when that is destroyed.
#include <functional>
#include <memory>

#include "engine/base/Math.h"
#include "engine/frame/Ease.h"
#include "engine/object/Object.h"

class Component;
class Node;
struct TweenState;

class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenState> state);  // begins it, if its target lives

  Tween& SetEase(Ease ease);
  Tween& SetEase(std::function<float(float)> curve);  // from 0..1 to the share of the way
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count, bool backAndForth = false);  // -1: without end
  Tween& BackAndForth(int count = -1) { return SetLoops(count, true); }
  Tween& SetRealTime();                     // runs on when game time stands still
  Tween& From(Vec2 start);                  // else it starts at what the value is when the delay is over
  Tween& Then(std::function<void()> call);  // on completion only

  bool IsRunning() const;
  void Stop() { End(false); }
  void Finish() { End(true); }  // takes the end value, as if the time were over

  // The frame loop and nodes call these.
  static void Update();
  static void EndOn(const Node* target, bool completing);
  static void TargetEnded(Node& node);
  static void TakeEndValues(const Node& original, Node& copy);

 private:
  void End(bool completing);
  std::shared_ptr<TweenState> state;
};

Tween MoveTo(Node* node, Vec2 position, float seconds);
Tween MoveXTo(Node* node, float x, float seconds);
Tween MoveYTo(Node* node, float y, float seconds);
Tween MoveBy(Node* node, Vec2 way, float seconds);
Tween ScaleTo(Node* node, Vec2 scale, float seconds);
Tween ScaleTo(Node* node, float scale, float seconds);
Tween TurnTo(Node* node, float degrees, float seconds);  // through all turns
Tween SizeTo(Node* node, Vec2 size, float seconds);
Tween FadeTo(Node* node, float opacity, float seconds);
// Any value: `set` hears it every frame while `target` lives.
Tween Animate(Component* target, float from, float to, float seconds, std::function<void(float)> set);
// Shakes the node around its place, ever less, and puts it back. With less `randomness` (degrees) it keeps to one line.
Tween Shake(Node* node, float seconds, float strength, int vibrations = 10, float randomness = 90);
// Grows by `by` and swings back.
Tween Punch(Node* node, Vec2 by, float seconds, int vibrations = 10);

inline void StopTweens(const Node* target) { Tween::EndOn(target, false); }
inline void FinishTweens(const Node* target) { Tween::EndOn(target, true); }
Vec2 RestingScale(const Node& node);  // once no tween changes it any more
