#include "pack/Additions.h"

#include <fmt/format.h>

#include <sstream>
#include <stdexcept>

#include "pack/Pack.h"

Additions::Additions(const std::string& folder) {
  for (const std::string& file : FilesBelow(folder, ".xml"))
    for (pugi::xml_node into : ReadXml(file, documents.emplace_back()).children()) waiting.push_back({file, into});
}

std::string Additions::AddTo(const std::string& layout, const std::string& text) {
  pugi::xml_document document;
  document.load_string(text.c_str(), pugi::parse_full | pugi::parse_ws_pcdata);
  size_t added = waiting.remove_if([&](const Addition& one) {
    if (one.into.attribute("layout").value() != layout) return false;
    pugi::xml_attribute before = one.into.attribute("before");
    std::string_view name = (before ? before : one.into.attribute("node")).value();
    pugi::xml_node place = document.find_node(
        [&](pugi::xml_node node) { return node.attribute("name") && node.attribute("name").value() == name; });
    if (!place) throw std::runtime_error(fmt::format("{}: {} has no node \"{}\"", one.file, layout, name));
    for (pugi::xml_node child : one.into.children())
      before ? place.parent().insert_copy_before(child, place) : place.append_copy(child);
    return true;
  });
  if (added == 0) return text;
  std::ostringstream result;
  document.print(result, "", pugi::format_raw);
  return result.str();
}

void Additions::ExpectAllAdded() const {
  if (waiting.empty()) return;
  auto& [file, into] = waiting.front();
  throw std::runtime_error(fmt::format("{}: there is no layout \"{}\"", file, into.attribute("layout").value()));
}
