#pragma once
// An atlas file holds many pictures in a few large textures. The content tool builds it, the game loads it. A page is
// unpacked when one of its pictures is first drawn, and until then most are not even in memory: what no screen shows
// costs next to nothing.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/draw/Picture.h"
#include "engine/draw/Pixels.h"
#include "engine/files/Content.h"

class AtlasBuilder {
 public:
  // `picture` has its name, size, pivot and borders, in canvas units whatever the resolution of `pixels`.
  // `light` names the picture of what glows, which must lie in the same atlas.
  void Add(Picture picture, Pixels pixels, std::string light = {});

  // The bytes of the atlas file; the same pictures always give the same bytes.
  // Throws std::runtime_error when a picture is larger than a page, two have one name or a light is missing.
  std::vector<uint8_t> Build(int pageSize = 2048) const;  // pages are at most 4096 wide and high

 private:
  struct Entry {
    Picture picture;
    Pixels pixels;
    std::string light;
  };
  std::vector<Entry> entries;
};

// From now on FindPicture finds the atlas's pictures; one that was known by the same name changes where it stands.
// An atlas that was loaded before under the same name is gone then. A damaged one changes nothing: false and a line in
// the log. Needs an open window.
bool LoadAtlas(const std::string& name);  // a file of the content: "art/ui.atlas"
bool LoadAtlas(std::span<const uint8_t> file, const std::string& name);
void RemoveAtlas(const std::string& name);  // its pictures show nothing and are no longer known

// The same in two steps, of which the first can run on any thread.
struct UnpackedAtlas;
// `again` reads the same file once more, on any thread. Without it the bytes are kept.
std::shared_ptr<UnpackedAtlas> UnpackAtlas(std::string file, const std::string& name,
                                           ContentReader again = {});  // null: damaged
bool ShowAtlas(std::shared_ptr<UnpackedAtlas> atlas);
