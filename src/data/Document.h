#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"

// Reads a data file such as "tables/Items.xml" on another thread: from the packs, or else from what comes with the
// program. Throws when there is none.
Routine ReadDocument(std::string name, std::string* text);

class Node;
struct Picture;

namespace Utility {

// At once: a text, deciphered; a file's bytes as they are stored; a picture or a template. Nothing when there is none,
// which is logged once and then not looked for again.
template <class T>
std::optional<T> LoadResource(const std::string& path);
template <>
std::optional<std::string> LoadResource(const std::string& path);
template <>
std::optional<std::vector<uint8_t>> LoadResource(const std::string& path);
template <>
std::optional<const Picture*> LoadResource(const std::string& path);
template <>
std::optional<const Node*> LoadResource(const std::string& path);

// "texts/Terms_Korean.txt" for "texts/Terms.txt", if the player's language has one.
std::optional<std::string> LoadLocalizedResource(const std::string& path);

void ResetMissingResources();  // once there are other packs
std::filesystem::path GetPatchResourcesPath();

}  // namespace Utility
