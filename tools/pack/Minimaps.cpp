// Each of content/maps becomes a small picture of itself, which the minimap shows: NAME_Minimap. It is drawn as the
// game draws the map, but for what floats above the ground.
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "engine/draw/Atlas.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace {

// What the map's root says about the part of the world that its picture shows.
struct View {
  Vec2 center, size;
  float pixels;  // a world unit

  explicit View(const std::string& path) {
    pugi::xml_document file;
    pugi::xml_node root = ReadXml(path, file);
    size = Pair(root, "boundsSize", {40, 60}) + Pair(root, "padding", {8, 8}) * 2;
    center = Pair(root, "paddingOffset", {0, 0});
    pixels = root.attribute("minimapMagnifier").as_float(10);
  }

 private:
  static Vec2 Pair(pugi::xml_node root, const char* name, Vec2 value) {
    if (pugi::xml_attribute attribute = root.attribute(name)) {
      std::istringstream numbers(attribute.value());
      numbers >> value.x;
      if (numbers.peek() == ',') numbers.get();
      numbers >> value.y;
    }
    return value;
  }
};

Pixels DrawMap(const std::string& name, const View& view) {
  SetScreen({std::floor(view.size.x * view.pixels), std::floor(view.size.y * view.pixels)});
  fieldView = {view.center, view.size.y / 2};
  Node* map = Instantiate(name, Scene());
  for (Node* part : map->Children()) {
    if (part->layer > Layer::Game) part->SetActive(false);
  }
  RunFrame();
  DrawStage(ActiveRenderer());
  map->Destroy();
  return ActiveRenderer().ReadFrame();
}

std::string DrawMaps(const std::vector<std::string>& paths) {
  setenv("SDL_VIDEODRIVER", "offscreen", true);
  //  spdlog::set_level(spdlog::level::off);  // the game's own classes are unknown here, and nothing of them is drawn
  SetContentFolder("build/content");
  Window window("minimaps", 2048, 2048);  // pictures use its lower left part
  for (const char* atlas : {"art/map.atlas", "art/fx.atlas"}) LoadAtlas(atlas);
  AtlasBuilder atlas;
  for (const std::string& path : paths) {
    std::string name = std::filesystem::path(path).stem();
    Pixels pixels = DrawMap(name, View(path));
    if (pixels.Empty()) throw std::runtime_error("nothing can be drawn: is libgl1-mesa-dri installed?");
    Vec2 size{float(pixels.width), float(pixels.height)};
    atlas.Add({.name = name + "_Minimap", .size = size}, std::move(pixels));
  }
  std::vector<uint8_t> bytes = atlas.Build();
  return {bytes.begin(), bytes.end()};
}

}  // namespace

void PackMinimaps(Target& target) {
  std::vector<std::string> maps;
  std::string inputs = ReadText("tools/pack/Minimaps.cpp") + ReadText("tools/draw/map.js");
  for (const std::string& path : FilesBelow("content/maps", ".xml")) {
    inputs += ReadText(path);
    if (path.find("/parts/") == path.npos) maps.push_back(path);
  }
  target.Make("art/minimaps.atlas", inputs, [&] { return DrawMaps(maps); });
}
