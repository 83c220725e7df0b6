#pragma once
// A small window on the picture of the map: where the player is, who is near, and the ways out. A boss or a new mission
// that is further away stands at its edge. All marks are one drawing, since there may be a hundred units.
#include <optional>
#include <vector>

#include "engine/stage/Drawable.h"

class GameContainer;
class MovableUnit;
struct ResourceMap;

ENUM(MinimapMark, SPAWNER, SPAWNER_BLUE, PORTAL, ENEMY, NPC, PLAYER, QUEST, BOSS, Count)  // later ones lie above

// It draws what may stand out over the frame; a MinimapGround draws the rest.
class MinimapController : public Drawable {
  FIELDS(Drawable, mapSizeFitter, btSetFlag)
 public:
  float mapSizeFitter = 1.5f;  // pixels of the map's picture in a canvas unit
  Maybe<Node> btSetFlag;       // there in hunting fields only

  void InitMinimap(const ResourceMap& map);  // once it is there
  void UpdateMinimap();                      // to where everybody is now

  // From the middle of the map's picture; `clamped` to what the window shows of it.
  Vec2 AdjustedPosition(Vec2 place, bool clamped) const;
  bool IsOutsideMap(Vec2 place) const;  // the window

  void LateUpdate() override;
  void Draw(Painter& painter) override;
  void DrawGround(Painter& painter, Color color) const;

  static std::optional<MinimapMark> MarkOf(const MovableUnit& unit);
  // What is in the middle of the window. The picture scrolls until its edge, and stands still when it is smaller.
  static Vec2 Scroll(Vec2 followed, Vec2 picture, Vec2 window);

 private:
  struct Mark {
    MinimapMark kind;
    Vec2 place;  // in the world
  };

  Vec2 InWindow(Vec2 place, bool clamped = false) const;
  void DrawMark(Painter& painter, const Mark& mark) const;

  const ResourceMap* map = nullptr;
  Vec2 middle;               // of the window, on the picture
  std::vector<Mark> things;  // that stand on the map
  std::vector<Mark> marks;   // and all others
};

class MinimapGround : public Drawable {
  FIELDS(Drawable, minimap)
 public:
  Ref<MinimapController> minimap;

  void Draw(Painter& painter) override { minimap->DrawGround(painter, color); }
};
