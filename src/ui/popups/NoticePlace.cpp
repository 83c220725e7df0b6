#include "ui/popups/NoticePlace.h"

#include <algorithm>
#include <limits>

#include "engine/base/Guard.h"
#include "engine/controls/TouchArea.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/stage/DrawList.h"
#include "ui/layout/ScreenLayer.h"
#include "ui/popups/PassingNotice.h"

namespace {

struct Taken {
  Rect area;
  float weight;        // how bad it is to cover it
  bool walks = false;  // somebody else than the hero
};

bool TakesPress(const Node& node) {
  for (Component* component : node.Components()) {
    auto* handler = dynamic_cast<TouchHandler*>(component);
    if (handler && handler->TakesPress()) return true;
  }
  return false;
}

// Not an area that only takes presses, nor a surface without a picture.
bool IsSeen(const Drawable& drawable) {
  const auto* image = dynamic_cast<const Image*>(&drawable);
  return !dynamic_cast<const TouchArea*>(&drawable) && (!image || image->picture);
}

constexpr float picture = 1;  // such as a sheet: several that lie on each other count as one

float WeightOf(const Drawable& drawable, const Rect& area) {
  constexpr float button = 6, words = 3;
  const float scale = ScreenLayer::Scale(), emblemSize = 300 * scale, buttonSize = 400 * scale;
  if (auto* label = dynamic_cast<const Label*>(&drawable)) return label->Text().empty() ? 0 : words;
  const bool isGround = std::min(area.width, area.height) > buttonSize;  // a sheet takes presses too, to be scrolled
  if (isGround) return picture;
  if (TakesPress(*drawable.node)) return button;
  const bool isEmblem = std::max(area.width, area.height) < emblemSize;  // such as the cup of a victory
  auto* screen = drawable.node->GetInParents<UIPopup>();
  const bool isThereForAMoment = screen && !screen->node->touchable;  // a new level
  return isEmblem || isThereForAMoment ? words : picture;
}

// What lies behind a window or a picture as large as the screen doesn't count.
std::vector<Taken> FindTaken(const Rect& screen) {
  constexpr float nearlyAll = 0.95f, hides = 0.5f, unit = 4, hero = 40;
  std::vector<Taken> taken;
  bool isFieldSeen = true;
  WalkSeen([&](const Seen& one) {
    if (one.drawable.node->GetInParents<PassingNotice>()) return true;
    const bool isLarge = one.area.width > screen.width * nearlyAll && one.area.height > screen.height * nearlyAll;
    if (!isLarge) taken.push_back({one.area, WeightOf(one.drawable, one.area)});
    isFieldSeen = !(isLarge && IsSeen(one.drawable) && one.opacity * one.drawable.color.a > hides);
    return isFieldSeen;
  });
  if (!isFieldSeen) return taken;
  for (const StandingUnit& one : standingUnits()) {
    taken.push_back({one.area, one.isHero ? hero : unit, !one.isHero});
  }
  return taken;
}

}  // namespace

bool LiesOnHero(const Rect& notice) {
  return std::ranges::any_of(standingUnits(),
                             [&](const StandingUnit& one) { return one.isHero && one.area.Overlaps(notice); });
}

Vec2 FindNoticePlace(Vec2 size, std::optional<Vec2> standsAt) {
  constexpr float home = 0.26f, third = 0.36f, lowest = 0.8f, edge = 8, step = 12;  // shares of the screen, from above
  constexpr float outOfPlace = 0.3f;                 // only what would cover more in the upper third goes below it
  constexpr float worthMoving = 0.3f, aside = 0.3f;  // lying on its side, a screen has room beside the middle
  const Rect screen = TheScreen().SafeArea();
  const std::vector<Taken> taken = FindTaken(screen);
  const float top = screen.Max().y - edge - size.y / 2, wish = screen.At({0, 1 - home}).y;
  auto smaller = [&](const Rect& other) { return std::min(size.x * size.y, other.Area()); };
  auto areaAt = [&](Vec2 place) { return Rect{place.x - size.x / 2, place.y - size.y / 2, size.x, size.y}; };
  auto harmAt = [&](Vec2 place, bool countsOthers = true) {
    const Rect area = areaAt(place);
    float harm = std::abs(place.y - wish) / screen.height + (place.y < screen.At({0, 1 - third}).y ? outOfPlace : 0) +
                 (place.x != screen.Center().x ? aside : 0);
    float ground = 0;
    for (const Taken& other : taken) {
      if (other.walks && !countsOthers) continue;
      const float covered = other.weight * Ratio(area.CommonPart(other.area).Area(), smaller(other.area));
      if (other.weight == picture)
        ground = std::max(ground, covered);
      else
        harm += covered;
    }
    return harm + ground;
  };
  Vec2 best{screen.Center().x, top};
  float leastHarm = std::numeric_limits<float>::max();
  const float half = std::min(size.x / 2 + edge, screen.width / 2);
  for (float x : {0.5f, 0.22f, 0.78f}) {
    if (x != 0.5f && !LiesOnItsSide()) continue;
    const float middle = std::clamp(screen.At({x, 0}).x, screen.x + half, screen.Max().x - half);
    for (Vec2 place{middle, top}; place.y > screen.At({0, 1 - lowest}).y; place.y -= step) {
      const float harm = harmAt(place);
      if (harm >= leastHarm) continue;
      leastHarm = harm;
      best = place;
    }
  }
  auto isWhole = [&](const Rect& area) { return screen.Contains(area.Min()) && screen.Contains(area.Max()); };
  // It runs from nobody but the hero, nor does it go where others are.
  const bool stays = standsAt && isWhole(areaAt(*standsAt)) && harmAt(*standsAt, false) < leastHarm + worthMoving;
  return stays ? *standsAt : best;
}
