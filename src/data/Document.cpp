/*
 * Reads content by its path, either on a background thread while a routine waits or at once for
 * the caller. Both ways ask the same set of missing paths first and add to it when nothing is
 * found, so a miss in one is known to the other until the set is cleared. Texts are decoded on the
 * way; bytes are handed out as stored.
 */
#include "data/Document.h"

#include <set>
#include <stdexcept>

#include "core/Cipher.h"
#include "core/Config.h"
#include "core/LazyLoad.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/storage/UserFolder.h"

namespace {

// Has no lock: the background work below never touches it.
std::set<std::string> missing;

bool MayBeThere(const std::string& path) {
  if (path.empty() || missing.contains(path)) return false;
  LogInfo("Load Asset: {}", std::filesystem::path(path).filename().string());
  return true;
}

void NoteMissing(const std::string& path) {
  LogWarning("Utility::LoadResource() Failed to load {}", path);
  missing.insert(path);
}

template <class T>
std::optional<T> Load(const std::string& path, auto find) {
  if (!MayBeThere(path)) return std::nullopt;
  // `find` runs only for a path not yet known as missing, and one failure is enough to note it.
  std::optional<T> found = find();
  if (!found) NoteMissing(path);
  return found;
}

template <class T>
std::optional<const T*> LoadAsset(const std::string& path) {
  return Load<const T*>(path, [&] {
    const T* asset = LazyLoad<T>{AssetName(path), ""}.Get();
    // A null asset must become an empty optional, or Load would take it for found.
    return asset ? std::optional(asset) : std::nullopt;
  });
}

}  // namespace

Routine ReadDocument(std::string name, std::string* text) {
  ContentReader find = MayBeThere(name) ? FindContent(name) : nullptr;
  // The second test keeps a name that is already noted from being logged again.
  if (!find && !missing.contains(name)) NoteMissing(name);
  // Reading and decoding both happen in the background. Without a reader the work still runs and
  // gives nothing, so that a missing file ends in the same throw as an unreadable one. The latter
  // is not noted as missing and is tried again next time.
  auto reading = InBackground([read = std::move(find), &config = Config::Get()] {
    std::optional<std::string> stored = read ? read() : std::nullopt;
    if (stored) stored = Utility::DecodeText(std::move(*stored), config);
    return stored;
  });
  co_await Until{[reading] { return reading->has_value(); }};
  // The outer optional tells that the work is done, the inner one whether there was a text.
  std::optional<std::string>& read = **reading;
  if (!read) throw std::runtime_error(name + " is missing or damaged");
  *text = std::move(*read);
}

template <>
std::optional<std::string> Utility::LoadResource(const std::string& path) {
  std::optional<std::string> stored = Load<std::string>(path, [&] { return ReadContent(path); });
  return stored ? std::optional(DecodeText(std::move(*stored), Config::Get())) : std::nullopt;
}

template <>
std::optional<std::vector<uint8_t>> Utility::LoadResource(const std::string& path) {
  std::optional<std::string> stored = Load<std::string>(path, [&] { return ReadContent(path); });
  return stored ? std::optional(std::vector<uint8_t>(stored->begin(), stored->end())) : std::nullopt;
}

template <>
std::optional<const Picture*> Utility::LoadResource(const std::string& path) {
  return LoadAsset<Picture>(path);
}

template <>
std::optional<const Node*> Utility::LoadResource(const std::string& path) {
  return LoadAsset<Node>(path);
}

void Utility::ResetMissingResources() { missing.clear(); }
std::filesystem::path Utility::GetPatchResourcesPath() { return UserFolder() / "PatchResources"; }

std::optional<std::string> Utility::LoadLocalizedResource(const std::string& path) {
  std::filesystem::path own = path;
  own.replace_filename(own.stem().string() + "_" + GetLanguage() + own.extension().string());
  // After the first miss the localized path is known as missing, so later calls go straight to the
  // plain one.
  std::optional<std::string> localized = LoadResource<std::string>(own.string());
  return localized ? localized : LoadResource<std::string>(path);
}
