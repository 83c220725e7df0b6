#include "game/tour/Tour.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>

#include "engine/base/Log.h"
#include "engine/controls/ScrollView.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/program/Program.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"

namespace {

struct Stop {
  int order;
  const char* name;
  Station station;
};

auto& Stops() {
  static std::vector<Stop> stops;
  return stops;
}

std::filesystem::path folder;
int pictures = 0;

std::atomic<int> errors = 0;
LogListener nextListener = nullptr;

void CountErrors(LogLevel level, const std::string& line) {
  errors += level == LogLevel::Error;
  if (nextListener) nextListener(level, line);
}

// --- finding what a player would see

// The last of the path's names is the element, the ones before it stand somewhere above.
bool Matches(const Node& node, std::string_view path) {
  size_t slash = path.rfind('/');
  if (node.name != path.substr(slash == path.npos ? 0 : slash + 1)) return false;
  if (slash == path.npos) return true;
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    if (Matches(*above, path.substr(0, slash))) return true;
  }
  return false;
}

template <class Accepts>
Node* FindShown(Node& node, std::string_view path, const Accepts& accepts) {
  if (!node.IsActive()) return nullptr;
  for (Node* child : node.Children()) {
    if (Node* found = FindShown(*child, path, accepts)) return found;
  }
  return Matches(node, path) && accepts(node) ? &node : nullptr;
}

template <class Accepts>
Node* FindShown(std::string_view path, const Accepts& accepts) {
  Node* found = FindShown(*Always(), path, accepts);
  return found ? found : FindShown(*Scene(), path, accepts);
}

bool IsOnScreen(const Node& node) {
  Vec2 size = TheScreen().size;
  return node.GlobalRect().Overlaps({-size.x / 2, -size.y / 2, size.x, size.y});
}

// Nothing lies above the middle of the element.
bool IsTappable(const Node& node) {
  Node* touched = TouchedAt(node.GlobalRect().Center());
  return touched && (touched == &node || touched->IsBelow(&node));
}

// What stands further down in a list is looked for there.
void ScrollTo(std::string_view path) {
  Node* node = FindShown(path, [](const Node&) { return true; });
  if (auto* view = node ? node->GetInParents<ScrollView>() : nullptr) view->ScrollTo(*node);
}

std::string PicturePath(const std::string& name) {
  return (folder / fmt::format("{:03}-{}.png", ++pictures, name)).string();
}

// Only frames that become a picture are drawn.
Routine SaveScreen(std::string name) {
  TheProgram().isDrawn = true;
  co_await EndOfFrame();
  bool isSaved = TheProgram().window.SavePicture(PicturePath(name));
  TheProgram().isDrawn = false;
  if (!isSaved) throw std::runtime_error("no picture of " + name);
}

Routine Travel(std::string only) {
  std::ranges::sort(Stops(), {}, &Stop::order);
  int failed = 0;
  TheProgram().isDrawn = false;
  for (const Stop& stop : Stops()) {
    bool isNamed = ("," + only + ",").find(fmt::format(",{},", stop.name)) != std::string::npos;
    if (only.empty() ? stop.order < 0 : !isNamed) continue;
    LogInfo("tour: {}", stop.name);
    std::string problem;
    try {
      co_await stop.station();
      if (errors > 0) problem = "the game has logged an error";
    } catch (const std::exception& error) {
      problem = error.what();
    }
    if (problem.empty()) continue;
    LogError("the tour is stuck at {}: {}", stop.name, problem);
    co_await SaveScreen("stuck");
    failed = 1;
    break;
  }
  TheProgram().Quit(failed);
}

class Traveller : public Component {};

}  // namespace

Routine WaitFor(std::string what, std::function<bool()> condition, double seconds) {
  double until = Time().real + seconds;
  while (!condition()) {
    if (Time().real > until) throw std::runtime_error("waited in vain for " + what);
    co_await Frames(1);
  }
}

Routine TapOn(std::string name) {
  Vec2 place;
  co_await WaitFor("a tap on " + name, [&] {
    Node* element =
        FindShown(name, [](const Node& node) { return IsOnCanvas(node) && IsOnScreen(node) && IsTappable(node); });
    if (!element) return ScrollTo(name), false;
    Vec2 before = std::exchange(place, element->GlobalRect().Center());
    return place == before;  // else it is still moving
  });
  PushTap(place);
  co_await Frames(3);
}

Routine Sees(std::string name) {
  co_await WaitFor(name, [&] { return FindShown(name, IsOnScreen); });
}

Routine SeesNoMore(std::string name) {
  co_await WaitFor("the end of " + name, [&] { return !FindShown(name, IsOnScreen); });
}

Routine TakePicture(std::string name, double seconds) {
  co_await RealSeconds(seconds);
  co_await SaveScreen(name);
}

bool AddStation(int order, const char* name, Station station) {
  Stops().push_back({order, name, station});
  return true;
}

void StartTour(const std::filesystem::path& to, const std::string& only) {
  folder = to;
  nextListener = SetLogListener(CountErrors);
  std::filesystem::create_directories(folder);
  Always()->Add("Tour")->Add<Traveller>()->Run(Travel(only));
}
