#pragma once
// A small window on the picture of the map: where the player is, who is near, and the ways out. A boss or a new mission
// that is further away stands at its edge. All marks are one drawing, since there may be a hundred units.
#include <list>
#include <optional>
#include <unordered_map>

#include "engine/stage/Drawable.h"

class GameContainer;
class MovableUnit;
struct ResourceMap;

ENUM(MinimapMark, SPAWNER, SPAWNER_BLUE, PORTAL, ENEMY, NPC, PLAYER, QUEST, BOSS, Count)  // later ones lie above

// One mark on the picture of the map
class MinimapMarker {
 public:
  explicit MinimapMarker(MinimapMark sprite) : icon(sprite) {}
  Vec2 position;  // from the middle of the map's picture

  void Initialize(MinimapMark sprite) { icon = sprite; }
  MinimapMark Icon() const { return icon; }
  // On: it lies over the window's frame, with an arrow to what is out there. `direction` leads from that to the player.
  void SetBubble(bool on, Vec2 direction = {});
  bool HasBubble() const { return hasBubble; }
  void Draw(Painter& painter, Vec2 at) const;

 private:
  MinimapMark icon;
  bool hasBubble = false;
  Vec2 ahead;
};

// It draws what may stand out over the frame; a MinimapGround draws the rest.
class MinimapController : public Drawable {
  FIELDS(Drawable, mapSizeFitter, btSetFlag)
 public:
  float mapSizeFitter = 1.5f;  // pixels of the map's picture in a canvas unit
  Maybe<Node> btSetFlag;       // there in hunting fields only

  static MinimapController* Get() { return instance.Get(); }  // that of the display
  void InitMinimap(const ResourceMap& map);                   // once it is there
  void UpdateMinimap();                                       // to where everybody is now

  // From the middle of the map's picture; `clamped` to what the window shows of it.
  Vec2 AdjustedPosition(Vec2 place, bool clamped = false) const;
  bool IsOutsideMap(Vec2 place) const;  // the window

  MinimapMarker& InstantiateMarker(MinimapMark sprite);  // on the picture of the map
  void ClearMarker(const MovableUnit& unit);             // it has gone

  void Created() override { instance = this; }
  void LateUpdate() override;
  void Draw(Painter& painter) override;
  void DrawGround(Painter& painter, Color color) const;

  static std::optional<MinimapMark> MarkOf(const MovableUnit& unit);
  // What is in the middle of the window. The picture scrolls until its edge, and stands still when it is smaller.
  static Vec2 Scroll(Vec2 followed, Vec2 picture, Vec2 window);

 private:
  Vec2 InWindow(Vec2 onPicture) const;
  void Show(const MovableUnit& unit, Vec2 followed);

  static inline Ref<MinimapController> instance;
  const ResourceMap* map = nullptr;
  Vec2 middle;                                             // of the window, on the picture
  std::list<MinimapMarker> markers;                        // in the order in which they are drawn
  std::unordered_map<int64_t, MinimapMarker*> markerPool;  // those of units, by their ids
};

class MinimapGround : public Drawable {
  FIELDS(Drawable, minimap)
 public:
  Ref<MinimapController> minimap;

  void Draw(Painter& painter) override { minimap->DrawGround(painter, color); }
};
