// content/icons: each icon becomes a plain white picture and one with an outline, whose name ends in "-ink".
#include <fmt/format.h>

#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>
#include <stdexcept>

#include "pack/Drawings.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

// The icon set, as tools/content installs it.
const std::string set = "build/npm/node_modules/@iconify-json/game-icons/icons.json";

// The shapes fill a box of 512; the room around it is for the outline, 5 units wide in an item cell.
constexpr float shape = 512, room = 16, itemIcon = 108, outline = 5 * shape / itemIcon;

static Drawing Draw(const std::string& name, const std::string& content, float pixels) {
  constexpr float box = shape + 2 * room, size = itemIcon * box / shape;
  return {.picture = {.name = name, .size = {size, size}},
          .svg = fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="{0} {0} {1} {1}">{2}</svg>)", -room,
                             box, content),
          .pixels = pixels};
}

static std::string Colored(const std::string& body, const char* attributes) {
  return fmt::format("<g {}>{}</g>", attributes, std::regex_replace(body, std::regex(R"( fill="currentColor")"), ""));
}

// Names of icons; '#' begins a comment, and a line that begins with "weapons:" a group.
static std::vector<std::string> Listed(const std::string& text) {
  std::istringstream words(std::regex_replace(text, std::regex("#[^\n]*|[^\n:]*:"), ""));
  return {std::istream_iterator<std::string>(words), {}};
}

void PackIcons(Target& target) {
  nlohmann::json icons = nlohmann::json::parse(ReadText(set)).at("icons");
  std::string ink =
      fmt::format(R"(fill="#1E1729" stroke="#1E1729" stroke-width="{}" stroke-linejoin="round")", 2 * outline);
  std::vector<Drawing> drawings;
  std::map<std::string, std::string> fileByIcon;  // several features may ask for one
  for (const std::string& file : FilesBelow("content/icons", ".txt"))
    for (const std::string& name : Listed(ReadText(file))) fileByIcon.emplace(name, file);
  for (auto& [name, file] : fileByIcon) {
    if (!icons.contains(name)) throw std::runtime_error(file + ": the set has no icon called " + name);
    std::string body = icons[name]["body"], white = Colored(body, R"(fill="#FFFFFF")");
    drawings.push_back(Draw(name, white, 0.75f));  // on buttons and in lines of text, about half as large
    drawings.push_back(Draw(name + "-ink", Colored(body, ink.c_str()) + white, 1.25f));
  }
  constexpr int pageSize = 296;  // four outlined ones: a screen shows few icons out of many, and pays for their pages
  PackDrawings("icons", drawings, target, pageSize);
}
