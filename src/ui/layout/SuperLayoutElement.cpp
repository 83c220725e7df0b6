#include "ui/layout/SuperLayoutElement.h"

#include "engine/elements/Entrance.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Frame.h"
#include "engine/template/NodeAttributes.h"

REGISTER(SuperLayoutElement)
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
  if (all.size() == all.capacity()) std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  all.push_back(this);
  Refresh();
}

// Not each for itself: one that is hidden has no frames.
void HearsTurns::WatchScreen() {
  if (std::exchange(shape, ShapeNow()) != ShapeNow()) RefreshAll();
}

void HearsTurns::RefreshAll() {
  std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  for (const Ref<HearsTurns>& one : std::vector(all)) {
    if (one) one->Refresh();
  }
}

void HearsTurns::RefreshChildren(Node& element) {
  for (HearsTurns* one : element.AllInChildren<HearsTurns>()) one->Refresh();
}

bool SuperLayoutControl::IsActive() const {
  return floating || asRow || !(anchor.empty() && position.empty() && size.empty() && scale.empty());
}

void SuperLayoutElement::Created() {
  if (!isPlaced)
    upright = {node->AnchorMin(), node->AnchorMax(),  node->Pivot(),
               node->Position(),  node->WantedSize(), node->Scale()};
  HearsTurns::Created();
}

void SuperLayoutElement::SetUprightHeight(float height) {
  if (isPlaced)
    upright.size.y = height;
  else
    node->SetHeight(height);
}

const SuperLayoutControl* SuperLayoutElement::DataNow() const {
  if (IsTabletOnItsSide() && landscapeData2.IsActive()) return &landscapeData2;
  return LiesOnItsSide() && landscapeData.IsActive() ? &landscapeData : nullptr;
}

void SuperLayoutElement::Refresh() {
  if (!isPlaced) upright.size = node->WantedSize();  // it may have grown since
  const SuperLayoutControl* data = DataNow();
  isPlaced = data;
  node->SetAnchors(upright.anchorMin, upright.anchorMax);
  node->SetPivot(upright.pivot);
  node->SetPosition(upright.position);
  node->SetSize(upright.size);
  node->SetScale(upright.scale);
  if (data) {
    for (auto [name, value] : {std::pair("anchor", &data->anchor),
                               {"position", &data->position},
                               {"size", &data->size},
                               {"scale", &data->scale}}) {
      if (!value->empty()) SetNodeAttribute(*node, name, *value);
    }
  }
  if (auto* entrance = node->Get<Entrance>()) entrance->RestHere();
  if (landscapeData.floating || landscapeData2.floating)
    SetNodeAttribute(*node, "floating", data && data->floating ? "true" : "false");
  if (Column* column = landscapeData.asRow || landscapeData2.asRow ? node->Get<Column>() : nullptr) {
    column->isRow = data && data->asRow;
    node->LayoutChanged();
  }
  if (showInPortrait != showInLandscape) node->SetActive(LiesOnItsSide() == showInLandscape);
}
