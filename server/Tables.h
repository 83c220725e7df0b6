#pragma once
#include <filesystem>

// Loads the game tables from a folder of packed content. Without them, the servers go by the little that they know.
void LoadTables(const std::filesystem::path& content);
