#include "ui/layout/Landscape.h"

#include "engine/elements/OnItsSide.h"
#include "engine/frame/Frame.h"
#include "engine/stage/Stage.h"
#include "engine/template/NodeAttributes.h"

REGISTER(Landscape)

namespace {

std::vector<Ref<Landscape>> all;
bool isWide = false, isNarrow = false;

bool IsNarrow() { return TheScreen().IsLandscape() && !LiesOnItsSide(); }

}  // namespace

void Landscape::Created() {
  upright = {node->AnchorMin(), node->AnchorMax(), node->Pivot(), node->Position(), node->WantedSize(), node->Scale()};
  static const bool isWatched = (Every(Moment::Clocks, WatchScreen), true);
  (void)isWatched;
  if (all.size() == all.capacity()) std::erase_if(all, [](const Ref<Landscape>& one) { return !one; });
  all.push_back(this);
  Place();
}

// Not each for itself: one that is hidden must hear of it too.
void Landscape::WatchScreen() {
  if (TheScreen().IsLandscape() == isWide && IsNarrow() == isNarrow) return;
  isWide = TheScreen().IsLandscape();
  isNarrow = IsNarrow();
  std::erase_if(all, [](const Ref<Landscape>& one) { return !one; });
  for (const Ref<Landscape>& one : std::vector(all)) {
    if (one) one->Place();
  }
}

void Landscape::Place() {
  bool isWideNow = TheScreen().IsLandscape();
  node->SetAnchors(upright.anchorMin, upright.anchorMax);
  node->SetPivot(upright.pivot);
  node->SetPosition(upright.position);
  node->SetSize(upright.size);
  node->SetScale(upright.scale);
  for (auto [name, value] :
       {std::pair("anchor", &anchor), {"position", &position}, {"size", &size}, {"scale", &scale}}) {
    if (isWideNow && !value->empty()) SetNodeAttribute(*node, name, *value);
  }
  for (auto [name, value] : {std::pair("anchor", &narrowAnchor),
                             {"position", &narrowPosition},
                             {"size", &narrowSize},
                             {"scale", &narrowScale}}) {
    if (IsNarrow() && !value->empty()) SetNodeAttribute(*node, name, *value);
  }
  if (floating) SetNodeAttribute(*node, "floating", isWideNow && (narrowFloating || !IsNarrow()) ? "true" : "false");
  if (showInPortrait != showInLandscape) node->SetActive(isWideNow == showInLandscape);
}
