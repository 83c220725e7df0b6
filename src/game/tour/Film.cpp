/*
 * Each map runs in a child process of its own, where a Session plays it for ninety frames that are
 * pasted into one sheet. The parent starts the children without waiting in between, and then
 * gathers their exit statuses.
 */
#include "game/tour/Film.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>

#include "engine/draw/Pixels.h"
#include "game/autoplay/Session.h"
#include "game/autoplay/Steps.h"
#include "game/tour/Balance.h"
#include "server/LocalServers.h"

namespace fs = std::filesystem;

constexpr int columns = 15, rows = 6, width = 216, height = 384;  // of a frame, in pixels

static Pixels ReadPicture(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  const std::vector<char> bytes((std::istreambuf_iterator<char>(file)), {});
  return DecodePicture({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

static void Film(int mapID, const fs::path& folder) {
  const fs::path frames = folder / std::to_string(mapID);
  Session game({.as = "beginner", .residents = usualCompany, .width = width, .height = height, .pictures = frames});
  Arrive({mapID});
  Pixels sheet(columns * width, rows * height);
  for (int i = 0; i < columns * rows; i++) {
    Pass(1);
    game.SaveFrame("frame");
    const Pixels frame = ReadPicture(frames / "frame.png");
    for (int y = 0; y < std::min(frame.height, height); y++) {
      // Frames fill the sheet row by row: frame 17 goes to row 17 / 15 = 1 and column 17 % 15 = 2,
      // so its corner is at x 432, y 384.
      std::copy_n(frame.Row(y), std::min(frame.width, width),
                  sheet.Row(i / columns * height + y) + i % columns * width);
    }
  }
  SavePng(sheet, frames.string() + ".png");
  fs::remove_all(frames);
}

int FilmHunts(const std::vector<int>& mapIDs, const fs::path& folder) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  for (int mapID : mapIDs) {
    if (fork() != 0) continue;
    Film(mapID, folder);
    // The child must end here, or it would go on with the loop and fork for the remaining maps
    // too.
    std::exit(0);
  }
  int failed = 0;
  for (int status = 0; wait(&status) > 0;) failed += status != 0;
  return failed;
}
