/*
 * Finds the glyph for a character, measures it in em and draws it as an image of coverage at a
 * given size, by means of FreeType and HarfBuzz. Letter opens the font of a weight at its first
 * use and fills its tables one entry at a time; Kerning gives 0 until that has happened. A GlyphId
 * from Letter goes to Draw, which renders it afresh. A change of language or files empties the
 * tables through Forget, but the library keeps its faces open, so older ids can still be drawn.
 */
#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include <harfbuzz/hb-ft.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/base/Math.h"

namespace {

constexpr char32_t firstKerned = ' ', lastKerned = '~';
constexpr size_t kernedCount = lastKerned - firstKerned + 1;
// Far from any kerning in em, so it can mark the entries of the table that are still to be
// measured.
constexpr float notMeasured = -1000;

// Stands for "…" where it is written as three full stops; the fonts' own one is as wide as a Han character.
constexpr uint16_t threeStops = 0xFFFF;

struct Region {
  std::string_view language, region;
};
constexpr Region regions[] = {
    {"Japanese", "JP"}, {"Chinese", "SC"}, {"ChineseSimplified", "SC"}, {"ChineseTraditional", "TC"}};

struct FaceCloser {
  void operator()(FT_Face face) const { FT_Done_Face(face); }
};
using Face = std::unique_ptr<FT_FaceRec, FaceCloser>;

struct ShaperCloser {
  void operator()(hb_font_t* font) const { hb_font_destroy(font); }
};
using Shaper = std::unique_ptr<hb_font_t, ShaperCloser>;

// Joined letters would come back as one glyph, and MeasureKerning, which looks at the first glyph
// of the pair, would measure the ligature instead.
constexpr hb_feature_t withoutLigatures[] = {
    {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};

// The font holds a reference to the HarfBuzz face, and that one to the FreeType face, so the local
// reference is given up here. No scale is set, which leaves the measures in font units.
Shaper MakeShaper(FT_Face face) {
  hb_face_t* tables = hb_ft_face_create_referenced(face);
  Shaper shaper(hb_font_create(tables));
  hb_face_destroy(tables);
  return shaper;
}

// Marks, joiners and line controls that show nothing when the font has no picture for them.
bool IsInvisible(char32_t code) {
  return code < ' ' || (code >= 0x7F && code < 0xA0) || code == 0xAD || (code >= 0x200B && code <= 0x200F) ||
         (code >= 0x2028 && code <= 0x202E) || (code >= 0x2060 && code <= 0x206F) ||
         (code >= 0xFE00 && code <= 0xFE0F) || code == 0xFEFF;
}

// Stands in the face number of a letter, while threeStops has the same value but stands in the
// glyph number.
constexpr uint16_t notLookedUp = 0xFFFF;

// Without scaling FreeType answers in font units: 500 units in a font with 1000 to the em give
// 0.5. If it fails, the width is 0.
float Advance(FT_Face face, FT_UInt glyph) {
  FT_Fixed units = 0;
  FT_Get_Advance(face, glyph, FT_LOAD_NO_SCALE, &units);
  return Ratio(float(units), float(face->units_per_EM));
}

// FreeType counts in 64ths of a pixel, so 1.5 becomes 96.
int Fixed(float pixels) { return int(std::lround(pixels * 64)); }

// Heights count upwards from the baseline, rows downwards from image.top: with image.top 10, a box
// from 1 to 8 fills the rows 2 to 8. Nothing is clipped, so the box has to lie within the image.
void FillBox(GlyphImage& image, int left, int bottom, int right, int top, uint8_t coverage) {
  for (int y = image.top - top; y < image.top - bottom; y++) {
    std::fill_n(image.coverage.begin() + y * image.width + left - image.left, right - left, coverage);
  }
}

// A frame standing on the baseline. At size 20 without an outline it goes from 1 to 10 across and
// up to 14, with a line of 1 pixel. With an outline it is a full box, larger by the outline on
// each side. The inside is cleared only where the lines leave room for it.
void DrawMissing(const GlyphLook& look, GlyphImage& image) {
  int grow = int(std::lround(look.outline)), line = std::max(1, int(look.size * 0.06f));
  int left = int(look.size * 0.08f), right = std::max(left + 1, int(look.size * 0.52f));
  int top = std::max(1, int(look.size * 0.73f));
  image.left = left - grow, image.top = top + grow;
  image.width = right - left + 2 * grow, image.height = top + 2 * grow;
  image.coverage.assign(size_t(image.width) * image.height, 255);
  if (grow == 0 && right - left > 2 * line && top > 2 * line)
    FillBox(image, left + line, line, right - line, top - line, 0);
}

void Copy(const FT_Bitmap& bitmap, int left, int top, GlyphImage& image) {
  image.left = left, image.top = top;
  image.width = int(bitmap.width), image.height = int(bitmap.rows);
  image.coverage.resize(size_t(image.width) * image.height);
  // Row by row, because FreeType's rows may be padded. The image has no padding, which Grow and
  // Repeat count on.
  for (int y = 0; y < image.height; y++) {
    std::memcpy(image.coverage.data() + y * image.width, bitmap.buffer + y * bitmap.pitch, bitmap.width);
  }
}

// Every covered point becomes a disc. FreeType's stroker would leave gaps where the strokes of a letter are close.
void Grow(GlyphImage& image, float radius) {
  int reach = int(std::ceil(radius));
  GlyphImage grown{image.width + 2 * reach, image.height + 2 * reach, image.left - reach, image.top + reach, {}};
  grown.coverage.assign(size_t(grown.width) * grown.height, 0);
  // With rows as long as the grown ones, so that one pass moves all of them.
  std::vector<uint8_t> letter(size_t(grown.width) * image.height);
  for (int y = 0; y < image.height; y++) {
    std::copy_n(&image.coverage[y * image.width], image.width, &letter[y * grown.width]);
  }
  // For 10 by 3 pixels and reach 2 the grown image is 14 by 7 and count is 42 - 4 = 38. The last
  // shift starts at 60 and so ends exactly at 98, the size of the image. The zeros that pad each
  // row may run into the next one, where max ignores them.
  const size_t count = letter.size() - 2 * size_t(reach);  // up to the end of the last row's own part
  for (int dy = -reach; dy <= reach; dy++) {
    for (int dx = -reach; dx <= reach; dx++) {
      // Full weight up to the radius, then fading out over one pixel: with radius 1.5 a distance
      // of 2 gives 128 of 256. This smooths the edge of the disc.
      int weight = int(Clamp01(radius + 1 - std::hypot(float(dx), float(dy))) * 256);
      uint8_t* to = &grown.coverage[(reach + dy) * grown.width + reach + dx];
      if (weight == 256) {
        for (size_t i = 0; i < count; i++) to[i] = std::max(to[i], letter[i]);
      } else if (weight > 0) {
        // The larger value is kept, not the sum, so overlapping discs can't overflow a byte.
        for (size_t i = 0; i < count; i++) to[i] = std::max(to[i], uint8_t(letter[i] * weight >> 8));
      }
    }
  }
  image = std::move(grown);
}

// Three times the same image, `step` pixels apart.
void Repeat(GlyphImage& image, int step) {
  GlyphImage one = image;
  image.width += 2 * step;
  image.coverage.assign(size_t(image.width) * image.height, 0);
  // Each row is visited three times, once for each copy. With width 3 and step 5 the new width is
  // 13, and i = 4 puts row 1 of the second copy at 13 + 5 = 18. Copies that overlap keep the
  // larger coverage.
  for (int i = 0; i < 3 * one.height; i++) {
    int y = i / 3, from = y * one.width, to = y * image.width + i % 3 * step;
    for (int x = 0; x < one.width; x++) {
      uint8_t& covered = image.coverage[to + x];
      covered = std::max(covered, one.coverage[from + x]);
    }
  }
}

}  // namespace

struct FontSet::Library {
  FT_Library freetype = nullptr;
  struct Opened {
    std::string name;  // file and region
    Face face;
    Shaper shaper;  // made when first needed
  };
  // Never closed, so that a GlyphId keeps its meaning; the first one stands for the built-in shapes.
  std::vector<Opened> faces = std::vector<Opened>(1);

