/*
 * Turns the bytes of a picture file into premultiplied pixels, and writes such pixels out as a
 * PNG. DecodePicture has Load tell the kind by the first bytes and read the claimed size straight
 * from the head; a size of 0 or above `maxSize` ends it there, otherwise SDL_image decodes the
 * file. The result is then brought to one format and premultiplied row by row. SavePng goes the
 * other way on a copy.
 */
#include "engine/draw/Pixels.h"

#include <SDL_image.h>

#include <algorithm>
#include <memory>
#include <string_view>

#include "engine/base/Log.h"

namespace {

constexpr uint32_t maxSize = 4096;

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Size {
  uint32_t width = 0, height = 0;
};

// Bytes behind the end count as 0, which also ends the loops of SizeOfGif there.
uint32_t BigEndian(std::span<const uint8_t> bytes, size_t at, int count) {
  uint32_t value = 0;
  for (size_t i = at; i < at + count; i++) value = value << 8 | (i < bytes.size() ? bytes[i] : 0);
  return value;
}

uint32_t LittleEndian(std::span<const uint8_t> bytes, size_t at, int count) {
  // `count` has to be 1 to 4. The bytes 34 12 are read as 0x3412, swapped to 0x12340000 and
  // shifted down by 16 to 0x1234.
  return __builtin_bswap32(BigEndian(bytes, at, count)) >> (32 - 8 * count);
}

// Of the largest part of a GIF up to its first frame, which may claim more than the head does.
Size SizeOfGif(std::span<const uint8_t> file) {
  uint32_t flags = BigEndian(file, 10, 1);
  // The lowest three bits give the palette's length: 7 means 3 << 8 = 768 bytes, so the blocks
  // begin at 781.
  size_t at = 13 + (flags & 0x80 ? 3 << ((flags & 7) + 1) : 0);  // behind the palette
  while (BigEndian(file, at, 1) == '!') {                        // an extension: its kind, then blocks with their sizes
    // Passes the mark and the kind, then block after block up to the one of size 0, which the at++
    // below passes.
    for (at += 2; BigEndian(file, at, 1) != 0;) at += 1 + BigEndian(file, at, 1);
    at++;
  }
  if (BigEndian(file, at, 1) != ',') return {};
  return {std::max(LittleEndian(file, 6, 2), LittleEndian(file, at + 5, 2)),
          std::max(LittleEndian(file, 8, 2), LittleEndian(file, at + 7, 2))};
}

Size SizeOfBmp(std::span<const uint8_t> file) {
  constexpr uint32_t oldHead = 12;
  if (LittleEndian(file, 14, 4) == oldHead) return {LittleEndian(file, 18, 2), LittleEndian(file, 20, 2)};
  uint32_t height = LittleEndian(file, 22, 4);  // below 0 when the top row comes first
  // A height of -100 is stored as 0xFFFFFF9C; subtracted from 0 it gives 100, the smaller of the
  // two.
  return {LittleEndian(file, 18, 4), std::min(height, 0 - height)};
}

Size SizeOfPng(std::span<const uint8_t> file) { return {BigEndian(file, 16, 4), BigEndian(file, 20, 4)}; }

// A list of segments, one of which describes the frame.
Size SizeOfJpeg(std::span<const uint8_t> file) {
  // A segment's length counts its own two bytes but not the two of its mark, hence the added 2. It
  // also keeps the loop moving when the length is 0.
  for (size_t at = 2; at < file.size(); at += 2 + BigEndian(file, at + 2, 2)) {
    uint32_t kind = BigEndian(file, at, 2);
    bool isFrame = kind >= 0xFFC0 && kind <= 0xFFCF && kind != 0xFFC4 && kind != 0xFFC8 && kind != 0xFFCC;
    if (isFrame) return {BigEndian(file, at + 7, 2), BigEndian(file, at + 5, 2)};
  }
  return {};
}

struct Kind {
  std::string_view begin;  // of its files
  Size (*size)(std::span<const uint8_t> file);
  SDL_Surface* (*load)(SDL_RWops* file);
};
constexpr Kind kinds[] = {{"\x89PNG", SizeOfPng, IMG_LoadPNG_RW},
                          {"\xFF\xD8", SizeOfJpeg, IMG_LoadJPG_RW},
                          {"GIF", SizeOfGif, IMG_LoadGIF_RW},
                          {"BM", SizeOfBmp, IMG_LoadBMP_RW}};

// Measured before it is decoded, as the same kind: a small file can claim a picture that fills the memory.
Surface Load(std::span<const uint8_t> file) {
  const std::string_view bytes(reinterpret_cast<const char*>(file.data()), file.size());
  auto kind = std::ranges::find_if(kinds, [&](const Kind& one) { return bytes.starts_with(one.begin); });
  // An unknown kind gets the size 0, so the next line returns before `kind` is used again.
  const Size size = kind == std::end(kinds) ? Size() : kind->size(file);
  if (size.width == 0 || size.height == 0 || size.width > maxSize || size.height > maxSize) return {nullptr, nullptr};
  std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> reader(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                            SDL_RWclose);
  return {kind->load(reader.get()), SDL_FreeSurface};
}

}  // namespace

Pixels DecodePicture(std::span<const uint8_t> file) {
  Surface read = Load(file);
  if (!read) return {};
  Surface surface(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!surface) return {};
  Pixels pixels(surface->w, surface->h);
  for (int y = 0; y < pixels.height; y++) {
    // Rows are found by `pitch`, since SDL may pad them beyond 4 bytes a pixel.
    auto* from = reinterpret_cast<const Color32*>(static_cast<const uint8_t*>(surface->pixels) + y * surface->pitch);
    std::transform(from, from + pixels.width, pixels.Row(y), [](Color32 c) { return Premultiplied(c, c.a); });
  }
  return pixels;
}

bool SavePng(const Pixels& pixels, const std::string& path) {
  Pixels straight = pixels;
  for (Color32& c : straight.data) {
    // Divides by alpha, rounded: 100 at alpha 128 gives (25500 + 64) / 128 = 199. A value greater
    // than its alpha would pass 255 and is capped; alpha 0 gives black.
    auto part = [&](uint8_t value) { return uint8_t(c.a ? std::min(255, (value * 255 + c.a / 2) / c.a) : 0); };
    c = {part(c.r), part(c.g), part(c.b), c.a};
  }
  // The surface borrows the memory of `straight`, which is declared first and so outlives it.
  Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(straight.data.data(), pixels.width, pixels.height, 32,
                                                     4 * pixels.width, SDL_PIXELFORMAT_RGBA32),
                  SDL_FreeSurface);
  if (surface && IMG_SavePNG(surface.get(), path.c_str()) == 0) return true;
  LogWarning("{} is not written: {}", path, SDL_GetError());
  return false;
}
