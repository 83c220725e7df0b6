#include "features/progression/tutorial/Tutorial_Mask.h"

#include "engine/base/Log.h"
#include "features/progression/guides/Spotlight.h"

REGISTER(Tutorial_Object)
REGISTER(Tutorial_Mask)

// --- The targets

Node* Tutorial_Object::Find(Category category) {
  Ref<Tutorial_Object> found = Objects[category];
  return found && found->IsActive() ? found->node : nullptr;
}

void Tutorial_Object::MarkStatButton(Node& button, int statID) {
  Tutorial_Object& marker = *button.GetOrAdd<Tutorial_Object>();
  marker.Leave();
  marker.category = statID == goldStat         ? Category::POPUP_STATS_BUTTON_GOLD
                    : statID == levelPointStat ? Category::POPUP_STATS_BUTTON_LEVELUP
                                               : Category::NONE;
  if (marker.category != Category::NONE) Objects[marker.category] = &marker;
}

void Tutorial_Object::Created() {
  if (category == Category::NONE || Objects[category].Get() == this) return;
  if (Objects[category]) return LogError("[Tutorial_Object] Category Duplicated : {0}", NameOf(category));
  Objects[category] = this;
}

void Tutorial_Object::Leave() {
  if (Objects[category].Get() == this) Objects.erase(category);
}

// --- The mask

void Tutorial_Mask::ShowMask(TutorialCategory shown, std::function<void()> tapped, bool restrict,
                             std::string_view label) {
  constexpr double deafFor = 0.25;
  HideMask();
  target = shown;
  restrictClick = restrict;
  panel->SetActive(true);
  txt->SetText(label);
  clickDelayTask = After(this, deafFor, [this, tapped] {
    bt->SetInteractable(true);
    bt->SetOnClick(this, [this, tapped] {
      bt->SetInteractable(false);
      tapped();
    });
  });
}

void Tutorial_Mask::HideMask() {
  clickDelayTask.Stop();
  bt->SetInteractable(false);
  panel->SetActive(false);
}

// The target is looked up anew, as lists make their rows again. Until there is one, nothing takes the tap.
void Tutorial_Mask::Follow() {
  if (!IsShown()) return;
  const Node* shown = Tutorial_Object::Find(target);
  bt->node->SetActive(shown);
  trCursor->SetActive(shown && restrictClick);
  if (!shown) return goSpot->SetSize({0, 0});
  const Rect area = shown->GlobalRect();
  Cover(*goSpot, area);
  Cover(*bt->node, restrictClick ? area : panel->GlobalRect());
  if (!restrictClick) return;
  constexpr Vec2 pointerAbove{0, 3 * CanvasUnitsPerWorldUnit}, wordsAbove{0, 5 * CanvasUnitsPerWorldUnit};
  trCursor->SetGlobalPosition(area.Center() + pointerAbove);
  txt->node->SetGlobalPosition(area.Center() + wordsAbove);
}
