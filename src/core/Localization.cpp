/*
 * Keeps the language's name and a look-up function as shared state, and L turns a key into a text
 * by asking that function anew on each call.
 */
#include "core/Localization.h"

#include <utility>

namespace {

std::string language = "English";
FindText findText = nullptr;

}  // namespace

void SetLanguage(std::string name) { language = std::move(name); }
const std::string& GetLanguage() { return language; }
bool IsKorean() { return language == "Korean"; }
void SetTexts(FindText find) { findText = find; }

std::string L(std::string_view key, FormatArguments arguments) {
  if (key.empty()) return "";
  // The second round is reached only when the arguments don't fit the first text.
  for (bool plain : {false, true}) {
    const std::string* found = findText ? findText(key, plain) : nullptr;
    std::string_view text = found ? std::string_view(*found) : key;
    if (arguments.empty()) return std::string(text);
    if (auto filled = Utility::TryFormat(text, arguments)) return *filled;
  }
  return "";
}
