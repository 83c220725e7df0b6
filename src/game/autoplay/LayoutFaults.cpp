#include "game/autoplay/LayoutFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <regex>
#include <set>

#include "engine/controls/Button.h"
#include "engine/controls/ColumnScroll.h"
#include "engine/controls/CustomPinchZoomScroller.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "engine/elements/Surface.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/PaleWords.h"
#include "game/autoplay/Session.h"
#include "items/cells/Cell_Cost.h"
#include "lobby/display/HudFrame.h"
#include "shell/GameManager.h"
#include "ui/OpenScreen.h"
#include "ui/layout/ScreenLayer.h"
#include "units/effects/DamageSkin.h"

namespace {

constexpr float leastFont = 28, tolerance = 4;  // canvas units
constexpr float faded = 0.5f;                   // what the hero stands behind is, for as long as he does

constexpr std::string_view lastWords = "OneLine";  // of the chat: they are as long as somebody has made them
constexpr std::string_view fadingLog = "ItemLog";  // its lines go after a while

struct Line {
  const Label* label;
  const TextLine* line;
  Rect ink, whole;  // as far as it is seen, and all of it
  std::string words;
};

// What the last frame has shown, from the front.
struct Shown {
  const Drawable* drawable;
  Rect area, whole;
  float opacity;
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

bool IsSmaller(float one, float other) { return one < other - tolerance; }

bool StandsOut(const Rect& one, const Rect& from, float by = tolerance) {
  return one.x < from.x - by || one.y < from.y - by || one.Max().x > from.Max().x + by ||
         one.Max().y > from.Max().y + by;
}

// A bar tells that there is more, unless a sheet hides so little that what is cut looks like a mistake.
bool ShowsMore(const ScrollRectEx& list, bool isSideways) {
  const float little = dynamic_cast<const ColumnScroll*>(&list) ? 60 : 0;
  if (isSideways) return list.horizontal;
  const float hidden = list.content->LaidRect().height - list.content->Parent()->LaidRect().height;
  return list.verticalBar && list.verticalBar->IsActive() && hidden > little;
}

// An edge goes through it, and nothing shows that the rest can be brought to sight.
bool IsCutByAnEdge(const Node& node, const Rect& whole) {
  for (const Node* above = node.Parent(); above; above = above->Parent()) {
    const Mask* mask = above->Get<Mask>();
    if (!mask || mask->inverted || !mask->IsActive()) continue;
    const Rect left = whole.CommonPart(OnCanvas(*above, mask->Bounds()));
    const bool isNarrower = IsSmaller(left.width, whole.width), isLower = IsSmaller(left.height, whole.height);
    if (!isNarrower && !isLower) continue;
    const auto* list = above->GetInParents<ScrollRectEx>();
    const bool isView = list && list->content && (list->node == above || list->content->IsBelow(above));
    return !isView || !ShowsMore(*list, isNarrower);
  }
  return false;
}

// The same for a picture, which may have a frame, or be a mark that stands out of its card. A landscape has no bar.
bool IsCutPicture(const Node& node, const Rect& whole) {
  constexpr float seen = 0.85f;
  const auto* list = node.GetInParents<ScrollRectEx>();
  if (!list || !list->content || !node.IsBelow(list->content.Get())) return false;
  const bool hasBar = !list->vertical || !list->verticalBar || list->verticalBar->IsActive();
  const auto* sheet = list->node->Parent()->GetInParents<ColumnScroll>();  // in which the list itself scrolls
  return !hasBar && !(sheet && ShowsMore(*sheet, false)) && LeftByMasks(node, whole).height < seen * whole.height;
}

bool IsGrey(const Node& node) { return node.grey > 0 || (node.Parent() && IsGrey(*node.Parent())); }

float Opacity(const Node& node) { return node.Parent() ? node.opacity * Opacity(*node.Parent()) : node.opacity; }

void AddLines(const Label& label, std::vector<Line>& lines) {
  constexpr float capitals = 0.73f;  // em
  TextLayout& words = label.Words();
  for (const TextLine& line : words.Lines()) {
    const Rect& box = words.Box();
    const Rect ink{box.x + line.x, box.y + line.baseline, line.width, words.FontSize() * capitals};
    const Rect whole = OnCanvas(*label.node, ink), seen = LeftByMasks(*label.node, whole);
    if (seen.width > tolerance && seen.height > tolerance) lines.push_back({&label, &line, seen, whole, words.Text()});
  }
}

std::vector<Line> LinesOf(const Node& screen) {
  std::vector<Line> lines;
  for (Label* label : screen.AllInChildren<Label>()) {
    const bool isFlying = label->node->GetInParents<DamageSkin>();
    if (label->node->IsActive() && !label->Text().empty() && Opacity(*label->node) > 0.3f && !isFlying)
      AddLines(*label, lines);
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
  return ground.Contains({ground.Center().x, ink.Center().y}) && StandsOut(ink, ground);
}

// Its ground is a card with a line around it, and the words lie on that.
bool TouchesFrame(const Rect& ink, const Surface& card) {
  constexpr float line = 12, widestBorder = 60;  // a pill's ends are all border
  if (!card.picture || card.picture->name.starts_with("badge") || card.picture->name.starts_with("bar")) return false;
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
  return StandsOut(ink, TheScreen().SafeArea(), little) && !StandsOut(ink, SceneCanvas()->GlobalRect(), little);
}

// Its lower edge lies below what its window shows.
bool IsCutSheet(const Surface& sheet) {
  if (!sheet.node->IsActive() || !sheet.picture || sheet.picture->name != "paper") return false;
  const Rect whole = sheet.node->GlobalRect();
  return LeftByMasks(*sheet.node, whole).height < whole.height - tolerance;
}

// They are of one control or one small drawing, such as a cell, or one stands on the other.
bool BelongTogether(const Node& one, const Node& other) {
  constexpr float drawing = 300;
  const auto* control = one.GetInParents<Control>();
  const Node* common = &one;
  while (common && common != &other && !other.IsBelow(common)) common = common->Parent();
  const Vec2 size = common ? common->LaidRect().Size() : Vec2{};
  return common == &one || common == &other || (control && control == other.GetInParents<Control>()) ||
         (size.x > 0 && std::max(size.x, size.y) < drawing);
}

// Something else lies over it: a toast, or what dims the screen while it works.
bool IsVeiled(const Line& line) {
  bool isVeiled = false;
  WalkSeen([&](const Seen& one) {
    if (&one.drawable == line.label) return false;
    const bool isThere = one.opacity * one.drawable.color.a > 0.1f && one.area.Overlaps(line.ink);
    isVeiled = isThere && !BelongTogether(*line.label->node, *one.drawable.node);
    return !isVeiled;
  });
  return isVeiled;
}

float LeastContrast(const Label& label) {
  constexpr float large = 36, shades = 0.2f;  // of the ground, which is never quite plain
  return (label.Words().FontSize() >= large && label.bold ? 3 : 4.5f) - shades;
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

std::vector<Shown> ShownOn(const Node& screen) {
  std::vector<Shown> shown;
  WalkSeen([&](const Seen& one) {
    const float opacity = one.opacity * one.drawable.color.a;
    const bool isOnIt = one.drawable.node->IsBelow(&screen) && opacity > 0.5f;
    if (isOnIt) shown.push_back({&one.drawable, one.area, one.drawable.node->GlobalRect(), opacity});
    return true;
  });
  return shown;
}

const Image* PictureOf(const Shown& one) {
  const auto* image = dynamic_cast<const Image*>(one.drawable);
  return image && image->picture && !image->light ? image : nullptr;
}

// A map that was drawn nearer goes on below what stands over it.
bool IsNear(const CustomPinchZoomScroller& map) { return map.content->Scale().x > map.StartScale().x; }

bool IsOnNearMap(const Node& node) {
  const auto* map = node.GetInParents<CustomPinchZoomScroller>();
  return map && IsNear(*map);
}

bool LiesBehindNearMap(const Node& ground) {
  return std::ranges::any_of(ground.Parent()->AllInChildren<CustomPinchZoomScroller>(),
                             [](const auto* map) { return IsNear(*map); });
}

// A card or a second landscape that lies across a landscape, and leaves some of it to be seen around itself.
void FindPicturesOnPictures(std::vector<Shown> shown, const std::function<void(const Image&, const Image&)>& found) {
  constexpr float across = 0.8f, least = 0.15f, most = 0.9f;  // of the landscape's width and height
  std::erase_if(shown, std::not_fn(PictureOf));
  for (size_t back = 0; back < shown.size(); back++) {
    const Image& landscape = *PictureOf(shown[back]);
    if (!IsLandscape(*landscape.picture) || LiesBehindNearMap(*landscape.node)) continue;
    for (size_t front = 0; front < back; front++) {
      const Image& card = *PictureOf(shown[front]);
      const Rect &ground = shown[back].area, common = shown[front].area.CommonPart(ground);
      const bool speaks = card.picture->name == "tooltip";  // what somebody in the landscape says
      const bool isPlate = card.picture->Stretches() && !card.node->Get<Button>() && !speaks;
      const bool isCard = IsLandscape(*card.picture) || isPlate;
      const bool liesAcross = common.width > ground.width * across && common.height > ground.height * least &&
                              common.height < ground.height * most;
      if (isCard && liesAcross) found(card, landscape);
    }
  }
}

// What has an edge of its own, as buttons, panels and cells have.
bool IsPlate(const Image& image) {
  static const std::regex others("badge.*|paper|row-lock|tab.*");  // words show through a lock; tabs run into the sheet
  return image.picture->Stretches() && !std::regex_match(image.picture->name, others) && image.color.a > 0.9f;
}

// An icon, or something else that one has to see whole
bool IsSign(const Image& image) {
  constexpr float least = 30, most = 600;
  const Vec2 size = image.node->LaidRect().Size();
  return !image.picture->Stretches() && !image.fills && !IsLandscape(*image.picture) &&
         std::min(size.x, size.y) >= least && std::max(size.x, size.y) <= most;
}

// A card or a row on which nothing stands
bool IsBare(const Shown& one, const std::vector<Shown>& shown) {
  const Image& card = *PictureOf(one);
  auto standsOnIt = [&](const Shown& other) { return other.drawable->node->IsBelow(card.node); };
  return IsPlate(card) && card.node->Get<Row>() && !StandsOut(one.whole, one.area) &&
         std::ranges::none_of(shown, standsOnIt);
}

// A price as wide as the button that it stands on
bool FillsItsButton(const Image& plate) {
  constexpr float rim = 10;
  const auto* button = plate.node->Parent()->GetInParents<Button>();
  const auto* face = button ? button->node->Get<Surface>() : nullptr;
  if (plate.picture->name != "pill" || !face || !face->picture || !face->picture->name.starts_with("button-"))
    return false;
  const Rect area = plate.node->GlobalRect(), below = button->node->GlobalRect();
  return area.x < below.x + rim || area.Max().x > below.Max().x - rim;
}

// How much of `one` lies below the plate, from 0 to 1
float ShareBelow(const Rect& plate, const Rect& one) {
  const Rect common = one.CommonPart(plate);
  if (common.width <= 0 || common.height <= 0) return 0;
  return Ratio(common.width * common.height, one.width * one.height);
}

// The edges of both can be seen, and one goes through the other. A name plate may stand on the edge of a large panel.
bool Crosses(const Rect& plate, const Rect& back) {
  constexpr float least = 12, larger = 2.5f;
  const Rect common = back.CommonPart(plate);
  return std::min(common.width, common.height) > least && ShareBelow(plate, back) < 0.95f &&
         ShareBelow(back, plate) < 0.95f && back.width * back.height < larger * plate.width * plate.height;
}

// What lies wholly below a plate is hidden on purpose, as the price of what is sold out.
bool IsCovered(float share) { return share > 0.15f && share < 0.95f; }

// The chat opens over the field's controls, and closes again.
bool IsOpenedOver(const Node& front, const Node& back) {
  const auto* chat = front.GetInParents<LobbyChat>();
  return chat && !back.IsBelow(chat->node);
}

// Something stands between them, a panel or a dimmer, that hides what lies there already.
bool AreApart(const std::vector<Shown>& shown, size_t front, size_t back) {
  const Rect common = shown[front].area.CommonPart(shown[back].area);
  return std::any_of(shown.begin() + ptrdiff_t(front) + 1, shown.begin() + ptrdiff_t(back), [&](const Shown& one) {
    const Image* image = PictureOf(one);
    const bool isGround = (image && image->picture->Stretches()) || dynamic_cast<const Box*>(one.drawable);
    return isGround && one.opacity > 0.7f && ShareBelow(one.area, common) > 0.95f;
  });
}

// A plate that lies on a part of words, signs or controls beside which it should stand.
void FindCovered(const std::vector<Shown>& shown, const std::vector<Line>& lines,
                 const std::function<void(const Node&, const Node&)>& found) {
  static const std::set<std::string_view> hollow = {"scene-frame", "scene-chosen", "item-select"};
  for (size_t front = 0; front < shown.size(); front++) {
    const Image* plate = PictureOf(shown[front]);
    if (!plate || !IsPlate(*plate) || shown[front].opacity < 0.9f) continue;
    const Rect& over = shown[front].area;
    const bool isHollow = hollow.contains(plate->picture->name);
    for (size_t back = front + 1; back < shown.size(); back++) {
      const Shown& one = shown[back];
      const Node& node = *one.drawable->node;
      if (!one.area.Overlaps(over) || BelongTogether(*plate->node, node) || IsOpenedOver(*plate->node, node) ||
          IsOnNearMap(node))
        continue;
      const Image* image = PictureOf(one);
      bool isCovered = image && IsPlate(*image) && node.Get<Control>() && Crosses(over, one.area);
      if (!isHollow && image && IsSign(*image)) isCovered |= IsCovered(ShareBelow(over, one.area));
      for (const Line& line : lines)
        isCovered |= !isHollow && line.label == one.drawable && IsCovered(ShareBelow(over, line.ink));
      if (isCovered && !AreApart(shown, front, back)) found(*plate->node, node);
    }
  }
}

// A plate in front hides it.
bool IsHidden(const Line& line, const std::vector<Shown>& shown) {
  for (const Shown& one : shown) {
    if (one.drawable == line.label) return false;
    const Image* plate = PictureOf(one);
    const bool isSolid = (plate && IsPlate(*plate)) || (dynamic_cast<const Box*>(one.drawable) && one.opacity > 0.9f);
    if (isSolid && !line.label->node->IsBelow(one.drawable->node) && ShareBelow(one.area, line.ink) > 0.95f)
      return true;
  }
  return false;
}

// What stands out of the screen. It may be on its way there: pictures are taken when all has arrived.
bool LeavesTheScreen(const Rect& area) {
  const Rect screen = SceneCanvas()->GlobalRect();
  return area.Overlaps(screen) && StandsOut(area, screen);  // the next card of several waits beside it
}

// What one pays stands where it is seen before the button is pressed, also when nobody scrolls.
bool IsUnseenPrice(const Cell_Cost& cost) {
  const Rect whole = cost.node->GlobalRect();
  const auto* list = cost.node->GetInParents<ScrollRectEx>();
  const bool isAtTop = !list || !list->vertical || list->Position().y > 0.999f;
  return isAtTop && IsSmaller(LeftByMasks(*cost.node, whole).height, whole.height);
}

// A thumb that comes down in a corner of it goes through to what lies behind.
bool IsDeafInCorners(const Button& button) {
  if (!IsInteractable(*button.node)) return false;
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

// --- What is wrong with a line of words

// Nothing when all is well, else what is to be said beside the fault's name.
using Wrong = std::optional<std::string>;
Wrong If(bool isWrong) { return isWrong ? Wrong("") : std::nullopt; }

Wrong IsPale(const Line& line, const Pixels& picture) {
  const Node& node = *line.label->node;
  if (picture.Empty() || Opacity(node) <= 0.9f || IsGrey(node) || IsSmaller(line.ink.height, line.whole.height))
    return {};
  const float contrast = ContrastOf(*line.label, *line.line, line.ink, picture);
  if (contrast >= LeastContrast(*line.label) || IsVeiled(line)) return {};
  return fmt::format(" ({:.1f})", contrast);
}

Wrong IsTiny(const Line& line, const Pixels&) {
  const Node& node = *line.label->node;
  const float size = line.label->Words().FontSize() * node.GlobalMatrix().up.Length() / ScreenLayer::Scale();
  const bool isOnScreen = node.GetInParents<ScreenLayer>() && !node.GetInParents<HudFrame>();  // that has its own
  const bool isOnItsWay = size < leastFont / 2;  // a prize grows out of nothing
  return isOnScreen && size < leastFont - 1 && !isOnItsWay ? Wrong(fmt::format(" ({:.0f})", size)) : std::nullopt;
}

Wrong LeavesItsGround(const Line& line, const Pixels&) {
  const auto* ground = line.label->node->GetInParents<Surface>();
  return If(ground && Leaves(line.ink, ground->node->GlobalRect()));
}

Wrong LiesOnAFrame(const Line& line, const Pixels&) {
  const auto* ground = line.label->node->GetInParents<Surface>();
  return If(ground && !line.label->node->GetInParents<HudFrame>() && TouchesFrame(line.ink, *ground));
}

Wrong IsFaded(const Line& line, const Pixels&) {
  const Node& node = *line.label->node;
  const bool isPale = node.GetInParents<HudFrame>() && Opacity(node) < faded && node.Parent()->name != fadingLog;
  return If(isPale && !IsVeiled(line));
}

constexpr std::pair<const char*, Wrong (*)(const Line&, const Pixels&)> faultsOfLines[] = {
    {"cut", [](auto& line, auto&) { return If(line.label->Words().IsCut() && line.label->node->name != lastWords); }},
    {"cut by an edge", [](auto& line, auto&) { return If(IsCutByAnEdge(*line.label->node, line.whole)); }},
    {"leaves the screen", [](auto& line, auto&) { return If(LeavesTheScreen(line.ink)); }},
    {"pale", IsPale},
    {"under the phone's edge", [](auto& line, auto&) { return If(IsUnderTheEdge(line.ink)); }},
    {"no text", [](auto& line, auto&) { return If(IsRaw(line.words)); }},
    {"tiny", IsTiny},
    {"leaves its ground", LeavesItsGround},
    {"on its card's frame", LiesOnAFrame},
    {"faded", IsFaded},
};

// --- What is wrong with a picture

bool IsCutSign(const Shown& one) {
  const Image& image = *PictureOf(one);
  return (IsSign(image) || IsPlate(image)) && IsCutPicture(*image.node, one.whole);
}

bool SignLeavesTheScreen(const Shown& one) {
  const Image& image = *PictureOf(one);
  return (IsSign(image) || IsPlate(image)) && LeavesTheScreen(LeftByMasks(*image.node, one.whole));
}

constexpr std::pair<const char*, bool (*)(const Shown&)> faultsOfPictures[] = {
    {"picture cut by an edge", IsCutSign},
    {"fills its button", [](const Shown& one) { return FillsItsButton(*PictureOf(one)); }},
    {"leaves the screen", SignLeavesTheScreen},
};

// --- All of a screen

class Faults {
 public:
  std::vector<std::string> all;

  void Add(std::string_view fault, const Node& node, std::string_view more = "") {
    std::string text = fmt::format("{}: {}{}", fault, PathOf(node), more);
    if (std::ranges::find(all, text) == all.end()) all.push_back(text);
  }

  template <class Part>
  void AddParts(const Node& screen, std::string_view fault, bool (*isWrong)(const Part&)) {
    for (const Part* part : screen.AllInChildren<Part>()) {
      if (part->node->IsActive() && isWrong(*part)) Add(fault, *part->node);
    }
  }
};

// A screen that leaves another one in use stands beside what is shown there, or hides it.
void FindCoveredBelow(const Node& front, const Node& below, Faults& faults) {
  if (std::ranges::none_of(below.AllInChildren<Button>(), [](const Button* one) { return IsTappable(*one->node); }))
    return;
  std::vector<Shown> shown = ShownOn(front);
  std::ranges::copy(ShownOn(below), std::back_inserter(shown));
  auto hasSuccessor = [&](const Node& back) {  // such as the cross of the one in front
    return std::ranges::any_of(front.AllInChildren<Button>(), [&](const Button* one) {
      return ShareBelow(one->node->GlobalRect(), back.GlobalRect()) > 0.95f;
    });
  };
  FindCovered(shown, LinesOf(below), [&](const Node& plate, const Node& back) {
    if (plate.IsBelow(&front) && back.IsBelow(&below) && !hasSuccessor(back))
      faults.Add("covered", back, " by " + PathOf(plate));
  });
}

void FindFaults(const Node& screen, Faults& faults) {
  faults.AddParts(screen, "cut sheet", IsCutSheet);
  faults.AddParts(screen, "stretched", IsStretched);
  faults.AddParts(screen, "unseen price", IsUnseenPrice);
  faults.AddParts(screen, "deaf", IsDeafInCorners);

  std::vector<Shown> shown = ShownOn(screen);
  std::vector<Line> lines = LinesOf(screen);
  if (&screen == Scene()) {  // names and numbers fly there
    std::erase_if(shown, [](const Shown& one) { return !one.drawable->node->GetInParents<HudFrame>(); });
    std::erase_if(lines, [](const Line& one) { return !one.label->node->GetInParents<HudFrame>(); });
  }
  std::erase_if(lines, [&](const Line& one) { return IsHidden(one, shown); });
  FindCovered(shown, lines,
              [&](const Node& front, const Node& back) { faults.Add("covered", back, " by " + PathOf(front)); });
  FindPicturesOnPictures(shown, [&](const Image& front, const Image& back) {
    faults.Add("picture on a picture", *front.node, fmt::format(": {} on {}", front.picture->name, back.picture->name));
  });
  for (const Shown& one : shown) {
    for (auto [fault, isWrong] : faultsOfPictures) {
      if (PictureOf(one) && isWrong(one)) faults.Add(fault, *one.drawable->node);
    }
    if (PictureOf(one) && IsBare(one, shown)) faults.Add("bare", *one.drawable->node);
  }
  const Pixels picture = Session::Get().Picture();
  for (auto line = lines.begin(); line != lines.end(); ++line) {
    const Node& node = *line->label->node;
    for (auto [fault, find] : faultsOfLines) {
      if (Wrong more = find(*line, picture)) faults.Add(fault, node, ": " + line->words + *more);
    }
    for (auto other = std::next(line); other != lines.end(); ++other) {
      if (Covers(*line, *other)) faults.Add("overlap", node, ": " + line->words + " / " + other->words);
    }
  }
}

}  // namespace

std::vector<std::string> LayoutFaults() {
  Faults faults;
  const std::vector<Ref<UIPopup>> open = GameManager::Get().Popups();
  auto front = std::find_if(open.rbegin(), open.rend(), [](auto& screen) { return screen->blockRaycasts; });
  if (front == open.rend()) FindFaults(*Scene(), faults);
  const auto first = front == open.rend() ? open.begin() : std::prev(front.base());
  for (auto screen = first; screen != open.end(); ++screen) FindFaults(*(*screen)->node, faults);
  for (auto below = open.begin(); below != first; ++below) FindCoveredBelow(*(*first)->node, *(*below)->node, faults);
  return std::move(faults.all);
}
