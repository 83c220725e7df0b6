#pragma once
// A small round window on the picture of the map: where the player is, who is near, and the ways out. A boss or a new
// mission that is further away stands at its edge. All of it is one drawing, since there may be a hundred units.
#include <optional>
#include <vector>

#include "engine/stage/Drawable.h"

class GameContainer;
class MovableUnit;

ENUM(MinimapMark, SPAWNER, SPAWNER_BLUE, PORTAL, ENEMY, NPC, PLAYER, QUEST, BOSS, Count)  // later ones lie above

class MinimapController : public Drawable {
  FIELDS(Drawable, mapSizeFitter, btSetFlag)
 public:
  float mapSizeFitter = 1.5f;  // pixels of the map's picture in a canvas unit
  Maybe<Node> btSetFlag;       // there in hunting fields only

  void LateUpdate() override;
  void Draw(Painter& painter) override;

  static std::optional<MinimapMark> MarkOf(const MovableUnit& unit);
  // From the middle of the window. The picture scrolls until its edge, and stands still when it is smaller than that.
  static Vec2 Scroll(Vec2 followed, Vec2 picture, Vec2 window);

 private:
  struct Mark {
    MinimapMark kind;
    Vec2 place;  // in the world
  };

  void FindMarks(GameContainer& field);
  void DrawMark(Painter& painter, MinimapMark mark, Vec2 place) const;

  Vec2 followed;  // by the camera; where that was last while it has nobody
  std::vector<Mark> marks;
};
