#pragma once
// Where things stand: screens on a canvas of fixed units, the world in front of the field camera.
#include "engine/draw/Picture.h"
#include "engine/object/Node.h"

// The canvas always holds at least this much; screens keep a column of this width in its middle.
constexpr Vec2 smallestCanvas{1080, 1920};
// World art on a screen, and world measures used there, count this many canvas units a world unit.
constexpr float CanvasUnitsPerWorldUnit = 76.8f;

// The parents of all screens: of the scene's, and of those that outlive scenes. Their middle is (0, 0).
Node* SceneCanvas();
Node* AlwaysCanvas();
bool IsOnCanvas(const Node& node);
// An area of the canvas in the measure of a node's children, seen from its pivot.
Rect SeenFrom(const Node& node, const Rect& canvas);

// What the window shows. The insets are covered by the phone's rounded corners and camera.
struct Screen {
  Vec2 pixels = smallestCanvas;
  Borders insets;              // pixels
  Vec2 size = smallestCanvas;  // canvas units
  float scale = 1;             // pixels a canvas unit

  bool IsLandscape() const { return pixels.x > pixels.y; }
  Rect SafeArea() const;  // canvas units
};
const Screen& TheScreen();
void SetScreen(Vec2 pixels, Borders insets = {});

struct FieldView {
  Vec2 center;
  float halfHeight = 12.5f;  // world units from the middle to the upper edge
};
inline FieldView fieldView;

// Through the field camera as it stands now.
Vec2 ToCanvas(Vec2 world);
Vec2 ToWorld(Vec2 canvas);
