// Each of content/maps becomes a small picture of itself, which the minimap shows: NAME_Minimap. It is drawn as the
// game draws the map, but for what floats above the ground.
#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/draw/Atlas.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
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
  for (Particles* drifting : root->AllInChildren<Particles>()) drifting->Clear();
  for (SkeletonPlayer* body : root->AllInChildren<SkeletonPlayer>()) body->SetPlayedSeconds(0, 0);
  for (Node* part : root->Children()) {
    if (part->layer > Layer::Game) part->SetActive(false);
  }
  RunFrame();
  DrawStage(ActiveRenderer());
  root->Destroy();
  return ActiveRenderer().ReadFrame();
}

// Opened for the first map that has changed
struct Studio {
  Studio() {
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    StopClock(0);  // the same map has the same bytes, so that nobody who has them downloads them again
    spdlog::set_level(spdlog::level::off);  // the game's own classes are unknown here, and nothing of them is drawn
    SetContentFolder("build/content");
    window.emplace("minimaps", 2048, 2048);  // pictures use its lower left part
    for (const std::string& file : ListContent("art"))
      if (file.ends_with(".atlas") && !file.starts_with("art/minimaps.")) LoadAtlas(file);
  }
  std::optional<Window> window;
};

std::string AtlasOf(const Map& map) {
  Pixels pixels = Draw(map);
  if (pixels.Empty()) throw std::runtime_error("nothing can be drawn: is libgl1-mesa-dri installed?");
  Vec2 size{float(pixels.width), float(pixels.height)};
  AtlasBuilder atlas;
  atlas.Add({.name = map.name + "_Minimap", .size = size}, std::move(pixels));
  std::vector<uint8_t> bytes = atlas.Build();
  return {bytes.begin(), bytes.end()};
}

// Parts of maps and pictures by their names
using Files = std::multimap<std::string, std::string, std::less<>>;

// The text of a file, and of all that it names.
void Gather(const std::string& path, Files& unused, std::string& inputs) {
  inputs += ReadText(path);
  if (!path.ends_with(".xml")) return;
  pugi::xml_document file;
  for (auto& found : ReadXml(path, file).select_nodes("//* | //@*")) {
    std::string name = found.attribute() ? found.attribute().value() : found.node().name();
    while (auto named = unused.extract(name.substr(name.rfind('/') + 1))) Gather(named.mapped(), unused, inputs);
  }
}

}  // namespace

void PackMinimaps(Target& target) {
  Files files;
  for (auto [folder, ending] :
       {std::pair{"build/content/maps", ".xml"}, {"build/art", ".svg"}, {"content/art", ".svg"}})
    for (const std::string& path : FilesBelow(folder, ending)) files.emplace(std::filesystem::path(path).stem(), path);
  std::optional<Studio> studio;
  for (const std::string& path : FilesBelow("build/content/maps", ".xml")) {
    pugi::xml_document file;
    pugi::xml_node root = ReadXml(path, file);
    if (!root.attribute("boundsSize")) continue;
    Map map(path, root);
    Files unused = files;
    std::string inputs = ReadText("tools/pack/Minimaps.cpp");
    Gather(path, unused, inputs);
    target.Make("art/minimaps." + map.name + ".atlas", inputs, [&] {
      if (!studio) studio.emplace();
      return AtlasOf(map);
    });
  }
}
