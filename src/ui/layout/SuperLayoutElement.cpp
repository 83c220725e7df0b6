/*
 * Refreshes every listed component when the shape of the screen changes, or at once through
 * UpdateForce. A SuperLayoutElement picks one of its changes by how the screen lies and by
 * `index`, puts the node back to its portrait data and writes the change over it. That data may be
 * read from the node only while no change is applied, which isChanged tells. Several elements on
 * one node are merged into the first, which alone does the work.
 */
#include "ui/layout/SuperLayoutElement.h"

#include <algorithm>
#include <array>

#include "core/EventBehaviour.h"
#include "engine/elements/Entrance.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Tween.h"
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
  // The static makes the first component start the watch, and no later one start it again.
  static const bool isWatched = (Every(Moment::Clocks, WatchScreen), true);
  (void)isWatched;
  // Clears out dead entries only when the next push_back would need more memory.
  if (all.size() == all.capacity()) std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  all.push_back(this);
  Refresh();
}

// Not each for itself: one that is hidden has no frames.
void HearsTurns::WatchScreen() {
  if (shape != ShapeNow()) UpdateForce();
}

void HearsTurns::UpdateForce() {
  // Stored before the refresh, so that the next WatchScreen finds nothing new and does not repeat
  // it.
  shape = ShapeNow();
  RefreshAll();
}

void HearsTurns::RefreshAll() {
  std::erase_if(all, [](const Ref<HearsTurns>& one) { return !one; });
  // A copy, because a refresh can wake nodes whose components join `all` during the loop.
  for (const Ref<HearsTurns>& one : std::vector(all)) {
    if (one) one->Refresh();
  }
}

void HearsTurns::RefreshChildren(Node& element) {
  for (HearsTurns* one : element.AllInChildren<HearsTurns>()) one->Refresh();
  for (EventBehaviour* one : element.AllInChildren<EventBehaviour>()) one->Redraw();
}

SuperLayoutControl::SuperLayoutControl(const Node& node)
    : active(true),
      anchorMin(node.AnchorMin()),
      anchorMax(node.AnchorMax()),
      pivot(node.Pivot()),
      sizeDelta(node.WantedSize()),
      anchoredPosition(node.Position()),
      rotation(node.Rotation()),
      localScale(node.Scale()) {}

void SuperLayoutControl::Apply(Node& node) const {
  if (!active) return;
  node.SetAnchors(anchorMin, anchorMax);
  node.SetPivot(pivot);
  node.SetPosition(anchoredPosition);
  node.SetSize(sizeDelta);
  node.SetRotation(rotation);
  node.SetScale(localScale);
}

bool SuperLayoutChange::IsActive() const {
  return floating || asRow || place > 0 || !(anchor.empty() && position.empty() && size.empty() && scale.empty());
}

void SuperLayoutElement::Created() {
  auto* first = node->Get<SuperLayoutElement>();
  // A later element returns here without HearsTurns::Created, so it is not listed and hears no
  // turns itself.
  if (first != this) return first->TakeOver(*this);
  // A copy of a changed node has the portrait data among its fields already; the node would give
  // the changed values.
  if (!isChanged) portraitData = SuperLayoutControl(*node);
  HearsTurns::Created();
}

// Two on one node would each put it back to where the other one has placed it.
void SuperLayoutElement::TakeOver(SuperLayoutElement& other) {
  for (auto data : {&SuperLayoutElement::landscapeData, &SuperLayoutElement::landscapeData2}) {
    // An active change replaces the one here as a whole: if it has only a size, an anchor set here
    // is gone.
    if ((other.*data).IsActive()) this->*data = other.*data;
  }
  // Hidden by one of the two means hidden.
  showInPortrait &= other.showInPortrait;
  showInLandscape &= other.showInLandscape;
  other.active = false;
  Refresh();
}

void SuperLayoutElement::SetUprightHeight(float height) {
  // While a change is applied the height is only noted, and reaches the node when the portrait
  // data is next put back.
  if (isChanged)
    portraitData.sizeDelta.y = height;
  else
    node->SetHeight(height);
}

void SuperLayoutElement::Refresh() {
  if (!active) return;
  // 0 is for a phone on its side; a tablet and anything upright get 1.
  if (supportNarrowRatio) index = LiesOnItsSide() && !IsTabletOnItsSide() ? 0 : 1;
  // Must run before Apply, which overwrites isChanged with the state that is about to begin.
  RememberUpright();
  Apply(Wanted());
  const bool isAlwaysShown = showInPortrait && showInLandscape;
  // Without isActiveRefresh a node that is inactive is left so: a turn may hide it, but does not
  // wake it.
  if (!isAlwaysShown && (isActiveRefresh || node->IsActiveSelf()))
    node->SetActive(LiesOnItsSide() ? showInLandscape : showInPortrait);
}

void SuperLayoutElement::RememberUpright() {
  if (!isChanged) {  // it may have grown since
    portraitData.sizeDelta = node->WantedSize();
    portraitPlace = node->SiblingIndex();
  }
  // Who makes it pop up has begun with a scale of 0.
  if (!Ever(&SuperLayoutChange::scale)) portraitData.localScale = RestingScale(*node);
}

const SuperLayoutChange& SuperLayoutElement::Wanted() const {
  // Never deleted, so the reference that is returned stays valid to the end.
  static const SuperLayoutChange& none = *new SuperLayoutChange;
  const bool lies = LiesOnItsSide();
  const SuperLayoutChange& usual = lies ? landscapeData : none;
  if (index == 0) return usual;
  const SuperLayoutChange& own =
      index == 1 ? (lies ? landscapeData2 : portraitData2) : (lies ? landscapeData3 : portraitData3);
  // An empty change of its own falls back: at index 1 a lying screen without landscapeData2 uses
  // landscapeData, an upright one without portraitData2 uses none.
  return own.IsActive() ? own : usual;
}

void SuperLayoutElement::Apply(const SuperLayoutChange& change) {
  isChanged = change.IsActive();
  // Comes before the attributes, so that what the change leaves out returns to its upright value.
  portraitData.Apply(*node);
  for (auto [name, value] : {std::pair("anchor", &change.anchor),
                             {"position", &change.position},
                             {"size", &change.size},
                             {"scale", &change.scale}}) {
    if (!value->empty()) SetNodeAttribute(*node, name, *value);
  }
  if (auto* entrance = node->Get<Entrance>()) entrance->RestHere();
  // Written also when false, to undo an earlier change, but only if some change uses it; otherwise
  // the node's own setting would be lost.
  if (Ever(&SuperLayoutChange::floating)) SetNodeAttribute(*node, "floating", change.floating ? "true" : "false");
  if (Column* column = Ever(&SuperLayoutChange::asRow) ? node->Get<Column>() : nullptr) {
    column->isRow = change.asRow;
    node->LayoutChanged();
  }
  // A place of 0 stands for none and brings back the remembered index.
  if (Ever(&SuperLayoutChange::place)) node->SetSiblingIndex(change.place ? change.place : portraitPlace);
}

template <class T>
bool SuperLayoutElement::Ever(T SuperLayoutChange::* field) const {
  // Looks through all five changes, not just the one in use, for a value other than the type's
  // default: false, 0 or an empty string.
  return std::ranges::any_of(
      std::array{&landscapeData, &landscapeData2, &landscapeData3, &portraitData2, &portraitData3},
      [field](const SuperLayoutChange* change) { return change->*field != T(); });
}
