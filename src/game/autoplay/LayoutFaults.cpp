#include "game/autoplay/LayoutFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <regex>
#include <set>

#include "engine/controls/Button.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Elements.h"
#include "lobby/display/HudFrame.h"
#include "shell/GameManager.h"
#include "ui/OpenScreen.h"
#include "ui/layout/ScreenLayer.h"

namespace {

constexpr float leastFont = 28, tolerance = 4;  // canvas units
constexpr float faded = 0.5f;                   // what the hero stands behind is, for as long as he does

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
Rect LeftByMasks(const Node& node, Rect area) {
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    if (const Mask* mask = above->Get<Mask>()) area = area.CommonPart(OnCanvas(*above, mask->Bounds()));
  }
  return area;
}

bool ScrollsSideways(const Node& node) {
  const auto* list = node.GetInParents<ScrollRectEx>();
  return list && list->horizontal;
}

float Opacity(const Node& node) { return node.Parent() ? node.opacity * Opacity(*node.Parent()) : node.opacity; }

void AddLines(const Label& label, std::vector<Line>& lines) {
  constexpr float capitals = 0.73f;  // em
  TextLayout& words = label.Words();
  for (const TextLine& line : words.Lines()) {
    const Rect& box = words.Box();
    const Rect ink{box.x + line.x, box.y + line.baseline, line.width, words.FontSize() * capitals};
    const Rect whole = OnCanvas(*label.node, ink), seen = LeftByMasks(*label.node, whole);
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

// The same words at one place are a button that glows over itself. What lies below another screen is covered by that.
bool Covers(const Line& one, const Line& other) {
  const Rect common = one.ink.CommonPart(other.ink);
  if (one.label->node->GetInParents<UIPopup>() != other.label->node->GetInParents<UIPopup>()) return false;
  return one.words != other.words && common.width > 2 * tolerance && common.height > tolerance;
}

// Words below a round button stand by themselves.
bool Leaves(const Rect& ink, const Rect& ground) {
  if (!ground.Contains({ground.Center().x, ink.Center().y})) return false;
  return ink.x < ground.x - tolerance || ink.Max().x > ground.Max().x + tolerance || ink.y < ground.y - tolerance ||
         ink.Max().y > ground.Max().y + tolerance;
}

// Its ground is a card with a line around it, and the words lie on that.
bool TouchesFrame(const Rect& ink, const Surface& card) {
  constexpr float line = 12, widestBorder = 60;  // a pill's ends are all border
  if (!card.picture || card.picture->name.starts_with("badge")) return false;
  const Borders& border = card.picture->stretch;
  if (border.left < line || border.left > widestBorder || border.top < line) return false;
  const Rect area = card.node->GlobalRect();
  return area.Contains(ink.Center()) && (ink.x < area.x + line || ink.Max().x > area.Max().x - line);
}

// "Grade_9" or "{0}": a text that is not there, or that nobody has filled in. Developers read the names of screens.
bool IsRaw(const std::string& text) {
  static const std::regex icon("<sprite[^>]*>"), raw(R"(\b[A-Z]\w*_\w+|\{-?\d)");
  const std::string words = std::regex_replace(text, icon, "");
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
  return LeftByMasks(*sheet.node, whole).height < whole.height - tolerance;
}

// A moon is round. Light and shadow have no shape that one knows.
bool IsStretched(const Image& image) {
  constexpr float most = 0.08f;
  static const std::set<std::string_view> shapeless = {"light-pool", "shadow", "halo", "realm-branch", "realm-sap"};
  const Picture* picture = image.picture;
  if (!picture || !image.fills || image.color.a == 0 || picture->Stretches() || shapeless.contains(picture->name))
    return false;
  const Vec2 size = image.node->LaidRect().Size();
  return std::abs(Ratio(size.x * picture->size.y, size.y * picture->size.x) - 1) > most;
}

bool IsLandscape(const Picture& picture) {
  static const std::regex names("(scene|sky|banner|world)-(?!frame|chosen).*|realm-sky|pet-stage|.*-meadow");
  return std::regex_match(picture.name, names);
}

// A card or a second landscape that lies across a landscape, and leaves some of it to be seen around itself.
void FindPicturesOnPictures(const Node& screen, const std::function<void(const Image&, const Image&)>& found) {
  constexpr float across = 0.8f, least = 0.15f, most = 0.9f;  // of the landscape's width and height
  struct Shown {
    const Image* image;
    Rect area;
  };
  std::vector<Shown> shown;  // from the front
  WalkSeen([&](const Seen& one) {
    const auto* image = dynamic_cast<const Image*>(&one.drawable);
    const bool isSeen = image && image->picture && one.opacity * image->color.a > 0.5f && !image->light;
    if (isSeen && image->node->IsBelow(&screen)) shown.push_back({image, one.area});
    return true;
  });
  for (size_t back = 0; back < shown.size(); back++) {
    if (!IsLandscape(*shown[back].image->picture)) continue;
    for (size_t front = 0; front < back; front++) {
      const Image& card = *shown[front].image;
      const Rect &ground = shown[back].area, common = shown[front].area.CommonPart(ground);
      const bool speaks = card.picture->name == "tooltip";  // what somebody in the landscape says
      const bool isPlate = card.picture->Stretches() && !card.node->Get<Button>() && !speaks;
      const bool isCard = IsLandscape(*card.picture) || isPlate;
      const bool liesAcross = common.width > ground.width * across && common.height > ground.height * least &&
                              common.height < ground.height * most;
      if (isCard && liesAcross) found(card, *shown[back].image);
    }
  }
}

// A thumb that comes down in a corner of it goes through to what lies behind.
bool IsDeafInCorners(const Button& button) {
  constexpr float edge = 0.12f;  // of its width and height
  const Node& node = *button.node;
  const Rect seen = LeftByMasks(node, node.GlobalRect()).CommonPart(TheScreen().SafeArea()), own = node.LaidRect();
  auto hears = [&](Vec2 share) {
    const Vec2 place = node.GlobalMatrix() * (own.Min() + own.Size() * share);
    std::vector<Ref<Node>> touched;
    TouchedAt(place, touched);
    auto isOfIt = [&](const Ref<Node>& one) { return one.Get() == &node || one->IsBelow(&node); };
    return !seen.Contains(place) || std::ranges::any_of(touched, isOfIt);
  };
  const Vec2 corners[] = {{edge, edge}, {1 - edge, edge}, {edge, 1 - edge}, {1 - edge, 1 - edge}};
  return hears({0.5f, 0.5f}) && !std::ranges::all_of(corners, hears);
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
  for (const Image* image : screen.AllInChildren<Image>()) {
    if (image->node->IsActive() && IsStretched(*image))
      faults.push_back(fmt::format("stretched: {}: {}", PathOf(*image->node), image->picture->name));
  }
  FindPicturesOnPictures(screen, [&](const Image& front, const Image& back) {
    faults.push_back(fmt::format("picture on a picture: {}: {} on {}", PathOf(*front.node), front.picture->name,
                                 back.picture->name));
  });
  for (const Button* button : screen.AllInChildren<Button>()) {
    if (button->IsActive() && IsInteractable(*button->node) && IsDeafInCorners(*button))
      faults.push_back("deaf: " + PathOf(*button->node));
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
    if (ground && TouchesFrame(line.ink, *ground)) add("on its card's frame", line);
    if (node.GetInParents<HudFrame>() && Opacity(node) < faded) add("faded", line);
    for (size_t k = i + 1; k < lines.size(); k++) {
      if (Covers(line, lines[k])) add("overlap", line, " / " + lines[k].words);
    }
  }
  return faults;
}
