#include "game/autoplay/LayoutFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>

#include "engine/controls/ScrollView.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Elements.h"
#include "lobby/display/HudFrame.h"
#include "shell/GameManager.h"
#include "ui/OpenScreen.h"
#include "ui/layout/ScreenLayer.h"

namespace {

constexpr float leastFont = 28, tolerance = 4;  // canvas units

struct Line {
  const Label* label;
  Rect ink;  // as far as it is seen
  std::string words;
  bool isTorn = false;  // an edge goes through it from top to bottom
};

Rect OnCanvas(const Node& node, const Rect& local) {
  const Matrix matrix = node.GlobalMatrix();
  const Vec2 a = matrix * local.Min(), b = matrix * local.Max();
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

// What masks leave of it.
Rect Seen(const Node& node, Rect area) {
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    if (above->Get<Mask>()) area = area.CommonPart(above->GlobalRect());
  }
  return area;
}

bool ScrollsSideways(const Node& node) {
  const auto* list = node.GetInParents<ScrollView>();
  return list && list->horizontal;
}

float Opacity(const Node& node) { return node.Parent() ? node.opacity * Opacity(*node.Parent()) : node.opacity; }

void AddLines(const Label& label, std::vector<Line>& lines) {
  constexpr float capitals = 0.73f;  // em
  TextLayout& words = label.Words();
  for (const TextLine& line : words.Lines()) {
    const Rect& box = words.Box();
    const Rect ink{box.x + line.x, box.y + line.baseline, line.width, words.FontSize() * capitals};
    const Rect whole = OnCanvas(*label.node, ink), seen = Seen(*label.node, whole);
    const bool isTorn = seen.width < whole.width - tolerance && !ScrollsSideways(*label.node);
    if (seen.width > tolerance && seen.height > tolerance) lines.push_back({&label, seen, words.Text(), isTorn});
  }
}

std::vector<Line> LinesOf(const Node& screen) {
  std::vector<Line> lines;
  for (Label* label : screen.AllInChildren<Label>()) {
    if (label->node->IsActive() && !label->Text().empty() && Opacity(*label->node) > 0.3f) AddLines(*label, lines);
  }
  return lines;
}

// The same words at one place are a button that glows over itself.
bool Covers(const Line& one, const Line& other) {
  const Rect common = one.ink.CommonPart(other.ink);
  return one.words != other.words && common.width > 2 * tolerance && common.height > 2 * tolerance;
}

// Words below a round button stand by themselves.
bool Leaves(const Rect& ink, const Rect& ground) {
  if (!ground.Contains({ground.Center().x, ink.Center().y})) return false;
  return ink.x < ground.x - tolerance || ink.Max().x > ground.Max().x + tolerance || ink.y < ground.y - tolerance ||
         ink.Max().y > ground.Max().y + tolerance;
}

// "Grade_9" or "{0}": a text that is not there, or that nobody has filled in. Developers read the names of screens.
bool IsRaw(const std::string& words) {
  static const std::regex raw(R"(\b[A-Z]\w*_\w+|\{-?\d)");
  std::smatch found;
  return std::regex_search(words, found, raw) && !HasScreen(found.str());
}

// Where a phone has its camera and its rounded corners. What also leaves the screen is about to come or to go.
bool IsUnderTheEdge(const Rect& ink) {
  constexpr float little = 12;
  auto leaves = [&](const Rect& area) {
    return ink.x < area.x - little || ink.Max().x > area.Max().x + little || ink.y < area.y - little ||
           ink.Max().y > area.Max().y + little;
  };
  return leaves(TheScreen().SafeArea()) && !leaves(SceneCanvas()->GlobalRect());
}

// Its lower edge lies below what its window shows.
bool IsCutSheet(const Surface& sheet) {
  if (!sheet.node->IsActive() || !sheet.picture || sheet.picture->name != "paper") return false;
  const Rect whole = sheet.node->GlobalRect();
  return Seen(*sheet.node, whole).height < whole.height - tolerance;
}

}  // namespace

std::vector<std::string> LayoutFaults() {
  std::vector<std::string> faults;
  auto add = [&](const char* fault, const Line& line, const std::string& more = "") {
    std::string text = fmt::format("{}: {}: {}{}", fault, PathOf(*line.label->node), line.words, more);
    if (std::ranges::find(faults, text) == faults.end()) faults.push_back(text);
  };
  std::vector<Ref<UIPopup>> open = GameManager::Get().Popups();
  auto front = std::ranges::find_if(open.rbegin(), open.rend(), [](auto& screen) { return screen->blockRaycasts; });
  const Node& screen = front == open.rend() ? *Scene() : *(*front)->node;
  for (const Surface* sheet : screen.AllInChildren<Surface>()) {
    if (IsCutSheet(*sheet)) faults.push_back("cut sheet: " + PathOf(*sheet->node));
  }
  const std::vector<Line> lines = LinesOf(screen);
  for (size_t i = 0; i < lines.size(); i++) {
    const Line& line = lines[i];
    const Node& node = *line.label->node;
    if (line.label->Words().IsCut()) add("cut", line);
    if (line.isTorn) add("torn", line);
    if (IsUnderTheEdge(line.ink)) add("under the phone's edge", line);
    if (IsRaw(line.words)) add("no text", line);
    const float size = line.label->Words().FontSize() * node.GlobalMatrix().up.Length() / ScreenLayer::Scale();
    const bool isOnScreen = node.GetInParents<ScreenLayer>() && !node.GetInParents<HudFrame>();  // that has its own
    if (isOnScreen && size < leastFont - 1) add("tiny", line, fmt::format(" ({:.0f})", size));
    const auto* ground = node.GetInParents<Surface>();
    if (ground && Leaves(line.ink, ground->node->GlobalRect())) add("leaves its ground", line);
    for (size_t k = i + 1; k < lines.size(); k++) {
      if (Covers(line, lines[k])) add("overlap", line, " / " + lines[k].words);
    }
  }
  return faults;
}
