/*
 * Packs pictures into a file of few large pages, and turns such a file back into textures and
 * stored pictures. Build sorts the pictures, finds places for them, then writes their descriptions
 * and the compressed pages. UnpackAtlas checks the head and the descriptions but only notes where
 * each page lies. ShowAtlas promises the textures, whose functions unpack the pages, and stores
 * the pictures. Head and Item are written and read as they lie in memory, so both directions
 * depend on their layout.
 */
#include "engine/draw/Atlas.h"

#include <zlib.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <stdexcept>
#include <tuple>

#include "engine/base/Log.h"
#include "engine/draw/PictureStore.h"
#include "engine/draw/Renderer.h"
#include "engine/files/ByteReader.h"
#include "engine/files/Content.h"

// The file: Head, then for each picture its Item and its name, then for each page its length and that many zlib bytes.
// Numbers are little-endian.
static_assert(std::endian::native == std::endian::little);

namespace {

struct Head {
  char kind[8] = {'A', 'T', 'L', 'A', 'S', ' ', '1', '\n'};
  uint32_t width = 0, height = 0;  // of each page
  uint32_t pages = 0, pictures = 0;
};

struct Item {
  uint32_t page = 0, x = 0, y = 0, width = 0, height = 0;  // pixels from the upper left corner
  Vec2 size, pivot;
  Borders stretch;
  uint32_t light = 0;  // its place in the list, from 1; 0 = none
  uint32_t nameLength = 0;
};

std::map<std::string, std::vector<TextureId>> shownAtlases;  // their pages

constexpr int maxPageSize = 4096, maxPages = 4096;
// As much as four pages of 4096 by 4096.
constexpr uint64_t maxPixels = 64 << 20;  // of all pages together: 256 MB

// Pages are divided into cells of 4 by 4 pixels. A picture fills whole ones and repeats its edge for at least
// 2 pixels around itself: so neither smoothing nor the copies at half and quarter size mix it with its neighbours.
constexpr int cell = 4, gutter = 2;

// 10 pixels need 4 cells: 2 pixels of edge before them and 4 behind. 12 pixels also need 4, with 2
// on both sides.
int CellsFor(int pixels) { return (pixels + 2 * gutter + cell - 1) / cell; }

struct Box {
  int width, height;  // cells
  uint32_t page = 0;
  int x = 0, y = 0;
};

// Puts the boxes on pages, each as far up as it can go; returns the number of pages.
uint32_t Pack(std::vector<Box>& boxes, int pageWidth, int pageHeight) {
  std::vector<std::vector<int>> pages;  // how far down each column of cells is taken
  auto findRoom = [&](Box& box, const std::vector<int>& taken) {
    // Lower than any place on the page, so a box that finds no columns fails the test at the end.
    box.y = pageHeight + 1;
    for (int x = 0; x + box.width <= pageWidth; x++) {
      int y = *std::max_element(taken.begin() + x, taken.begin() + x + box.width);
      // Strictly less, so among equal heights the leftmost place wins.
      if (y < box.y) box.x = x, box.y = y;
    }
    return box.y + box.height <= pageHeight;
  };
  const Box* last = nullptr;
  for (Box& box : boxes) {
    bool isLikeLast = last && last->width == box.width && last->height == box.height;  // which found no room earlier
    // Ends only because each box fits on an empty page. Build refuses larger ones, and PackTightly
    // tries no height below that of the highest box.
    for (box.page = isLikeLast ? last->page : 0;; box.page++) {
      if (box.page == pages.size()) pages.emplace_back(pageWidth);
      if (findRoom(box, pages[box.page])) break;
    }
    // Columns taken down to 3 and 5 put a box 4 high at 5, and both then count as taken to 9. The
    // gap above it in the first column stays empty.
    std::fill_n(pages[box.page].begin() + box.x, box.width, box.y + box.height);
    last = &box;
  }
  return uint32_t(pages.size());
}

// The same on pages of one height: the least one that needs no more of them.
Head PackTightly(std::vector<Box>& boxes, int pageSize) {
  Head head = {.pages = Pack(boxes, pageSize, pageSize), .pictures = uint32_t(boxes.size())};
  // Halves the span between the highest box, which sorting put first, and the full page. `boxes`
  // holds the packing for `high` throughout. From 3 to 10 it tries 6; if that is enough, 4; if
  // that is not, 5.
  for (int low = boxes.empty() ? pageSize : boxes[0].height, high = pageSize; low < high;) {
    int middle = (low + high) / 2;
    auto tried = boxes;
    bool isEnough = Pack(tried, pageSize, middle) == head.pages;
    if (isEnough) boxes = std::move(tried);
    (isEnough ? high : low) = isEnough ? middle : middle + 1;
  }
  for (const Box& box : boxes) {
    // Pages are cut to the cells in use: a box at 5 that is 4 wide needs 9 cells, 36 pixels.
    head.width = std::max(head.width, uint32_t(box.x + box.width) * cell);
    head.height = std::max(head.height, uint32_t(box.y + box.height) * cell);
  }
  // Widened before multiplying, since the product can exceed 32 bits.
  if (uint64_t(head.width) * head.height * head.pages > maxPixels) throw std::runtime_error("the atlas is too large");
  return head;
}

// Copies a picture into its box, with its edges repeated all around.
void Copy(const Pixels& pixels, const Box& box, Pixels& page) {
  for (int y = 0; y < box.height * cell; y++) {
    // Rows 0 to 2 of the box all get the picture's row 0, and row 3 gets row 1. Behind the last
    // row, that one is repeated.
    const Color32* from = pixels.Row(std::clamp(y - gutter, 0, pixels.height - 1));
    Color32* to = page.Row(box.y * cell + y) + box.x * cell;
    for (int x = 0; x < box.width * cell; x++) to[x] = from[std::clamp(x - gutter, 0, pixels.width - 1)];
  }
}

template <class T>
void Write(std::vector<uint8_t>& file, const T& value) {
  // Raw bytes: another field or order in Head or Item is another format, which `kind` has to tell
  // apart.
  auto bytes = reinterpret_cast<const uint8_t*>(&value);
  file.insert(file.end(), bytes, bytes + sizeof value);
}

void WritePage(std::vector<uint8_t>& file, const Pixels& page) {
  uLong size = page.data.size() * sizeof(Color32);
  std::vector<uint8_t> packed(compressBound(size));
  // Goes in as the room there is and comes out as the length used; compressBound makes the room
  // large enough for any input.
  uLong packedSize = packed.size();
  compress2(packed.data(), &packedSize, reinterpret_cast<const uint8_t*>(page.data.data()), size, 9);
  Write(file, uint32_t(packedSize));
  file.insert(file.end(), packed.begin(), packed.begin() + packedSize);
}

Head ReadHead(ByteReader& reader) {
  Head head = reader.Read<Head>();
  ByteReader::Check(std::ranges::equal(head.kind, Head().kind), "it is no atlas of this version");
  // Tested before the product below, which with each factor at most 4096 can't overflow 64 bits.
  bool isSmall = head.width <= maxPageSize && head.height <= maxPageSize && head.pages <= maxPages;
  ByteReader::Check(isSmall && uint64_t(head.width) * head.height * head.pages <= maxPixels, "it is too large");
  return head;
}

Picture ReadPicture(ByteReader& reader, const Head& head, uint32_t& light) {
  Item item = reader.Read<Item>();
  // Subtracts instead of adding, since a sum could wrap: 10 + 4294967290 is 4 in 32 bits and would
  // pass. x is compared first, so the difference can't go below 0.
  bool isInside = item.page < head.pages && item.x <= head.width && item.width <= head.width - item.x &&
                  item.y <= head.height && item.height <= head.height - item.y;
  ByteReader::Check(isInside && item.light <= head.pictures, "a picture lies outside");
  for (float number : {item.size.x, item.size.y, item.pivot.x, item.pivot.y, item.stretch.left, item.stretch.top,
                       item.stretch.right, item.stretch.bottom}) {
    // Also refuses what is no number, as every comparison with it is false.
    ByteReader::Check(std::abs(number) < 1e6f, "a picture has no proper size");
  }
  light = item.light;
  auto name = reader.Take(item.nameLength);
  float width = float(head.width), height = float(head.height);
  // `texture` is only the page's number until ShowAtlas replaces it. Textures count from below: on
  // a page 100 high, a picture at 10 and 30 high begins at 0.6 and ends at 0.9.
  return {.name = std::string(name.begin(), name.end()),
          .texture = item.page,
          .uv = {item.x / width, 1 - (item.y + item.height) / height, item.width / width, item.height / height},
          .size = item.size,
          .pivot = item.pivot,
          .stretch = item.stretch};
}

Pixels UnpackPage(std::string_view packed, const Head& head, const std::string& atlas) {
  Pixels page(int(head.width), int(head.height));
  uLong expected = page.data.size() * sizeof(Color32), size = expected;
  auto* to = reinterpret_cast<uint8_t*>(page.data.data());
  auto from = reinterpret_cast<const uint8_t*>(packed.data());
  // A page that unpacks to fewer bytes than its size needs counts as damaged too.
  if (uncompress(to, &size, from, packed.size()) == Z_OK && size == expected) return page;
  LogError("a page of the atlas {} is damaged", atlas);
  return {};
}

}  // namespace

