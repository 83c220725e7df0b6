#include "server/edge/MapFile.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/object/FieldTypes.h"

namespace {

Vec2 ReadPoint(pugi::xml_node element, const char* name, Vec2 otherwise) {
  Vec2 point = otherwise;
  ReadText(element.attribute(name).as_string(), point);
  return point;
}

// Where a node stands: turned as little as walls are, so its size and place are enough.
struct Placement {
  Vec2 position, scale{1, 1};

  Vec2 Of(Vec2 point) const { return position + point * scale; }
  Placement Of(pugi::xml_node node) const {
    Vec2 place = ReadPoint(node, "position", {node.attribute("x").as_float(), node.attribute("y").as_float()});
    return {Of(place), scale * ReadPoint(node, "scale", {1, 1})};
  }
};

MapFile::Wall ReadWall(pugi::xml_node collider, const Placement& place) {
  MapFile::Wall wall;
  std::istringstream points(collider.attribute("points").as_string());
  for (std::string point; points >> point;) ReadText(point, wall.emplace_back());
  Vec2 half = ReadPoint(collider, "size", {}) / 2;
  if (wall.empty()) wall = {{-half.x, -half.y}, {half.x, -half.y}, half, {-half.x, half.y}};
  for (Vec2& corner : wall) corner = place.Of(corner);
  return wall;
}

// All colliders of a node and of the parts that it is made of. Round ones count as boxes.
void FindWalls(pugi::xml_node parent, const Placement& place, std::vector<MapFile::Wall>& found) {
  for (pugi::xml_node node : parent.children()) {
    const std::string name = node.name();
    const Placement own = place.Of(node);
    if (name.ends_with("Collider")) {
      if (node.attribute("solid").as_bool()) found.push_back(ReadWall(node, own));
      continue;
    }
    pugi::xml_document part;
    auto text = ReadContent("maps/parts/" + name + ".xml");
    if (text && part.load_string(text->c_str())) FindWalls(part.document_element(), own, found);
    FindWalls(node, own, found);
  }
}

}  // namespace

MapFile::MapFile(const std::string& name) {
  pugi::xml_document file;
  auto text = ReadContent("maps/" + name + ".xml");
  if (!text || !file.load_string(text->c_str())) {
    LogWarning("There is no map {}", name);
    return;
  }
  pugi::xml_node root = file.document_element();
  Vec2 size = ReadPoint(root, "boundsSize", bounds.Size()), center = ReadPoint(root, "boundsOffset", {});
  bounds = {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
  FindWalls(root, {}, walls);
  for (pugi::xml_node place : root.find_child_by_attribute("name", "Places").children()) {
    places.push_back({place.attribute("name").as_string(), ReadPoint(place, "position", {})});
  }
}

std::vector<Vec2> MapFile::PlacesOf(const std::string& name) const {
  std::vector<Vec2> found;
  for (const Spot& place : places) {
    if (place.name == name) found.push_back(place.position);
  }
  return found;
}
