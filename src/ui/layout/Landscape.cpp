/*
 * Keeps one list of everything that has to be placed anew, and compares the shape of the screen
 * with the last one at each Clocks moment. When it differs, Place runs for all that still exist. A
 * Landscape then puts its node back to the remembered upright placement and writes its own
 * attributes over that, so turns do not add up.
 */
#include "ui/layout/Landscape.h"

#include "engine/elements/Entrance.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Frame.h"
#include "engine/template/NodeAttributes.h"

REGISTER(Landscape)
REGISTER(Tablet)

namespace {

std::vector<Ref<HearsTurns>> all;
std::pair<bool, bool> shape;  // as all are placed

std::pair<bool, bool> ShapeNow() { return {LiesOnItsSide(), IsTabletOnItsSide()}; }

}  // namespace

void HearsTurns::Created() {
  static const bool isWatched = (Every(Moment::Clocks, WatchScreen), true);
  (void)isWatched;
  // Dead entries are dropped just before the vector would have to grow, not at every creation.
  if (all.size() == all.capacity()) std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  all.push_back(this);
  Place();
}

// Not each for itself: one that is hidden has no frames.
void HearsTurns::WatchScreen() {
  if (std::exchange(shape, ShapeNow()) == ShapeNow()) return;
  std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  // Walks a copy, since placing one may create others, which add themselves to `all`.
  for (const Ref<HearsTurns>& one : std::vector(all)) {
    if (one) one->Place();
  }
}

void Landscape::Created() {
  // A copy made while lying brings `upright` along; reading the node then would take the lying
  // placement for the upright one.
  if (!isLying)
    upright = {node->AnchorMin(), node->AnchorMax(),  node->Pivot(),
               node->Position(),  node->WantedSize(), node->Scale()};
  HearsTurns::Created();
}

void Landscape::SetUprightHeight(float height) {
  if (isLying)
    upright.size.y = height;
  else
    node->SetHeight(height);
}

bool Landscape::Holds() const { return LiesOnItsSide(); }
bool Tablet::Holds() const { return IsTabletOnItsSide(); }

void Landscape::Place() {
  // Has to come before isLying changes, as it asks how the node stood until now.
  if (!isLying) upright.size = node->WantedSize();  // it may have grown since
  isLying = Holds();
  node->SetAnchors(upright.anchorMin, upright.anchorMax);
  node->SetPivot(upright.pivot);
  node->SetPosition(upright.position);
  node->SetSize(upright.size);
  node->SetScale(upright.scale);
  for (auto [name, value] :
       {std::pair("anchor", &anchor), {"position", &position}, {"size", &size}, {"scale", &scale}}) {
    if (isLying && !value->empty()) SetNodeAttribute(*node, name, *value);
  }
  if (auto* entrance = node->Get<Entrance>()) entrance->RestHere();
  if (floating) SetNodeAttribute(*node, "floating", isLying ? "true" : "false");
  if (Column* column = asRow ? node->Get<Column>() : nullptr) {
    column->isRow = isLying;
    node->LayoutChanged();
  }
  // With equal flags the active state is left to others.
  if (showInPortrait != showInLandscape) node->SetActive(isLying == showInLandscape);
}
