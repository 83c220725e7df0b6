#include "engine/draw/Picture.h"

#include <unordered_map>
#include <vector>

#include "engine/base/Log.h"
#include "engine/draw/PictureStore.h"
#include "engine/draw/PictureTones.h"
#include "engine/draw/Renderer.h"

namespace {

enum class State { Unknown, Missing, Known };  // Missing: somebody looked for it and the log says so

struct Entry {
  Picture picture;
  State state = State::Unknown;
  bool ownsTexture = false;
  std::vector<Entry*> toned;  // the same picture under other names; they change with it
};

struct Hash : std::hash<std::string_view> {
  using is_transparent = void;
};
using Entries = std::unordered_map<std::string, Entry, Hash, std::equal_to<>>;

Entries& AllEntries() {
  static Entries* entries = new Entries;  // never destroyed: pictures are used until the very end
  return *entries;
}

Entry& EntryOf(std::string_view name) {
  Entries& entries = AllEntries();
  auto found = entries.find(name);
  return found != entries.end() ? found->second : entries[std::string(name)];
}

auto& tonesByPicture = *new std::unordered_map<const Picture*, Tones>;

void Follow(Entry& toned, const Entry& plain) {
  std::string name = std::move(toned.picture.name);
  toned.picture = plain.picture;
  toned.picture.name = std::move(name);
  toned.state = plain.state;
}

void Fill(Entry& entry, State state, Picture picture, bool ownsTexture = false) {
  if (entry.ownsTexture) ActiveRenderer().FreeTexture(entry.picture.texture);
  entry.picture = std::move(picture);
  entry.state = state;
  entry.ownsTexture = ownsTexture;
  for (Entry* toned : entry.toned) Follow(*toned, entry);
}

// For a name with tones that nobody has asked for yet; false for any other, and when there is no such picture.
bool AddToned(std::string_view name) {
  size_t colon = name.find(':');
  Tones tones;
  if (colon == name.npos || !ReadText(name.substr(colon + 1), tones)) return false;
  std::string plainName = std::string(name.substr(0, colon)) + "-ink";
  if (!HasPicture(plainName)) plainName.resize(colon);
  if (!HasPicture(plainName)) return false;
  Entry &plain = EntryOf(plainName), &toned = EntryOf(name);
  toned.picture.name = name;
  Follow(toned, plain);
  if (tonesByPicture.emplace(&toned.picture, tones).second) plain.toned.push_back(&toned);
  return true;
}

void Forget(Entry& entry) {
  Picture nothing{.name = entry.picture.name, .texture = emptyTexture, .size = entry.picture.size};
  Fill(entry, State::Unknown, std::move(nothing));
}

}  // namespace

const Picture* FindPicture(std::string_view name) {
  if (name.empty()) return nullptr;
  Entry& entry = EntryOf(name);
  if (entry.state == State::Unknown && !AddToned(name)) {
    LogWarning("the picture \"{}\" is missing", name);
    Fill(entry, State::Missing, {.name = std::string(name), .texture = missingTexture, .size = {64, 64}});
  }
  return &entry.picture;
}

bool HasPicture(std::string_view name) {
  auto found = AllEntries().find(name);
  return (found != AllEntries().end() && found->second.state == State::Known) || AddToned(name);
}

Tones TonesOf(const Picture& picture) {
  auto found = tonesByPicture.find(&picture);
  return found == tonesByPicture.end() ? Tones() : found->second;
}

Picture* StorePicture(Picture picture, bool ownsTexture) {
  Entry& entry = EntryOf(picture.name);
  Fill(entry, State::Known, std::move(picture), ownsTexture);
  return &entry.picture;
}

const Picture* AddPicture(std::string_view name, const Pixels& pixels, float pixelsPerUnit) {
  TextureId texture = ActiveRenderer().MakeTexture(TextureKind::Color, pixels.width, pixels.height, pixels.data.data());
  Vec2 size = Vec2{float(pixels.width), float(pixels.height)} / pixelsPerUnit;
  return StorePicture({.name = std::string(name), .texture = texture, .size = size}, true);
}

void RemovePicture(std::string_view name) {
  auto found = AllEntries().find(name);
  if (found != AllEntries().end() && found->second.ownsTexture) Forget(found->second);
}

void RemoveTextures(std::span<const TextureId> textures) {
  for (auto& [name, entry] : AllEntries()) {
    if (entry.state == State::Known && std::ranges::count(textures, entry.picture.texture)) Forget(entry);
  }
  for (TextureId texture : textures) ActiveRenderer().FreeTexture(texture);
}