  Library() {
    if (FT_Init_FreeType(&freetype)) LogError("FreeType does not start");
  }
  ~Library() {
    // The faces need a running FreeType to be closed, so they go first.
    faces.clear();
    FT_Done_FreeType(freetype);
  }

  FT_Face At(uint16_t face) const { return faces[face].face.get(); }

  // In em, by the font's own table of pairs.
  float MeasureKerning(uint16_t face, char32_t first, char32_t second) {
    // Needs a face that was opened. Kerning sees to that, as its table is filled only for a weight
    // that has one.
    Opened& opened = faces[face];
    if (!opened.shaper) opened.shaper = MakeShaper(opened.face.get());
    const uint32_t pair[] = {first, second};
    hb_buffer_t* letters = hb_buffer_create();
    hb_buffer_add_codepoints(letters, pair, 2, 0, 2);
    hb_buffer_guess_segment_properties(letters);
    hb_shape(opened.shaper.get(), letters, withoutLigatures, std::size(withoutLigatures));
    // Both values are read before the buffer is destroyed, since the arrays belong to it.
    hb_codepoint_t glyph = hb_buffer_get_glyph_infos(letters, nullptr)->codepoint;
    int advance = hb_buffer_get_glyph_positions(letters, nullptr)->x_advance;
    hb_buffer_destroy(letters);
    // What the first letter's width changes by in front of the second: 560 units in the pair
    // against 600 alone are -40, or -0.04 em at 1000 units to the em.
    int units = advance - hb_font_get_glyph_h_advance(opened.shaper.get(), glyph);
    return Ratio(float(units), float(opened.face->units_per_EM));
  }

