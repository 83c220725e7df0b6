#pragma once
// Nothing in the game calls LoadLocalizedResource yet.
#include <optional>
#include <string>

#include "engine/frame/Routine.h"

// Reads a data file such as "tables/Items.xml" on another thread: from the packs, or else from what comes with the
// program. Throws when there is none.
Routine ReadDocument(std::string name, std::string* text);

// A file as it is stored, at once: "texts/Terms_Korean.txt" for "texts/Terms.txt", if the player's language has one.
std::optional<std::string> LoadLocalizedResource(const std::string& name);
