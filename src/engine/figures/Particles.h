#pragma once
// Many small pictures that fly out of a node: sparks, petals, smoke, coins that gather on a button. Lengths are world
// units, so on a screen the node needs scale="76.8". Two numbers are a range from which each particle gets its own.
#include "engine/figures/Curve.h"
#include "engine/stage/Drawable.h"

class Particles : public Drawable {
  FIELDS(Drawable, picture, playing, rate, burst, seconds, warmUp, most, life, area, direction, spread, speed, gravity,
         drag, size, sizes, colors, turn, spin, aligned, additive, local, target, pull)
 public:
  const Picture* picture = nullptr;

  // --- when they come
  bool playing = true;  // from the moment at which the node becomes active
  float rate = 0;       // a second
  int burst = 0;        // at once, at the start
  float seconds = 0;    // how long they come; 0 = until Stop
  float warmUp = 0;     // begins as if it had played this long
  int most = 64;        // at the same time; the rest is left out

  // --- how each of them flies
  Vec2 life{1, 1};       // seconds
  Vec2 area;             // the box around the node in which they begin
  float direction = 90;  // degrees, counter-clockwise from the right
  float spread = 360;    // degrees
  Vec2 speed{1, 1};
  Vec2 gravity;
  float drag = 0;           // share of the speed that is lost in a second
  bool local = false;       // they move with the node
  Maybe<Node> target;       // all end there, wherever it is by then ...
  Curve<float> pull{0, 1};  // ... drawn to it like this over their life

  // --- how each of them looks
  Vec2 size{1, 1};        // shares of the picture's size
  Curve<float> sizes{1};  // over its life, times its size
  Curve<Color> colors{Color(), Color().WithAlpha(0)};
  Vec2 turn, spin;       // degrees, and degrees a second
  bool aligned = false;  // the picture's right side points where it flies
  bool additive = false;

  void Play();     // goes on if it plays already
  void Stop();     // no more come; those that fly fly on
  void Clear();    // they are gone
  void Restart();  // Clear and Play from the beginning
  static void RestartAll(Node& below);
  bool IsEmitting() const { return emitting; }
  bool IsVisible() const { return !particles.empty(); }

  void Activated() override;
  void Deactivated() override { Clear(); }
  void Follow() override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  // Where they fly: the root's directions in the node's scale, so that nothing turns with the node once it is out.
  struct Space {
    Matrix fromNode, toNode;
  };
  struct Particle {
    Vec2 at, velocity;
    float age, life, size, turn, spin;
  };

  Space SpaceNow() const;
  void Advance(float seconds, const Space& space);
  void Emit(const Space& space);
  float Random(Vec2 range);

  std::vector<Particle> particles;
  bool emitting = false;
  float played = 0, due = 0;  // seconds; particles that are still to come
  uint32_t seed = 0;
};
