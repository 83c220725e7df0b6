#pragma once
#include <string>
#include <string_view>

#include "engine/frame/Routine.h"

// Words that players may not write. They are found inside of other words too, whatever their case.
namespace BadWordFilter {

Routine Init();                         // once; until its document was found every text is fine
void SetWords(std::string_view words);  // between commas

std::string FilterString(std::string_view text);  // with a "*" for each of their characters
bool ContainsBadWord(std::string_view text);

}  // namespace BadWordFilter
