#include "pack/Drawings.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <cmath>
#include <map>
#include <mutex>
#include <stdexcept>

#include "engine/draw/Atlas.h"
#include "pack/Pack.h"

namespace {

void ClaimName(const std::string& name, const std::string& atlas) {
  static std::mutex guard;
  static std::map<std::string, std::string> atlases;
  std::lock_guard lock(guard);
  const auto& [claimed, isNew] = atlases.emplace(name, atlas);
  if (!isNew)
    throw std::runtime_error(fmt::format("two pictures are called {}, in {} and in {}", name, claimed->second, atlas));
}

std::string Inputs(const std::vector<Drawing>& drawings) {
  std::string all = ReadText("tools/pack/Drawings.cpp") + ReadText("src/engine/draw/Atlas.cpp");
  for (const Drawing& drawing : drawings) {
    const Picture& p = drawing.picture;
    const Borders& s = p.stretch;
    all += fmt::format("{} {} {} {} {} {} {} {} {} {} {}\n{}", p.name, p.size.x, p.size.y, p.pivot.x, p.pivot.y, s.left,
                       s.top, s.right, s.bottom, drawing.pixels, drawing.light, drawing.svg);
  }
  return all;
}

Color32 Premultiplied(Color32 c) {
  auto part = [&](uint8_t value) { return uint8_t((value * c.a + 127) / 255); };
  return {part(c.r), part(c.g), part(c.b), c.a};
}

Pixels Rasterise(const Drawing& drawing) {
  const Picture& picture = drawing.picture;
  int width = int(std::lround(picture.size.x * drawing.pixels)),
      height = int(std::lround(picture.size.y * drawing.pixels));
  SDL_RWops* file = SDL_RWFromConstMem(drawing.svg.data(), int(drawing.svg.size()));
  SDL_Surface* drawn = IMG_LoadSizedSVG_RW(file, width, height);
  SDL_RWclose(file);
  if (!drawn) throw std::runtime_error("the drawing " + picture.name + " cannot be read");
  Pixels pixels(drawn->w, drawn->h);
  SDL_ConvertPixels(drawn->w, drawn->h, drawn->format->format, drawn->pixels, drawn->pitch, SDL_PIXELFORMAT_RGBA32,
                    pixels.data.data(), drawn->w * int(sizeof(Color32)));
  SDL_FreeSurface(drawn);
  for (Color32& color : pixels.data) color = Premultiplied(color);
  return pixels;
}

}  // namespace

void PackDrawings(const std::string& name, const std::vector<Drawing>& drawings, Target& target, int pageSize) {
  for (const Drawing& drawing : drawings) ClaimName(drawing.picture.name, name);
  target.Make("art/" + name + ".atlas", Inputs(drawings) + std::to_string(pageSize), [&] {
    std::vector<Pixels> pixels(drawings.size());
    InParallel(drawings.size(), [&](size_t i) { pixels[i] = Rasterise(drawings[i]); });
    constexpr int edges = 8;
    for (const Pixels& one : pixels) pageSize = std::max({pageSize, one.width + edges, one.height + edges});
    AtlasBuilder atlas;
    for (size_t i = 0; i < drawings.size(); i++)
      atlas.Add(drawings[i].picture, std::move(pixels[i]), drawings[i].light);
    std::vector<uint8_t> bytes = atlas.Build(pageSize);
    return std::string(bytes.begin(), bytes.end());
  });
}
