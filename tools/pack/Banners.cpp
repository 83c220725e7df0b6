// The pictures event-* of content/art/events.js are also offered by the content server, each as a file of its own.
#include <SDL_image.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

#include "pack/Kinds.h"

namespace fs = std::filesystem;

void OfferBanners(const char* drawings, const char* folder) {
  fs::create_directories(folder);
  for (const fs::path& drawing : fs::directory_iterator(drawings)) {
    const fs::path file = (folder / drawing.filename()).replace_extension(".png");
    if (!drawing.filename().string().starts_with("event-")) continue;
    if (fs::exists(file) && fs::last_write_time(file) >= fs::last_write_time(drawing)) continue;
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> drawn(IMG_Load(drawing.c_str()), SDL_FreeSurface);
    if (!drawn || IMG_SavePNG(drawn.get(), file.c_str()) != 0) throw std::runtime_error(SDL_GetError());
  }
}
