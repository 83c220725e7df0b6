#pragma once
// The game's fonts: Noto Sans CJK with the character forms of the player's language, then fallbacks for what it lacks.
// They know how wide letters are and draw their shapes; GlyphAtlas keeps the shapes.
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct GlyphId {
  uint16_t face = 0;  // 0 has the built-in shapes below
  uint16_t glyph = 0;
  constexpr bool operator==(const GlyphId&) const = default;
};
constexpr GlyphId blankGlyph{0, 0};
constexpr GlyphId missingGlyph{0, 1};  // a box, for characters that no font has
constexpr GlyphId solidGlyph{0, 2};    // covered everywhere, for lines

struct FontLetter {
  GlyphId id;
  float advance = 0;  // em
};

// In pixels.
struct GlyphLook {
  float size = 0;
  float outline = 0;  // 0 = the letter itself, else the letter grown by this much on every side
  float shift = 0;    // to the right, less than a pixel
};

struct GlyphImage {
  int width = 0, height = 0;
  int left = 0, top = 0;          // of its upper left corner, from the pen's place on the baseline, y up
  std::vector<uint8_t> coverage;  // row by row from the top
};

class FontSet {
 public:
  FontSet();
  ~FontSet();

  // "Korean", "Japanese", "ChineseSimplified" ...: Han characters look different in each.
  void SetLanguage(std::string_view language);
  // Takes these files; without them the device's font folders are searched for Noto Sans CJK.
  void SetFiles(std::string regular, std::string bold);
  // Asked in this order for characters that the main fonts lack; opened when first needed.
  void SetFallbacks(std::vector<std::string> files);
  // Changes whenever letters may have changed their shapes and widths.
  int Version() const { return version; }

  const FontLetter& Letter(char32_t code, bool bold);
  // How much closer (below 0) the second letter stands to the first, in em.
  float Kerning(char32_t first, char32_t second, bool bold);

  void Draw(GlyphId id, const GlyphLook& look, GlyphImage& image);

 private:
  struct Library;
  using Page = std::array<FontLetter, 256>;
  struct Weight {
    std::string file;
    uint16_t face = 0;
    std::vector<std::unique_ptr<Page>> pages;  // by code point / 256
    std::vector<float> kerning;                // of pairs of ASCII characters, each measured when first asked for
  };

  void Forget();
  void Open(Weight& weight, std::string_view usualFile);
  FontLetter Find(char32_t code, const Weight& weight);

  std::unique_ptr<Library> library;
  Weight regular, bold;
  std::vector<std::string> fallbacks;
  std::string region = "KR";
  int version = 1;
};

FontSet& Fonts();

// Every font file in the device's usual folders.
const std::vector<std::string>& InstalledFonts();