void AtlasBuilder::Add(Picture picture, Pixels pixels, std::string light) {
  entries.push_back({std::move(picture), std::move(pixels), std::move(light)});
}

std::vector<uint8_t> AtlasBuilder::Build(int pageSize) const {
  // From here on in cells; a rest is dropped, so 1022 pixels become 255 cells.
  pageSize = std::min(pageSize, maxPageSize) / cell;
  std::vector<const Entry*> order;
  std::map<std::string_view, uint32_t> places;  // in the list, from 1
  std::vector<Box> boxes;
  for (const Entry& entry : entries) order.push_back(&entry);
  std::ranges::sort(order, {}, [](const Entry* e) {  // high ones first wastes least
    // The name decides between equal sizes, so the order of adding doesn't change the file.
    return std::tuple(-e->pixels.height, -e->pixels.width, std::string_view(e->picture.name));
  });
  for (const Entry* entry : order) {
    const std::string& name = entry->picture.name;
    boxes.push_back({CellsFor(entry->pixels.width), CellsFor(entry->pixels.height)});
    if (entry->pixels.Empty()) throw std::runtime_error(name + " is empty");
    if (std::max(boxes.back().width, boxes.back().height) > pageSize) throw std::runtime_error(name + " is too large");
    // The box is already in the list, so the first picture gets 1 and 0 stays free for no light.
    if (!places.emplace(name, boxes.size()).second) throw std::runtime_error("two pictures are called " + name);
  }

  const Head head = PackTightly(boxes, pageSize);
  std::vector<uint8_t> file;
  std::vector<Pixels> pages(head.pages, Pixels(int(head.width), int(head.height)));
  Write(file, head);
  for (size_t i = 0; i < order.size(); i++) {
    const auto& [picture, pixels, light] = *order[i];
    const Box& box = boxes[i];
    // Can be checked only when all names are known, since a light may stand behind its picture in
    // the list.
    if (!light.empty() && !places.contains(light))
      throw std::runtime_error(light + ", the light of " + picture.name + ", is missing");
    Copy(pixels, box, pages[box.page]);
    Write(file, Item{.page = box.page,
                     .x = uint32_t(box.x * cell + gutter),
                     .y = uint32_t(box.y * cell + gutter),
                     .width = uint32_t(pixels.width),
                     .height = uint32_t(pixels.height),
                     .size = picture.size,
                     .pivot = picture.pivot,
                     .stretch = picture.stretch,
                     .light = light.empty() ? 0 : places[light],
                     .nameLength = uint32_t(picture.name.size())});
    file.insert(file.end(), picture.name.begin(), picture.name.end());
  }
  for (const Pixels& page : pages) WritePage(file, page);
  return file;
}

