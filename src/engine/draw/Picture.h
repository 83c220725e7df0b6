#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Math.h"

// A texture of the renderer; 0 is a plain white one.
using TextureId = uint32_t;

struct Borders {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Borders&) const = default;
};

// One picture of an atlas. Pictures are found by name, shared, and stay where they are for the whole run,
// so a pointer to one may be kept and compared.
struct Picture {
  std::string name;  // the file's name without folder and ending
  TextureId texture = 0;
  Rect uv{0, 0, 1, 1};     // where it lies in the texture, y up
  Vec2 size{1, 1};         // canvas units
  Vec2 pivot{0.5f, 0.5f};  // the point that is placed or turned, as a fraction from the lower left corner
  Borders stretch;  // borders that keep their size when the picture grows, canvas units; all 0 = it keeps its shape
  const Picture* light = nullptr;  // a second picture of the same size and pivot: what glows

  bool Stretches() const { return stretch != Borders{}; }
};

struct Pixels;

// The named picture. A missing one is logged once, and a placeholder that is easy to see stands for it.
// An empty name gives nullptr: nothing is drawn.
const Picture* FindPicture(std::string_view name);
bool HasPicture(std::string_view name);

// Pictures that are made while the game runs, such as those from the web. One that was known by this name changes
// where it stands, and so does what shows it.
const Picture* AddPicture(std::string_view name, const Pixels& pixels, float pixelsPerUnit = 1);
// Frees the memory of a picture that AddPicture made. Whatever still shows it shows nothing.
void RemovePicture(std::string_view name);
