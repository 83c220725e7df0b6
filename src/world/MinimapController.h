#pragma once
// A small window on the picture of the map: where the player is, who is near, and the ways out. A boss that is further
// away stands at its edge. All of it is one drawing, since there may be a hundred units.
#include "engine/stage/Drawable.h"

class GameContainer;
class MapRoot2;

ENUM(MinimapMark, SPAWNER, SPAWNER_BLUE, ENEMY, NPC, PORTAL, PLAYER, BOSS, Count)  // later ones lie above

class MinimapController : public Drawable {
  FIELDS(Drawable, mapSizeFitter)
 public:
  float mapSizeFitter = 1.5f;  // pixels of the map's picture in a canvas unit

  void Draw(Painter& painter) override;

  // From the middle of the window. The picture scrolls until its edge, and stands still when it is smaller than that.
  static Vec2 Scroll(Vec2 followed, Vec2 picture, Vec2 window);

 private:
  void DrawMark(Painter& painter, MinimapMark mark, Vec2 place) const;
};
