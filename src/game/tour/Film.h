#pragma once
// Ninety seconds of a hunt in one picture, a frame a second: how much life a field has, and how it moves. The player is
// the one whom the field is meant for, and leaves everything to the automatic mode.
#include <filesystem>
#include <vector>

// Each as FOLDER/MAP.png, side by side. Gives back the program's exit code, and wants a program that has not begun yet.
int FilmHunts(const std::vector<int>& mapIDs, const std::filesystem::path& folder);