struct UnpackedAtlas {
  using File = std::shared_ptr<const std::string>;
  struct Page {
    size_t offset, size;  // of its packed bytes in the file
  };

  std::string name;
  Head head;
  std::vector<Picture> pictures;
  std::vector<uint32_t> lights;
  std::vector<Page> pages;
  std::function<File()> read;
};

namespace {

// A large file has so many pages that reading it for each would take longer than it is worth.
constexpr size_t mostReadAgain = 1 << 20;

std::function<UnpackedAtlas::File()> ReadOrKeep(std::string file, ContentReader again) {
  // A small file isn't kept in memory but read for each page. Content that has gone gives an empty
  // text, and the page is then reported as damaged.
  if (again && file.size() <= mostReadAgain)
    return [again] { return std::make_shared<const std::string>(again().value_or("")); };
  return [kept = std::make_shared<const std::string>(std::move(file))] { return kept; };
}

}  // namespace

std::shared_ptr<UnpackedAtlas> UnpackAtlas(std::string file, const std::string& name, ContentReader again) {
  try {
    ByteReader reader{std::string_view(file)};
    auto atlas = std::make_shared<UnpackedAtlas>(name, ReadHead(reader));
    // The new entry in `lights` is filled by ReadPicture, so both lists keep the same order and
    // length.
    for (uint32_t i = 0; i < atlas->head.pictures; i++)
      atlas->pictures.push_back(ReadPicture(reader, atlas->head, atlas->lights.emplace_back()));
    for (uint32_t i = 0; i < atlas->head.pages; i++) {
      auto page = reader.Take(reader.Read<uint32_t>());
      // An offset and no pointer, because the text is moved below or read again later.
      atlas->pages.push_back({size_t(reinterpret_cast<const char*>(page.data()) - file.data()), page.size()});
    }
    atlas->read = ReadOrKeep(std::move(file), std::move(again));
    return atlas;
  } catch (const std::exception& error) {
    LogError("the atlas {} is not loaded: {}", name, error.what());
    return nullptr;
  }
}

