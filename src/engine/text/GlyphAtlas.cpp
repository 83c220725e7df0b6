#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/frame/Time.h"

namespace {

// Around each glyph, so that neighbours do not show when it is drawn turned or scaled.
constexpr int margin = 1;
constexpr size_t noPage = SIZE_MAX;

uint32_t Quarters(float pixels, uint32_t least, uint32_t most) {
  return uint32_t(std::clamp(std::round(pixels * 4), float(least), float(most)));
}

}  // namespace

GlyphStyle::GlyphStyle(float size, float outline)
    : bits(Quarters(size, 4, uint32_t(largest) * 4) << 10 | Quarters(outline, 0, 255) << 2) {}

void GlyphAtlas::BeginText() {
  frame = Time().frame;
  if (renderer == ActiveRenderer().serial) return;
  renderer = ActiveRenderer().serial;
  entries.assign(entries.size(), {});
  entryCount = 0;
  pages.clear();
}

const Glyph& GlyphAtlas::Add(GlyphStyle style, GlyphId id, uint32_t shift) {
  Fonts().Draw(id, {style.Size(), style.Outline(), float(shift) / 4}, image);
  Entry entry{style.Key(id, shift), {}};
  if (pages.empty()) EmptyPage();
  if (image.width > 0 && std::max(image.width, image.height) + 2 * margin <= pageSize) Upload(entry.glyph);
  pages[entry.glyph.page].usedAt = frame;
  if (entryCount * 2 >= entries.size()) Rebuild(entries.size() * 2, noPage);
  return Insert(entry);
}

void GlyphAtlas::Upload(Glyph& glyph) {
  int width = image.width + 2 * margin, height = image.height + 2 * margin;
  Place(width, height, glyph);
  framed.assign(size_t(width) * height, 0);
  for (int y = 0; y < image.height; y++) {
    std::memcpy(&framed[(y + margin) * width + margin], &image.coverage[y * image.width], image.width);
  }
  ActiveRenderer().UpdateTexture(pages[glyph.page].texture, glyph.x, glyph.y, width, height, framed.data());
  glyph.x += margin, glyph.y += margin;
  glyph.width = uint16_t(image.width), glyph.height = uint16_t(image.height);
  glyph.left = int16_t(image.left), glyph.top = int16_t(image.top);
}

void GlyphAtlas::Place(int width, int height, Glyph& glyph) {
  for (glyph.page = 0; glyph.page < pages.size(); glyph.page++) {
    if (PlaceOn(pages[glyph.page], width, height, glyph)) return;
  }
  glyph.page = uint16_t(EmptyPage());
  PlaceOn(pages[glyph.page], width, height, glyph);
}

bool GlyphAtlas::PlaceOn(Page& page, int width, int height, Glyph& glyph) {
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves) {
    bool fits = shelf.height >= height && shelf.x + width <= pageSize;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
  bool wasteful = !best || best->height > height * 5 / 4;
  if (wasteful && top + height <= pageSize) {
    int roomy = std::min((height + 3) & ~3, pageSize - top);
    best = &page.shelves.emplace_back(Shelf{top, roomy, 0});
  }
  if (!best) return false;
  glyph.x = uint16_t(best->x), glyph.y = uint16_t(best->y);
  best->x += width;
  return true;
}

size_t GlyphAtlas::EmptyPage() {
  auto oldest = std::ranges::min_element(pages, {}, &Page::usedAt);
  if (oldest == pages.end() || oldest->usedAt == frame) {
    size_t first = pages.size();
    TextureId texture = ActiveRenderer().MakeTexture(TextureKind::Grey, pageSize, pageSize, nullptr, stackPages);
    for (int i = 0; i < stackPages; i++) pages.push_back({texture + i, 0, {}});
    return first;
  }
  oldest->shelves.clear();
  size_t page = size_t(oldest - pages.begin());
  Rebuild(entries.size(), page);
  return page;
}

const Glyph& GlyphAtlas::Insert(const Entry& entry) {
  size_t i = Slot(entry.key);
  while (entries[i & (entries.size() - 1)].key != 0) i++;
  entryCount++;
  return (entries[i & (entries.size() - 1)] = entry).glyph;
}

void GlyphAtlas::Rebuild(size_t size, size_t withoutPage) {
  std::vector<Entry> old = std::exchange(entries, std::vector<Entry>(size));
  entryCount = 0;
  for (const Entry& entry : old) {
    if (entry.key != 0 && entry.glyph.page != withoutPage) Insert(entry);
  }
}

GlyphAtlas& Glyphs() {
  static GlyphAtlas atlas;
  return atlas;
}
