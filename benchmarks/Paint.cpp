// How many screens' worth of pixels a frame paints, which is what a small graphics chip has to do. A window that fills
// the view hides the field, so that with it no more is painted than without.
#include <fmt/format.h>

#include <cstdlib>
#include <numeric>

#include "Bench.h"
#include "engine/draw/GlRenderer.h"
#include "engine/stage/DrawList.h"
#include "engine/window/Window.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/Steps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"

namespace {

double CountScreens() {
  auto& renderer = dynamic_cast<GlRenderer&>(ActiveRenderer());
  renderer.countsPaint = true;
  DrawStage(renderer);
  const Pixels painted = renderer.ReadFrame();
  const auto times = std::accumulate(painted.data.begin(), painted.data.end(), uint64_t(0),
                                     [](uint64_t sum, Color32 pixel) { return sum + pixel.r; });
  return double(times) / double(painted.data.size());
}

// The most of some frames. "" is the field alone.
double Painted(const std::string& screen, int map = 0) {
  unsetenv("GALLIUM_NOOP");  // which the others are measured with: nothing would be painted
  Window window("bench", 1080, 1920);
  Session game({.map = map});
  if (!screen.empty()) OpenLink(screen);
  Pass(2);
  double most = 0;
  for (int second = 0; second < 5; second++) {
    most = std::max(most, CountScreens());
    Pass(1);
  }
  return most;
}

// Names the five that paint most, and returns the first.
double PaintedByFullest() {
  unsetenv("GALLIUM_NOOP");
  Window window("bench", 1080, 1920);
  std::optional<Session> game(std::in_place);
  std::vector<std::pair<double, std::string>> counts;
  for (const std::string& screen : AllScreens()) {
    try {
      OpenSample(screen);
      Pass(1);
      counts.emplace_back(CountScreens(), screen);
      CloseScreens();
    } catch (const std::exception& error) {
      fmt::print(stderr, "{} was not measured: {}\n", screen, error.what());
      game.reset();
      game.emplace();
    }
  }
  std::ranges::sort(counts, std::greater());
  for (auto& [count, screen] : counts | std::views::take(5)) fmt::print(stderr, "  {} {:.1f}\n", screen, count);
  return counts.at(0).first;
}

constexpr double field = 7.5, fight = 9.5;

BENCH(PaintedInTown, "screens", field) { return Painted(""); }
BENCH(PaintedInHunt, "screens", field) { return Painted("", reedBank); }
BENCH(PaintedInRaid, "screens", fight) { return Painted("", kilnLord); }
BENCH(PaintedByShop, "screens", field) { return Painted("Popup_Shop"); }
BENCH(PaintedByBag, "screens", field) { return Painted("Popup_Inventory:1"); }
BENCH(PaintedByFullestScreen, "screens", field) { return PaintedByFullest(); }

}  // namespace
