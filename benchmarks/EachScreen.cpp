/*
 * Runs a measure over a list of screens and returns the largest result. Each screen has up to two
 * attempts: an exception in either one replaces the session, and one in the second also leaves the
 * screen out, with a note on stderr. The figures that succeed are kept with their names, sorted
 * from the highest down and summed up on stderr.
 */
#include "EachScreen.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <optional>
#include <ranges>

#include "engine/base/Math.h"
#include "game/autoplay/Steps.h"

// One session serves until a sample fails in what those before it have left.
double HighestOf(const std::vector<std::string>& screens, const Outset& outset,
                 const std::function<double(const std::string& screen)>& measure) {
  std::optional<Session> game(std::in_place, outset);
  std::vector<std::pair<double, std::string>> figures;
  for (const std::string& screen : screens) {
    for (bool isAgain : {false, true}) {
      try {
        figures.emplace_back(measure(screen), screen);
        CloseScreens();
        break;
      } catch (const std::exception& error) {
        if (isAgain) fmt::print(stderr, "{} was not measured: {}\n", screen, error.what());
        game.reset();
        game.emplace(outset);
      }
    }
  }
  std::ranges::sort(figures, std::greater());
  for (auto& [figure, screen] : figures | std::views::take(5)) fmt::print(stderr, "  {} {:.2f}\n", screen, figure);
  // The middle goes by position: of 4 figures it is the third highest. If no screen could be
  // measured, at() throws.
  fmt::print(stderr, "  the middle one of {} screens {:.2f}\n", figures.size(), figures.at(figures.size() / 2).first);
  return figures.at(0).first;
}