  // 0 when the file is no font that can be scaled.
  uint16_t Open(const std::string& file, const std::string& region) {
    std::string name = file + " " + region;
    auto known = std::ranges::find(faces, name, &Opened::name);
    // A failed file is entered too, with a null face, so it is neither tried nor logged again. The
    // index in the list is the face number of a GlyphId, hence entries are only ever added at the
    // end.
    if (known == faces.end()) known = faces.insert(faces.end(), {name, Load(file, region)});
    return known->face ? uint16_t(known - faces.begin()) : 0;
  }

  // A collection has one face for each region, called "... JP", "... KR"; the first stands for an unknown one.
  Face Load(const std::string& file, const std::string& region) {
    Face first;
    // The number of faces is known only once one is open, so the count starts at 1 and is
    // corrected in the loop. Faces that are neither returned nor kept as the first are closed at
    // the end of each turn.
    for (long i = 0, count = 1; i < count; i++) {
      FT_Face opened = nullptr;
      if (FT_New_Face(freetype, file.c_str(), i, &opened)) break;
      Face face(opened);
      if (!FT_IS_SCALABLE(opened)) break;
      if (opened->family_name && std::string_view(opened->family_name).ends_with(" " + region)) return face;
      count = opened->num_faces;
      if (!first) first = std::move(face);
    }
    if (!first) LogWarning("{} is no font that can be used", file);
    return first;
  }
};

FontSet::FontSet() : library(std::make_unique<Library>()) { Forget(); }
FontSet::~FontSet() = default;

void FontSet::SetLanguage(std::string_view language) {
  auto known = std::ranges::find(regions, language, &Region::language);
  // Languages that are not in the table get "KR". Two that share a region, such as Chinese and
  // ChineseSimplified, keep the tables when one follows the other.
  std::string_view wanted = known == std::end(regions) ? "KR" : known->region;
  if (region == wanted) return;
  region = wanted;
  Forget();
}

void FontSet::SetFiles(std::string regularFile, std::string boldFile) {
  regular.file = std::move(regularFile);
  bold.file = std::move(boldFile);
  Forget();
}

void FontSet::SetFallbacks(std::vector<std::string> files) {
  fallbacks = std::move(files);
  Forget();
}

// Also ends the life of the references that Letter has returned. The new version number shows that
// earlier letters and measures are out of date.
void FontSet::Forget() {
  for (Weight* weight : {&regular, &bold}) {
    weight->face = 0;
    weight->pages.clear();
    weight->kerning.clear();
  }
  version++;
}

const FontLetter& FontSet::Letter(char32_t code, bool isBold) {
  Weight& weight = isBold ? bold : regular;
  if (weight.pages.empty()) Open(weight, isBold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc");
  // Codes beyond Unicode become the replacement character, which also keeps the index within the
  // 0x1100 pages of 256 letters. U+AC00 is entry 0 of page 0xAC.
  if (code >= 0x110000) code = 0xFFFD;
  std::unique_ptr<Page>& page = weight.pages[code >> 8];
  if (!page) {
    page = std::make_unique<Page>();
    page->fill({{notLookedUp, 0}, 0});
  }
  FontLetter& letter = (*page)[code & 0xFF];
  // The result is kept even if no font has the letter, so the fallbacks are searched once for each
  // code.
  if (letter.id.face == notLookedUp) letter = Find(code, weight);
  return letter;
}

void FontSet::Open(Weight& weight, std::string_view usualFile) {
  // Done before the font is looked for: Letter takes empty pages as not yet opened, and a missing
  // font would otherwise be searched and logged for each letter.
  weight.pages.resize(0x1100);
  std::string file = weight.file;
  if (file.empty()) {
    auto installed = std::ranges::find_if(InstalledFonts(), [&](auto& path) { return path.ends_with(usualFile); });
    if (installed != InstalledFonts().end()) file = *installed;
  }
  if (!file.empty()) weight.face = library->Open(file, region);
  if (!weight.face) {
    LogError("No font for the game's texts: {} is missing", file.empty() ? usualFile : file);
    return;
  }

  // Left empty without a font, which makes Kerning return 0.
  weight.kerning.assign(kernedCount * kernedCount, notMeasured);
}

FontLetter FontSet::Find(char32_t code, const Weight& weight) {
  // Comes before the fonts are asked, so these codes get an empty letter whatever glyphs a font
  // has.
  if (IsInvisible(code)) return {};
  if (code == U'…' && region == "KR") {
    // Three full stops, with three times the width of one. Draw knows them by their glyph number
    // and repeats the image of the stop. If no font has a full stop, the sign is looked up like
    // others.
    FontLetter stop = Find('.', weight);
    if (stop.id != missingGlyph) return {{stop.id.face, threeStops}, 3 * stop.advance};
  }
  uint16_t index = weight.face;
  // The weight's own face comes first, then the fallbacks in order, each opened when it is first
  // needed. Glyph 0 means that a face lacks the letter. After the last fallback the missing glyph
  // is given, 0.6 em wide.
  for (size_t next = 0;; next++) {
    FT_Face face = library->At(index);
    FT_UInt glyph = face ? FT_Get_Char_Index(face, code) : 0;
    if (glyph) return {{index, uint16_t(glyph)}, Advance(face, glyph)};
    if (next == fallbacks.size()) return {missingGlyph, 0.6f};
    index = library->Open(fallbacks[next], region);
  }
}

float FontSet::Kerning(char32_t first, char32_t second, bool isBold) {
  Weight& weight = isBold ? bold : regular;
  // A code below the blank wraps around to a huge number, so one comparison covers both ends. The
  // pair A and V gives 33 and 54, which is entry 33 * 95 + 54 = 3189.
  size_t a = first - firstKerned, b = second - firstKerned;
  if (a >= kernedCount || b >= kernedCount || weight.kerning.empty()) return 0;
  float& kerning = weight.kerning[a * kernedCount + b];
  if (kerning == notMeasured) kerning = library->MeasureKerning(weight.face, first, second);
  return kerning;
}

void FontSet::Draw(GlyphId id, const GlyphLook& look, GlyphImage& image) {
  // Emptied first, so that each early return below leaves an image without pixels.
  image = {};
  if (id == missingGlyph) return DrawMissing(look, image);
  if (id == solidGlyph) {
    image = {4, 4, 0, 4, std::vector<uint8_t>(16, 255)};
    return;
  }
  if (id.face == 0) return;
  FT_Face face = library->At(id.face);
  bool isEllipsis = id.glyph == threeStops;
  FT_UInt index = isEllipsis ? FT_Get_Char_Index(face, '.') : id.glyph;
  // At 72 dots per inch a point is a pixel. The size is at least one 64th, because FreeType would
  // take a height of 0 as not given.
  if (FT_Set_Char_Size(face, 0, std::max(1, Fixed(look.size)), 72, 72)) return;
  // Fitted to the pixels in height only: lines get sharp, widths stay true at every size.
  if (FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT)) return;
  FT_GlyphSlot slot = face->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return;
  // Moves the outline by a part of a pixel before it is rendered, so the smoothing fits the place
  // where the letter will stand.
  FT_Outline_Translate(&slot->outline, Fixed(look.shift), 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return;
  Copy(slot->bitmap, slot->bitmap_left, slot->bitmap_top, image);
  // The stops are set apart by the width that Find counted, rounded to whole pixels: 0.25 em at
  // size 20 are 5. This comes before Grow, so the outline goes round all three.
  if (isEllipsis && image.width > 0) Repeat(image, int(std::lround(look.size * Advance(face, index))));
  if (look.outline > 0 && image.width > 0) Grow(image, look.outline);
}

FontSet& Fonts() {
  static FontSet fonts;
  return fonts;
}

// The folders are searched once, at the first call; fonts installed later are not seen. With the
// error codes a folder that is missing or can't be read is passed over instead of throwing. The
// order of the folders decides which of several matching files Open takes.
const std::vector<std::string>& InstalledFonts() {
  static const std::vector<std::string> files = [] {
    std::vector<std::string> found;
    const char* home = std::getenv("HOME");
    const std::string folders[] = {"/system/fonts",          "/usr/share/fonts",
                                   "/usr/local/share/fonts", home ? std::string(home) + "/.local/share/fonts" : "",
                                   "/System/Library/Fonts",  "/Library/Fonts",
                                   "C:/Windows/Fonts"};
    for (auto& folder : folders) {
      std::error_code error;
      std::filesystem::recursive_directory_iterator entry(folder, error), end;
      for (; !error && entry != end; entry.increment(error)) {
        std::string ending = entry->path().extension().string();
        if (ending == ".ttc" || ending == ".ttf" || ending == ".otf") found.push_back(entry->path().string());
      }
    }
    return found;
  }();
  return files;
}
