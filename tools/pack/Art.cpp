// content/art: the pictures that parts.xml lists become an atlas for each folder, its bodies a file of their own.
#include <array>
#include <set>
#include <sstream>
#include <stdexcept>

#include "pack/Drawings.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace {

using Entry = pugi::xml_node;  // of parts.xml

template <size_t count>
std::array<float, count> Numbers(Entry entry, const char* name) {
  std::array<float, count> numbers{};
  std::istringstream words(entry.attribute(name).value());
  for (float& number : numbers) words >> number;
  return numbers;
}

Drawing Read(Entry entry, const std::string& name, const std::string& path, float pixels) {
  Drawing drawing{.svg = ReadText(path), .pixels = entry.attribute("pixels").as_float(pixels)};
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

void PackFolder(Entry folder, Target& target) {
  std::string name = folder.attribute("name").value(), place = "content/art/" + name + "/";
  float pixels = folder.attribute("pixels").as_float(1);
  std::vector<Drawing> drawings;
  std::set<std::string> listed;
  auto add = [&](Entry entry, const std::string& picture) {
    std::string path = place + picture + ".svg";
    listed.insert(path);
    drawings.push_back(Read(entry, picture, path, pixels));
  };
  for (auto& found : folder.select_nodes(".//Picture | .//Part[@picture]")) {
    Entry entry = found.node();
    add(entry, entry.attribute(entry.name() == std::string_view("Part") ? "picture" : "name").value());
    if (std::string light = entry.attribute("light").value(); !light.empty()) {
      drawings.back().light = light;
      add(entry, light);
    }
  }
  // A skin's pictures sit where those of the parts do.
  for (auto& found : folder.select_nodes(".//Skin/@*[name()!='name']")) {
    std::string part = ".//Part[@name='" + std::string(found.attribute().name()) + "']";
    add(found.parent().parent().select_node(part.c_str()).node(), found.attribute().value());
  }
  for (const std::string& path : FilesBelow(place, ".svg"))
    if (!listed.contains(path)) throw std::runtime_error(path + " is not in parts.xml");
  PackDrawings(name, drawings, target);
}

}  // namespace

void PackArt(Target& target) {
  const std::string list = "content/art/parts.xml";
  pugi::xml_document parts;
  std::vector<Entry> folders;
  for (Entry folder : ReadXml(list, parts).children("Folder")) folders.push_back(folder);
  InParallel(folders.size(), [&](size_t i) { PackFolder(folders[i], target); });
  target.Make("art/bodies.xml", ReadText(list), [&] {
    std::ostringstream bodies;
    parts.select_node("//Folder[@name='bodies']").node().print(bodies, "  ");
    return bodies.str();
  });
}
