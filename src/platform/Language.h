#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"

// With the numbers under which the player's choice is stored. The names end the keys of texts, and servers get them.
ENUM(SystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English,
     Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese,
     Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian,
     Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Hindi, Unknown)

// As systems write them: "ko"; "zh" with the country or script that tells its characters, "TW" or "Hant".
SystemLanguage FindLanguage(std::string_view code, std::string_view country = {});

// Those of the installed fonts that serve for characters which the game's own ones lack, best first.
std::vector<std::string> FallbackFonts(const std::vector<std::string>& installed);
