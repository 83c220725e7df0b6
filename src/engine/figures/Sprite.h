#pragma once
// Pictures that stand in the world, and what decides how they look there.
#include "engine/figures/SkeletonPlayer.h"
#include "engine/stage/Drawable.h"

// The light in which the sprites at and below its node stand: it multiplies their colours. The nearest one counts, so a
// group of pieces beside a lantern can have its own, and white keeps the map's light off what glows by itself.
class MapLight : public Component {
  FIELDS(Component, color)
 public:
  Color color;
};

// Stands on the pivot of its picture, in world size. When its node has a size of its own it fills that instead, and the
// picture is stretched or tiled. What glows in the picture is drawn over it, untouched by the map's light.
class Sprite : public Drawable {
  FIELDS(Drawable, picture, dark, grey, flip, tiled, additive)
 public:
  const Picture* picture = nullptr;
  Color dark{0, 0, 0};    // colours the dark texels of the picture
  float grey = 0;         // 1 = without any colour
  bool flip = false;      // mirrored from left to right, about the pivot
  bool tiled = false;     // repeated in its own size instead of stretched
  bool additive = false;  // added to what is below it, as light is; the map's light leaves it alone

  void Activated() override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 protected:
  float spread = 1;  // how large the picture is drawn

 private:
  void DrawOne(Painter& painter, const Picture& shown, Color32 tint) const;

  Ref<MapLight> light;
};

// Lies on the ground under everything that stands there, and shrinks while the figure above it jumps.
class Shadow : public Sprite {
  FIELDS(Sprite, figure, order)
 public:
  Maybe<SkeletonPlayer> figure;
  int order = 1000;  // in the layer Default, where the ground is drawn

  void Created() override;
  void Draw(Painter& painter) override;
};

// Makes its node sort with all that stands in the layer Game: what is lower on the screen is in front. The node and
// what is below it stay together.
class SortByY : public Component {
  FIELDS(Component, offset)
 public:
  float offset = 0;  // world units, for what does not stand at the node's own place

  void Activated() override;
  void Follow() override;
};
