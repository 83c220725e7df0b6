// The pictures event-* of content/art/events.js are also offered by the content server, each as a file of its own.
// Those that the event board shows have the event's name painted on them: event-moon-Korean.png.
#include <SDL_image.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <utility>

#include "engine/base/Color.h"
#include "engine/text/Fonts.h"
#include "engine/text/Utf8.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* rows = "content/tables/Items/events.xml";
constexpr float left = 300, baseline = 142, most = 570, letterSize = 64;  // beside the sign that a banner has

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

Surface Draw(const fs::path& drawing) {
  Surface drawn(IMG_Load(drawing.c_str()), SDL_FreeSurface);
  Surface plain(drawn ? SDL_ConvertSurfaceFormat(drawn.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
  if (!plain) throw std::runtime_error(SDL_GetError());
  return plain;
}

std::string Png(SDL_Surface& picture) {
  std::string bytes(size_t(picture.pitch) * picture.h + 65536, 0);  // more than any file of it needs
  std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> file(SDL_RWFromMem(bytes.data(), int(bytes.size())), SDL_RWclose);
  if (IMG_SavePNG_RW(&picture, file.get(), false) != 0) throw std::runtime_error(SDL_GetError());
  bytes.resize(size_t(SDL_RWtell(file.get())));
  return bytes;
}

void Stamp(SDL_Surface& picture, const GlyphImage& letter, int x, int y, Color32 color) {
  for (int row = std::max(0, -y); row < letter.height && y + row < picture.h; ++row)
    for (int column = std::max(0, -x); column < letter.width && x + column < picture.w; ++column) {
      auto* pixel = static_cast<uint8_t*>(picture.pixels) + (y + row) * picture.pitch + (x + column) * 4;
      const int cover = letter.coverage[size_t(row) * letter.width + column];
      const uint8_t parts[] = {color.r, color.g, color.b};
      for (int i = 0; i < 3; ++i) pixel[i] = uint8_t((pixel[i] * (255 - cover) + parts[i] * cover) / 255);
    }
}

void Write(SDL_Surface& picture, std::string_view words) {
  const std::u32string letters = ToCodePoints(words);
  float width = 0;
  for (char32_t letter : letters) width += Fonts().Letter(letter, true).advance;
  const float size = std::min(letterSize, most / std::max(width, 1.0f));
  for (auto [outline, color] : {std::pair{6.0f, Color32{20, 21, 51, 255}}, {0.0f, Color32{255, 246, 224, 255}}}) {
    float pen = left;
    for (char32_t letter : letters) {
      const FontLetter& form = Fonts().Letter(letter, true);
      GlyphImage image;
      Fonts().Draw(form.id, {size, outline}, image);
      Stamp(picture, image, int(pen) + image.left, int(baseline) - image.top, color);
      pen += form.advance * size;
    }
  }
}

}  // namespace

void OfferBanners(const char* drawings, const char* folder) {
  Target banners(folder, "build/packs/notes/banners");
  const std::string code = ReadText("tools/pack/Banners.cpp");
  for (const fs::path drawing : FilesBelow(drawings, ".svg")) {
    if (!drawing.filename().string().starts_with("event-")) continue;
    banners.Make(drawing.stem().string() + ".png", code + ReadText(drawing), [&] { return Png(*Draw(drawing)); });
  }

  pugi::xml_document document;
  for (pugi::xml_node row : ReadXml(rows, document).children("Item")) {
    const std::string picture = row.attribute("Sprite2").value();
    if (picture.empty() || row.attribute("Type").value() != std::string_view("NOTICE")) continue;
    const std::string drawing = std::string(drawings) + "/" + picture + ".svg";
    for (auto [attribute, language] : {std::pair{"Name", "English"}, {"Name_Korean", "Korean"}}) {
      const std::string words = row.attribute(attribute).value();
      banners.Make(picture + "-" + language + ".png", code + ReadText(drawing) + words, [&] {
        Surface named = Draw(drawing);
        Write(*named, words);
        return Png(*named);
      });
    }
  }
  banners.DeleteOthers();
}
