#pragma once
// The root of a map's file: how much of it is the field. It puts invisible walls around that.
//
//   <MapRoot2 boundsOffset="0 -3.5" boundsSize="38 55" paddingOffset="0 -3.5" padding="9 10" MapLight.color="#7680CE">
//     <minimapObjects target="Gate" minimapObjectTag="PORTAL"/>
//     <Node name="Places"> <Node name="Spawn" position="0 -1"/> ... </Node>
//     <MapNavigator name="PortalNext" .../>
//
// The local edge server reads the same file: players come in at `Spawn`, or where the spawner that they ask for stands.
#include <string_view>
#include <vector>

#include "engine/object/Node.h"
#include "world/FieldLayers.h"

ENUM(MinimapObjectTag, PORTAL, SPAWNER, SPAWNER_BLUE)

class MapRoot2 : public Component {
  FIELDS(Component, boundsOffset, boundsSize, innerBoundsOffset, innerBoundsSize, paddingOffset, padding, wallOffset,
         skillThroughWallSize, minimapMagnifier, minimapObjects)
 public:
  struct MinimapObject {
    RECORD(target, minimapObjectTag)
    Ref<Node> target;
    MinimapObjectTag minimapObjectTag = MinimapObjectTag::PORTAL;
  };

  // All in world units; offsets are centres.
  Vec2 boundsOffset, boundsSize{40, 60};    // where units can be
  Vec2 innerBoundsOffset, innerBoundsSize;  // a block in it where they cannot; none without a size
  Vec2 paddingOffset, padding{8, 8};        // what the camera and the minimap show beyond the bounds, on each side
  Vec2 wallOffset;                          // of all walls
  float skillThroughWallSize = 2;           // how far skills fly beyond what stops units
  int minimapMagnifier = 10;                // pixels of the minimap's picture
  std::vector<MinimapObject> minimapObjects;

  Vec2 boundsMin, boundsMax;  // what these say of the field,
  Vec2 paddedMin, paddedMax;  // and of what is shown; known once the map is there

  void CreateWall(float minX, float minY, float maxX, float maxY, std::string_view layer);  // a FieldLayer

  void Created() override;
  void Started() override;

 private:
  void CreateWalls();
  void CreateInnerWalls();
};
