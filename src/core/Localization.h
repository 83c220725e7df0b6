#pragma once
// The player's language and texts, for every folder. The platform sets the language and the localiser the texts, both
// at the start; before that a key shows itself. Another language shows after the next start.
#include <string>
#include <string_view>

#include "core/Format.h"

void SetLanguage(std::string name);  // "English", "Korean", "ChineseSimplified" ...
const std::string& GetLanguage();
bool IsKorean();  // large numbers are then grouped by four digits

// The text of a key in the player's language or, with `plain`, the one for all languages; null when there is none.
using FindText = const std::string* (*)(std::string_view key, bool plain);
void SetTexts(FindText find);

// The text of `key`, or the key when there is none. It is formatted only when there are arguments. Never fails: a text
// in the player's language that does not fit the arguments gives way to the one for all languages, and that to "".
std::string L(std::string_view key, FormatArguments arguments = {});
template <std::convertible_to<FormatArgument>... A>
  requires(sizeof...(A) > 0)
std::string L(std::string_view key, const A&... arguments) {
  return L(key, FormatArguments(std::array<FormatArgument, sizeof...(A)>{arguments...}));
}
