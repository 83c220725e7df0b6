/*
 * Parses a file of content and turns offsets in its text into "path:line", so the text is kept
 * beside the parsed document.
 */
#include "checks/Source.h"

#include <fmt/format.h>

#include <cctype>
#include <stdexcept>

#include "pack/Pack.h"

Source::Source(const std::string& path) : Source(path, ReadText(path)) {}

Source::Source(std::string path, std::string text) : path(std::move(path)), text(std::move(text)) {
  // `this->text`, because the parameter of the same name has been moved from.
  auto result = document->load_string(this->text.c_str());
  if (!result) throw std::runtime_error(fmt::format("{}: {}", At(size_t(result.offset)), result.description()));
}

std::string Source::At(size_t offset) const { return fmt::format("{}:{}", path, LineAt(text, offset)); }

std::string Source::At(pugi::xml_node node, std::string_view word) const {
  const size_t found = Find(node, word);
  return found == text.npos ? At(node) : At(found);
}

// Searches from the element to its next sibling, children included. "Param1" is not found in
// "Param10", since a letter, digit or "_" may not touch the word.
size_t Source::Find(pugi::xml_node node, std::string_view word) const {
  const size_t begin = size_t(node.offset_debug());
  const pugi::xml_node next = node.next_sibling();
  const size_t end = next ? size_t(next.offset_debug()) : text.size();
  for (size_t at = text.find(word, begin); !word.empty() && at < end; at = text.find(word, at + 1)) {
    const size_t after = at + word.size();
    if (!IsOfName(text[at - 1]) && (after == text.size() || !IsOfName(text[after]))) return at;
  }
  return text.npos;
}

std::vector<Source> SourcesBelow(const std::string& folder) {
  std::vector<Source> sources;
  for (const std::string& file : FilesBelow(folder, ".xml")) sources.emplace_back(file);
  return sources;
}

// The cast is needed: isalnum is undefined for a negative char, such as a byte of Korean text.
bool IsOfName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
