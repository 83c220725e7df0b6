#pragma once
#include <string>
#include <string_view>

// Adds a line, with the time before it, to reports/NAME.log in the player's folder. A file that has become long is kept
// as NAME.old.log and begun anew.
void WriteJournal(const std::string& name, std::string_view line);