bool ShowAtlas(std::shared_ptr<UnpackedAtlas> atlas) {
  if (!atlas) return false;
  std::vector<TextureId> pages;
  for (UnpackedAtlas::Page page : atlas->pages) {
    // The function holds all it needs by value, so it works after the atlas is gone.
    pages.push_back(ActiveRenderer().PromiseTexture([page, read = atlas->read, head = atlas->head, name = atlas->name] {
      UnpackedAtlas::File file = read();
      // If the file has become shorter, substr would throw for an offset behind its end; min gives
      // it an empty piece instead.
      return UnpackPage(std::string_view(*file).substr(std::min(page.offset, file->size()), page.size), head, name);
    }));
  }
  std::vector<Picture*> stored;
  for (Picture& picture : atlas->pictures) {
    picture.texture = pages[picture.texture];
    stored.push_back(StorePicture(std::move(picture), false));
  }
  // A second pass, since a light may be stored after the picture that names it. Light 3 is
  // stored[2].
  for (size_t i = 0; i < stored.size(); i++)
    stored[i]->light = atlas->lights[i] ? stored[atlas->lights[i] - 1] : nullptr;
  // Must come before the new pages are entered under this name, or it would remove those.
  RemoveAtlas(atlas->name);
  shownAtlases[atlas->name] = std::move(pages);
  return true;
}

void RemoveAtlas(const std::string& name) {
  auto found = shownAtlases.find(name);
  if (found == shownAtlases.end()) return;
  RemoveTextures(found->second);
  shownAtlases.erase(found);
}

bool LoadAtlas(std::span<const uint8_t> file, const std::string& name) {
  return ShowAtlas(UnpackAtlas(std::string(file.begin(), file.end()), name));
}

bool LoadAtlas(const std::string& name) {
  ContentReader read = FindContent(name);
  // Passes `read` on too, so that a small atlas can be read again.
  return ShowAtlas(UnpackAtlas(read ? read().value_or("") : "", name, read));
}
