// content/art: what tools/draw has made of NAME.js and the SVG files in NAME/ become the atlas NAME, and NAME.BODY for
// each body and each of its skins. How bodies are put together goes into one file.
#include <fmt/format.h>

#include <array>
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "pack/Drawings.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace fs = std::filesystem;

namespace {

using Entry = pugi::xml_node;  // of parts.xml, or the root of an SVG file that was written by hand

template <size_t count>
std::array<float, count> Numbers(Entry entry, const char* name) {
  std::array<float, count> numbers{};
  std::istringstream words(entry.attribute(name).value());
  for (float& number : numbers) words >> number;
  return numbers;
}

Drawing Read(Entry entry, const std::string& name, const std::string& path) {
  Drawing drawing{.svg = ReadText(path), .pixels = entry.attribute("pixels").as_float(1)};
  pugi::xml_document file;
  Entry svg = ReadXml(path, file);
  Picture& picture = drawing.picture;
  picture.name = name;
  picture.size = {svg.attribute("width").as_float(), svg.attribute("height").as_float()};
  if (entry.attribute("pivot")) {
    auto [x, y] = Numbers<2>(entry, "pivot");
    picture.pivot = {x, y};
  }
  auto [left, top, right, bottom] = Numbers<4>(entry, "stretch");
  picture.stretch = {left, top, right, bottom};
  return drawing;
}

using Atlases = std::map<std::string, std::vector<Drawing>>;

// The atlas that it or what it belongs to names
std::string AtlasOf(Entry entry) {
  while (entry && !entry.attribute("atlas")) entry = entry.parent();
  return entry.attribute("atlas").value();
}

void AddDrawn(const std::string& folder, Entry parts, Atlases& atlases) {
  auto add = [&](Entry entry, const std::string& picture) -> Drawing& {
    return atlases[AtlasOf(entry)].emplace_back(Read(entry, picture, folder + picture + ".svg"));
  };
  for (auto& found : parts.select_nodes(".//Picture | .//Part[@picture]")) {
    Entry entry = found.node();
    std::string light = entry.attribute("light").value();
    add(entry, entry.attribute(entry.name() == std::string_view("Part") ? "picture" : "name").value()).light = light;
    if (!light.empty()) add(entry, light);
  }
}

// Gives back its bodies.
std::string PackFeature(const std::string& name, Target& target) {
  Atlases atlases;
  std::ostringstream bodies;
  if (fs::exists("content/art/" + name + ".js")) {
    pugi::xml_document file;
    std::string folder = "build/art/" + name + "/";
    Entry parts = ReadXml(folder + "parts.xml", file);
    AddDrawn(folder, parts, atlases);
    for (Entry body : parts.children("Body")) body.print(bodies, "  ");
  }
  for (const std::string& path : FilesBelow("content/art/" + name, ".svg")) {
    pugi::xml_document file;
    atlases[""].push_back(Read(ReadXml(path, file), fs::path(path).stem(), path));
  }
  for (auto& [atlas, drawings] : atlases) PackDrawings(atlas.empty() ? name : name + "." + atlas, drawings, target);
  return bodies.str();
}

}  // namespace

void PackArt(Target& target) {
  std::set<std::string> names;
  for (const fs::directory_entry& entry : fs::directory_iterator("content/art")) names.insert(entry.path().stem());
  std::vector<std::string> bodies(names.size());
  InParallel(names.size(), [&](size_t i) { bodies[i] = PackFeature(*std::next(names.begin(), long(i)), target); });
  std::string all = fmt::format("<Bodies>\n{}</Bodies>\n", fmt::join(bodies, ""));
  target.Make("art/bodies.xml", all, [&] { return all; });
}
