#include "server/edge/MapFile.h"

#include <map>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/figures/Strewing.h"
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

std::vector<Vec2> ReadPoints(pugi::xml_node element, const char* name) {
  std::vector<Vec2> points;
  std::istringstream words(element.attribute(name).as_string());
  for (std::string word; words >> word;) ReadText(word, points.emplace_back());
  return points;
}

MapFile::Wall ReadWall(pugi::xml_node collider, const Placement& place) {
  MapFile::Wall wall = ReadPoints(collider, "points");
  Vec2 half = ReadPoint(collider, "size", {}) / 2;
  if (wall.empty()) wall = {{-half.x, -half.y}, {half.x, -half.y}, half, {-half.x, half.y}};
  for (Vec2& corner : wall) corner = place.Of(corner);
  return wall;
}

std::vector<Strewing::Place> ReadStrewing(pugi::xml_node strew) {
  Strewing strewing;
  strewing.area = ReadPoint(strew, "area", {});
  strewing.count = strew.attribute("count").as_int();
  strewing.line = ReadPoints(strew, "line");
  strewing.step = strew.attribute("step").as_float(strewing.step);
  strewing.drift = ReadPoint(strew, "drift", {});
  strewing.sizes = ReadPoint(strew, "sizes", strewing.sizes);
  strewing.turn = strew.attribute("turn").as_float();
  strewing.mirrored = strew.attribute("mirrored").as_bool(strewing.mirrored);
  strewing.seed = strew.attribute("seed").as_uint(strewing.seed);
  return strewing.Places();
}

// All colliders of a node and of the parts that it is made of. Round ones count as boxes.
class WallFinder {
 public:
  void Find(pugi::xml_node node, const Placement& own) {
    const std::string name = node.name();
    if (name.ends_with("Collider")) {
      if (node.attribute("solid").as_bool()) walls.push_back(ReadWall(node, own));
      return;
    }
    const std::vector<pugi::xml_node> children(node.begin(), node.end());
    if (name == "Strew" && !children.empty()) {
      size_t count = 0;
      for (const Strewing::Place& place : ReadStrewing(node))
        Find(children[count++ % children.size()], {own.Of(place.position), own.scale * place.scale});
      return;
    }
    for (const std::string& used : {name, std::string(node.attribute("use").as_string())}) {
      if (pugi::xml_node part = Part(used)) Find(part, own);
    }
    for (pugi::xml_node child : children) Find(child, own.Of(child));
  }

  std::vector<MapFile::Wall> walls;

 private:
  pugi::xml_node Part(const std::string& name) {
    auto [known, isNew] = parts.try_emplace(name);
    auto text = isNew && !name.empty() ? ReadContent("maps/parts/" + name + ".xml") : std::nullopt;
    if (text) known->second.load_string(text->c_str());
    return known->second.document_element();
  }

  std::map<std::string, pugi::xml_document> parts;
};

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
  WallFinder finder;
  finder.Find(root, {});
  walls = std::move(finder.walls);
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
