#include "world/CoversField.h"

#include "data/ResourceUnit.h"
#include "engine/elements/Image.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "units/MovableUnit.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"

REGISTER(CoversField)

std::vector<Rect> CoversField::Areas() {
  std::vector<Rect> areas;
  for (const CoversField* part : shown) {
    if (part->hides || part->node->opacity == 0) continue;
    if (!part->yields) areas.push_back(part->node->GlobalRect());
    for (const Plate& plate : part->plates) {
      if (plate.node && plate.node->IsActive()) areas.push_back(plate.node->GlobalRect());
    }
  }
  return areas;
}

bool CoversField::Hides(const Rect& area) {
  return std::ranges::any_of(
      shown, [&](const CoversField* part) { return part->hides && part->node->GlobalRect().Overlaps(area); });
}

// On the canvas, the middle half of those whom one must not lose from sight: plates would flicker with each arm
static std::vector<Rect> Figures() {
  std::vector<Rect> figures;
  if (!GameContainer::Get()) return figures;
  for (const MovableUnit* unit : GameContainer::Get()->Units()) {
    if (!unit->unitSkin || !(unit->isLocalPlayer || unit->resUnit->ContainsTag(Tag::BOSS))) continue;
    const Vec2 size = unit->unitSkin->GetSize() * unit->UnitScale(), half{size.x / 4, 0};
    figures.push_back(
        Rect::Between(ToCanvas(unit->position - half), ToCanvas(unit->position + half + Vec2{0, size.y})));
  }
  return figures;
}

// Between its plates one sees the field, however large the box around them all is.
void CoversField::FindPlates(const Node& within, std::vector<Plate>& found) const {
  for (Node* part : within.Children()) {
    if (!part->IsActiveSelf()) continue;
    const auto* picture = part->Get<Image>();
    if (!picture || !picture->picture) {
      FindPlates(*part, found);
      continue;
    }
    auto known = std::ranges::find(plates, part, [](const Plate& plate) { return plate.node.Get(); });
    found.push_back(known == plates.end() ? Plate{part} : *known);
  }
}

void CoversField::LateUpdate() {
  constexpr float pale = 0.35f, seconds = 0.2f;
  if (!yields) return;
  std::vector<Plate> found;
  FindPlates(*node, found);
  for (const Plate& plate : plates) {  // one that has gone comes back as it was
    const bool stays = std::ranges::any_of(found, [&](const Plate& other) { return other.node == plate.node; });
    if (!stays && plate.node && plate.paleness > 0) plate.node->opacity = 1;
  }
  plates = std::move(found);
  const std::vector<Rect> figures = Figures();
  const float step = Time().realDelta / seconds;
  for (Plate& plate : plates) {
    const Rect area = plate.node->GlobalRect();
    const bool isOver = std::ranges::any_of(figures, [&](const Rect& figure) { return area.Overlaps(figure); });
    if (!isOver && plate.paleness == 0) continue;  // others may fade it, too
    plate.paleness = std::clamp(plate.paleness + (isOver ? step : -step), 0.0f, 1.0f);
    plate.node->opacity = Lerp(1.0f, pale, plate.paleness);
  }
}
