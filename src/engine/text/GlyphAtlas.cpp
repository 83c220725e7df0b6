/*
 * Draws glyphs when they are first asked for, packs them in shelves on texture pages and remembers
 * them in a hash table. A miss in Find leads to Add, which draws the shape, has Upload find room
 * for it and enters the result. When no page has room, either a stack of new pages is made or the
 * page unused for longest is emptied, and its entries leave the table. BeginText must come before
 * the lookups of a text, because its frame number tells which pages are still in use.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/frame/Time.h"

// Around each glyph, so that neighbours do not show when it is drawn turned or scaled.
constexpr int margin = 1;
constexpr size_t noPage = SIZE_MAX;

// At four steps a pixel, 20.3 pixels become 81, which Size gives back as 20.25. The least size of
// 4 also keeps keys from being 0, the mark of a free slot.
static uint32_t Quarters(float pixels, uint32_t least, uint32_t most) {
  return uint32_t(std::clamp(std::round(pixels * 4), float(least), float(most)));
}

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
  // A blank keeps page 0 in its entry, and Find marks that page as used, so one has to exist even
  // before anything is uploaded.
  if (pages.empty()) EmptyPage();
  // A shape too large for a page is remembered with an empty area.
  if (image.width > 0 && std::max(image.width, image.height) + 2 * margin <= pageSize) Upload(entry.glyph);
  pages[entry.glyph.page].usedAt = frame;
  if (entryCount * 2 >= entries.size()) Rebuild(entries.size() * 2, noPage);
  return Insert(entry);
}

void GlyphAtlas::Upload(Glyph& glyph) {
  constexpr float texel = 1.0f / pageSize;
  int width = image.width + 2 * margin, height = image.height + 2 * margin;
  Spot spot = Place(width, height);
  // The clear margin is uploaded too, since an emptied page still has its old pixels.
  framed.assign(size_t(width) * height, 0);
  for (int y = 0; y < image.height; y++) {
    std::memcpy(&framed[(y + margin) * width + margin], &image.coverage[y * image.width], image.width);
  }
  ActiveRenderer().UpdateTexture(pages[spot.page].texture, spot.x, spot.y, width, height, framed.data());
  const Vec2 size{float(image.width), float(image.height)};
  const float left = float(spot.x + margin), foot = float(spot.y + margin + image.height);
  glyph = {.page = spot.page,
           .area = {float(image.left), float(image.top - image.height), size.x, size.y},
           .uv = {left * texel, 1 - foot * texel, size.x * texel, size.y * texel}};
}

GlyphAtlas::Spot GlyphAtlas::Place(int width, int height) {
  Spot spot{};
  for (size_t page = 0; page < pages.size(); page++) {
    if (PlaceOn(page, width, height, spot)) return spot;
  }
  PlaceOn(EmptyPage(), width, height, spot);
  return spot;
}

bool GlyphAtlas::PlaceOn(size_t index, int width, int height, Spot& spot) {
  Page& page = pages[index];
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves) {
    bool fits = shelf.height >= height && shelf.x + width <= pageSize;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  int top = page.shelves.empty() ? 0 : page.shelves.back().y + page.shelves.back().height;
  // A glyph 20 high accepts a shelf of up to 25; a higher one is taken only when no new shelf fits
  // below.
  bool wasteful = !best || best->height > height * 5 / 4;
  if (wasteful && top + height <= pageSize) {
    int roomy = std::min((height + 3) & ~3, pageSize - top);
    best = &page.shelves.emplace_back(Shelf{top, roomy, 0});
  }
  if (!best) return false;
  spot = {index, best->x, best->y};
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
  // Taking entries out singly would break the probing for those behind them, hence the whole table
  // is rebuilt.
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
