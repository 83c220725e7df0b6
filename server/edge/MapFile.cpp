#include "server/edge/MapFile.h"

#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/object/FieldTypes.h"

namespace {

Vec2 ReadPoint(pugi::xml_node element, const char* name, Vec2 otherwise) {
  Vec2 point = otherwise;
  ReadText(element.attribute(name).as_string(), point);
  return point;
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
