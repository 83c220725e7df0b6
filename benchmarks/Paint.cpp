// How many screens' worth of pixels a frame paints, which is what a small graphics chip has to do. A window that fills
// the view hides the field, so that with it no more is painted than without.
#include <fmt/format.h>

#include <cstdlib>
#include <numeric>

#include "Bench.h"
#include "EachScreen.h"
#include "engine/draw/GlRenderer.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/HidesBelow.h"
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

double PaintedByFullest(bool isWindow, int width = 1080, int height = 1920) {
  unsetenv("GALLIUM_NOOP");
  Window window("bench", width, height);
  auto count = [=](const std::string& screen) {
    OpenSample(screen);
    Pass(1);
    return HidesBelow::Shown().empty() == isWindow ? 0 : CountScreens();
  };
  const std::vector<std::string> screens = (Session(), AllScreens());
  return HighestOf(screens, {}, count);
}

constexpr double field = 7.5;
constexpr double shaded = 8;     // a small window leaves most of the field under a shade
constexpr double onItsSide = 5;  // a phone shows less of the field then, and the field alone paints 4.2
constexpr double fight = 9.5;    // with all that flies, on whatever ground one comes to
constexpr double reveal = 9.5;   // the field shows through a shade, with beams over it

BENCH(PaintedInTown, "screens", field) { return Painted(""); }
BENCH(PaintedInHunt, "screens", fight) { return Painted("", reedBank); }
BENCH(PaintedInRaid, "screens", fight) { return Painted("", kilnLord); }
BENCH(PaintedByShop, "screens", field) { return Painted("Popup_Shop"); }
BENCH(PaintedByBag, "screens", field) { return Painted("Popup_Inventory:1"); }
BENCH(PaintedByFullestWindow, "screens", shaded) { return PaintedByFullest(true); }
BENCH(PaintedByFullestReveal, "screens", reveal) { return PaintedByFullest(false); }
BENCH(PaintedByFullestWindowOnItsSide, "screens", onItsSide) { return PaintedByFullest(true, 1920, 1080); }

}  // namespace
