/*
 * Matches field names with node names for the search templates in the header. WithoutPrefix takes
 * the type's word off a field, IsCalled compares what is left with a node's name, and LogMissing
 * reports a search that found nothing.
 */
#include "ui/offered/UIElement.h"

#include <algorithm>

#include "core/Letters.h"
#include "engine/base/Log.h"

namespace {

struct TypeWords {
  std::string_view type;
  std::vector<std::string_view> words;
};

// Only what is exactly of the type loses them.
const TypeWords typeWords[] = {
    {"Image", {"image", "img"}},       {"Node", {"gameobject", "element", "cell", "obj", "go", "tr"}},
    {"Label", {"text", "txt"}},        {"AnimatedButton", {"btn", "bt"}},
    {"CustomButton", {"btn", "bt"}},   {"Particles", {"particle", "ps"}},
    {"CustomToggle", {"toggle", "tg"}}};

bool AreSame(std::string_view a, std::string_view b) {
  // Names of different length are never the same, so a mere beginning doesn't match.
  return std::ranges::equal(a, b, [](char x, char y) { return Utility::ToLowerFast(x) == Utility::ToLowerFast(y); });
}

}  // namespace

std::string_view UIElementExtensions::WithoutPrefix(std::string_view field, std::string_view type) {
  auto known = std::ranges::find(typeWords, type, &TypeWords::type);
  if (known == std::end(typeWords)) return field;
  // The first match wins, so a longer word must stand before a shorter one that begins it: btnPlay
  // gives Play, but with "bt" first it would give nPlay.
  for (std::string_view word : known->words) {
    if (AreSame(field.substr(0, word.size()), word)) return field.substr(word.size());
  }
  return field;
}

bool UIElementExtensions::IsCalled(const Node& node, std::string_view name) {
  std::string_view own = node.name;
  // Only this prefix must match in case: Text_count is found as Count, text_count isn't.
  if (own.starts_with("Text_")) own.remove_prefix(5);
  return AreSame(own, name);
}

void UIElementExtensions::LogMissing(std::string_view name, const Node& root, std::string_view type) {
  LogError("{} not found in {} type: {}", name, root.name, type);
}
