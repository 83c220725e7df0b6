#pragma once
// Keeps the glyphs that texts have needed, drawn at the size of real pixels, in a few grey textures.
// When these are full, the texture that was not needed for longest starts anew: texts ask for their glyphs
// each time they are drawn and never notice.
#include <cstdint>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/text/Fonts.h"

struct Glyph {
  size_t page = 0;
  Rect area;  // pixels, seen from the pen's place on the baseline; empty for a blank
  Rect uv;
};

// Size and outline of a stretch of text, in quarters of a pixel.
class GlyphStyle {
 public:
  static constexpr float largest = 255;  // pixels; larger letters are magnified

  GlyphStyle(float size, float outline);
  float Size() const { return float(bits >> 10) / 4; }
  float Outline() const { return float(bits >> 2 & 0xFF) / 4; }
  uint64_t Key(GlyphId id, uint32_t shift) const {
    return uint64_t(bits | shift) << 32 | uint64_t(id.face) << 16 | id.glyph;
  }

 private:
  uint32_t bits;  // size, outline 8, room for the shift 2
};

class GlyphAtlas {
 public:
  static constexpr int pageSize = 1024;

  explicit GlyphAtlas(int stackPages = 8) : stackPages(stackPages), entries(4096) {}

  // Before each text: the frame or the window may be another. What a frame has drawn stays until the next.
  void BeginText();

  // The glyph moved to the right by `shift` quarters of a pixel. Valid until the next call.
  const Glyph& Find(GlyphStyle style, GlyphId id, uint32_t shift = 0) {
    uint64_t key = style.Key(id, shift);
    for (size_t i = Slot(key);; i++) {
      const Entry& entry = entries[i & (entries.size() - 1)];
      if (entry.key == 0) return Add(style, id, shift);
      if (entry.key != key) continue;
      pages[entry.glyph.page].usedAt = frame;
      return entry.glyph;
    }
  }
  TextureId Texture(size_t page) const { return pages[page].texture; }
  size_t PageCount() const { return pages.size(); }

 private:
  struct Entry {
    uint64_t key = 0;
    Glyph glyph;
  };
  struct Spot {
    size_t page;
    int x, y;  // pixels, from the upper left corner
  };
  struct Shelf {
    int y, height, x;  // x = where its free room begins
  };
  struct Page {
    TextureId texture = 0;
    uint64_t usedAt = 0;
    std::vector<Shelf> shelves;
  };

  static size_t Slot(uint64_t key) { return size_t(key * 0x9E3779B97F4A7C15 >> 40); }
  const Glyph& Add(GlyphStyle style, GlyphId id, uint32_t shift);
  void Upload(Glyph& glyph);
  Spot Place(int width, int height);
  bool PlaceOn(size_t page, int width, int height, Spot& spot);
  size_t EmptyPage();
  const Glyph& Insert(const Entry& entry);
  // Moves all entries to a table of this size, but for those of one page.
  void Rebuild(size_t size, size_t withoutPage);

  int stackPages;              // made together, which keeps texts in one draw call
  uint32_t renderer = 0;       // whose textures the pages are
  std::vector<Entry> entries;  // a hash table, always a power of two and at most half full
  size_t entryCount = 0;
  std::vector<Page> pages;
  uint64_t frame = 0;
  GlyphImage image;
  std::vector<uint8_t> framed;
};

GlyphAtlas& Glyphs();
