/*
 * Finds files by name, in the packs in their order and then in the folder, and reads them.
 * FindContent only decides where a file lies and returns a function that reads it later;
 * ReadContent calls that at once. Names meant for the folder go through PathBelow, whose empty
 * path makes the calls after it find nothing.
 */
#include "engine/files/Content.h"

#include <algorithm>
#include <fstream>

#include "engine/files/ContentPack.h"

namespace fs = std::filesystem;

namespace {

fs::path contentFolder = "content";
std::vector<std::shared_ptr<const ContentPack>> contentPacks;

std::vector<const OnOtherPacks*>& Keepers() {
  // Never deleted: a static OnOtherPacks may still take itself out of the list when the program
  // ends.
  static auto* keepers = new std::vector<const OnOtherPacks*>;
  return *keepers;
}

}  // namespace

OnOtherPacks::OnOtherPacks(std::function<void()> forget) : forget(std::move(forget)) { Keepers().push_back(this); }
OnOtherPacks::~OnOtherPacks() { std::erase(Keepers(), this); }

void SetContentFolder(const fs::path& folder) { contentFolder = folder; }
void SetContentPacks(std::vector<std::shared_ptr<const ContentPack>> packs) {
  contentPacks = std::move(packs);
  // The new packs are in place already, so a keeper that reads again gets the new files.
  for (const OnOtherPacks* keeper : Keepers()) keeper->forget();
}

std::optional<std::string> ReadContent(std::string_view name) {
  ContentReader read = FindContent(name);
  return read ? read() : std::nullopt;
}

std::optional<std::string> ReadOwnContent(std::string_view name) { return ReadFile(PathBelow(contentFolder, name)); }

ContentReader FindContent(std::string_view name) {
  for (auto& pack : contentPacks) {
    // The function holds the pack, which so outlives a SetContentPacks that comes before the read.
    if (pack->Files().contains(name)) return [pack, name = std::string(name)] { return pack->Read(name); };
  }
  fs::path path = PathBelow(contentFolder, name);
  std::error_code ignored;
  if (!fs::is_regular_file(path, ignored)) return nullptr;
  return [path] { return ReadFile(path); };
}

std::set<std::string> ListContent(const std::string& folder) {
  std::set<std::string> names;
  for (auto& pack : contentPacks) {
    for (auto& [name, file] : pack->Files()) {
      if (fs::path(name).parent_path() == folder) names.insert(name);
    }
  }
  std::error_code error;
  for (auto& entry : fs::directory_iterator(PathBelow(contentFolder, folder), error)) {
    if (entry.is_regular_file()) names.insert(folder + "/" + entry.path().filename().string());
  }
  return names;
}

fs::path PathBelow(const fs::path& folder, std::string_view name) {
  fs::path path = name;
  // The path is split only when two dots occur: "a..b.xml" is allowed, "a/../b.xml" is not.
  const bool climbs = name.find("..") != name.npos && std::ranges::find(path, "..") != path.end();
  // An absolute path would replace the folder when joined, and system calls end a name at a zero
  // byte.
  bool leaves = path.has_root_path() || climbs || name.find('\0') != name.npos;
  return leaves || name.empty() ? fs::path() : folder / path;
}

std::optional<std::string> ReadFile(const fs::path& path) {
  std::error_code error;
  const uintmax_t size = fs::file_size(path, error);  // an error for anything but a regular file
  if (error) return std::nullopt;
  std::string bytes(size, 0);
  std::ifstream file(path, std::ios::binary);
  if (!file.read(bytes.data(), std::streamsize(bytes.size()))) return std::nullopt;
  return bytes;
}
