// Each of content/maps becomes a small picture of itself, which the minimap shows: NAME_Minimap. It is drawn as the
// game draws the map, but for what floats above the ground.
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/object/FieldTypes.h"
#include "engine/object/Node.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace {

struct Map {
  std::string name;
  Vec2 center, size;  // of what the picture shows, as the map's root says
  float pixels;       // a world unit

  Map(const std::string& path, pugi::xml_node root) : name(std::filesystem::path(path).stem()) {
    Vec2 padding{8, 8};
    ReadText(root.attribute("boundsSize").value(), size);
    ReadText(root.attribute("padding").value(), padding);
    ReadText(root.attribute("paddingOffset").value(), center);
    size += padding * 2;
    pixels = root.attribute("minimapMagnifier").as_float(10);
  }
};

Pixels Draw(const Map& map) {
  SetScreen({std::floor(map.size.x * map.pixels), std::floor(map.size.y * map.pixels)});
  fieldView = {map.center, map.size.y / 2};
  Node* root = Instantiate(map.name, Scene());
  for (Node* part : root->Children()) {
    if (part->layer > Layer::Game) part->SetActive(false);
  }
  RunFrame();
  DrawStage(ActiveRenderer());
  root->Destroy();
  return ActiveRenderer().ReadFrame();
}

std::string DrawAll(const std::vector<Map>& maps) {
  setenv("SDL_VIDEODRIVER", "offscreen", true);
  spdlog::set_level(spdlog::level::off);  // the game's own classes are unknown here, and nothing of them is drawn
  SetContentFolder("build/content");
  Window window("minimaps", 2048, 2048);  // pictures use its lower left part
  for (const char* atlas : {"art/map.atlas", "art/fx.atlas"}) LoadAtlas(atlas);
  AtlasBuilder atlas;
  for (const Map& map : maps) {
    Pixels pixels = Draw(map);
    if (pixels.Empty()) throw std::runtime_error("nothing can be drawn: is libgl1-mesa-dri installed?");
    Vec2 size{float(pixels.width), float(pixels.height)};
    atlas.Add({.name = map.name + "_Minimap", .size = size}, std::move(pixels));
  }
  std::vector<uint8_t> bytes = atlas.Build();
  return {bytes.begin(), bytes.end()};
}

}  // namespace

void PackMinimaps(Target& target) {
  std::vector<Map> maps;
  std::string inputs = ReadText("tools/pack/Minimaps.cpp") + ReadText("tools/draw/map.js");
  for (const std::string& path : FilesBelow("content/maps", ".xml")) {
    inputs += ReadText(path);
    pugi::xml_document file;
    pugi::xml_node root = ReadXml(path, file);
    if (root.attribute("boundsSize")) maps.emplace_back(path, root);
  }
  target.Make("art/minimaps.atlas", inputs, [&] { return DrawAll(maps); });
}
