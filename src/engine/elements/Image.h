#pragma once
#include "engine/controls/Contents.h"
#include "engine/draw/Shapes.h"
#include "engine/elements/Tones.h"

class Surface;

// A picture. It wishes the picture's own size. One with stretch borders fills its node, any other keeps its shape and
// stands in the middle.
class Image : public PictureHolder {
  FIELDS(PictureHolder, picture, tones, fills, share, shareWay, mirrorX, mirrorY, tiled, scroll, dark, light, optional)
 public:
  const Picture* picture = nullptr;  // see SetPicture
  Tones tones;                       // multiply the picture, as `color` does
  bool fills = false;                // the whole node, whatever the picture's shape
  // How much of it is seen, from 0 to 1. A picture with borders gets shorter and keeps its ends, another is cut.
  float share = 1;
  FillWay shareWay = FillWay::FromLeft;
  bool mirrorX = false, mirrorY = false;
  bool tiled = false;      // repeated in its own size
  Vec2 scroll;             // pictures a second, when tiled
  Color dark{0, 0, 0, 1};  // takes the place of black: white makes everything white
  bool light = false;      // added to what is below
  bool optional = false;   // without a picture it takes no room in a row or column
  bool isGrey = false;     // this picture alone, where `grey` of its node takes what lies below along

  void SetPicture(const Picture* to) override;

  void Activated() override;

  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  bool TakesRoom() const override { return picture || !optional; }
  bool IsHit(Vec2 point) const override { return picture && PictureHolder::IsHit(point); }
  void Draw(Painter& painter) override;

 private:
  Ref<Surface> ground;  // on which it stands

  Rect Place() const;
  Rect Shortened(Rect place) const;
};
