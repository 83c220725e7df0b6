// The fullest hunt that can be: sixty players, as many on one field as it takes, each with monsters around. They walk
// all the time; the first of them is the one who sees it, and fights.
#include <algorithm>
#include <array>
#include <cmath>
#include <deque>

#include "Bench.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/Steps.h"

namespace {

struct Cost {
  double ofClient = 0, ofServers = 0;  // milliseconds a frame
};

Cost Hunt() {
  constexpr int players = 60, reedBank = 10101, framesBetweenWords = 8;
  constexpr int stretches = 5;
  constexpr double seconds = 5;  // each
  Session game({.as = "beginner", .map = reedBank});
  std::deque<Company> others;
  for (int i = 1; i < players; i++) others.emplace_back("Hunter").GoTo(reedBank);

  int frames = 0, firstFrame = 0;
  Cost sum;
  std::array<double, stretches> ofClient, ofServers;
  double before = ThreadMilliseconds();
  drawsFrames = true;
  frameEnded = [&](double ofServers) {
    sum.ofServers += ofServers;
    sum.ofClient += ThreadMilliseconds() - before - ofServers;
    for (int i = frames++ % framesBetweenWords; i < std::ssize(others); i += framesBetweenWords) {
      const float angle = float(i) * 2.4f + float(frames) / 30, distance = 1.5f * std::sqrt(float(i));
      others[size_t(i)].Walk(Vec2{0, -14} + Vec2{std::cos(angle), std::sin(angle)} * distance,
                             Vec2{-std::sin(angle), std::cos(angle)} * distance);
    }
    before = ThreadMilliseconds();
  };
  for (int i = 0; i < stretches; i++) {
    Pass(seconds);
    const int count = frames - std::exchange(firstFrame, frames);
    ofClient[size_t(i)] = sum.ofClient / count;
    ofServers[size_t(i)] = sum.ofServers / count;
    sum = {};
  }
  frameEnded = nullptr;
  drawsFrames = false;
  std::ranges::sort(ofClient);
  std::ranges::sort(ofServers);
  return {ofClient[stretches / 2], ofServers[stretches / 2]};  // the usual stretch
}

BENCH(HuntOfSixty, "ms", 4) { return Hunt().ofClient; }
BENCH(HuntOfSixtyOnServers, "ms", 4) { return Hunt().ofServers; }

}  // namespace
