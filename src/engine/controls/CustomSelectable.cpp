/*
 * Follows the pointer, the keys and the groups above in each update, and derives from them how the
 * control on the same node looks. The active ones stand in the shared list `all`, and at most one
 * is `current`; SetCurrent shows both the old and the new one afresh. Update reads the pointer
 * first, then selects or deselects, and only then lets the selected one follow the keys.
 */
#include "engine/controls/CustomSelectable.h"

#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/stage/DrawList.h"

REGISTER(CustomSelectable)

void CustomSelectable::Activated() {
  control = node->Get<Control>();
  all.push_back(this);
  groupsAllowInteraction = ::IsInteractable(*node);
  DoStateTransition(CurrentSelectionState(), true);
}

void CustomSelectable::Deactivated() {
  *std::ranges::find(all, this) = all.back();
  // The last one has already been copied into this one's place, so removal shifts nothing, but the
  // order of `all` may change.
  all.pop_back();
  InstantClearState();
  Show();
}

bool CustomSelectable::IsUsable() const { return control && control->IsInteractable() && mode != NavigationMode::None; }

std::string_view CustomSelectable::State() const {
  // The first that holds wins: pressed, selected, highlighted. Control::Refresh asks for this only
  // when the control has no state of its own.
  return isSubmitted ? "pressed" : Current() == this ? "selected" : pointer.isInside ? "highlighted" : "";
}

SelectionState CustomSelectable::CurrentSelectionState() const {
  using enum SelectionState;
  const auto* owner = node->Get<Control>();  // asks already before this is active
  if (!owner || !owner->IsInteractable()) return Disabled;
  if (isSubmitted || pointer.isDown || owner->State() == "pressed") return Pressed;
  return Current() == this ? Selected : pointer.isInside ? Highlighted : Normal;
}

// --- how it shows

std::vector<ITransition*> CustomSelectable::Transitions() const {
  std::vector<ITransition*> transitions;
  for (Component* one : node->Components()) {
    if (auto* transition = dynamic_cast<ITransition*>(one)) transitions.push_back(transition);
  }
  return transitions;
}

void CustomSelectable::DoStateTransition(SelectionState state, bool instant) {
  if (!node->IsActive()) return;
  // The new state is stored even when the next line finds nothing to play.
  const bool isNews = std::exchange(prevSelectionState, state) != state;
  // A repeated state plays again only with `canTransitionToSelf` or when it is set instantly.
  if (!instant && !isNews && !canTransitionToSelf) return;
  for (ITransition* one : Transitions()) instant ? one->DoTransitionInstantly(state) : one->DoTransition(state);
}

void CustomSelectable::ClearTransitions() {
  for (ITransition* one : Transitions()) one->DoTransitionInstantly(SelectionState::Normal);
}

void CustomSelectable::InstantClearState() {
  pointer = {};
  // Bypasses SetCurrent, so nothing is shown afresh here; Deactivated and Update call Show
  // afterwards.
  if (Current() == this) current = nullptr;
  ClearTransitions();
}

void CustomSelectable::SetNavigation(const CustomNavigation& to) {
  if (Navigation() == to) return;
  static_cast<CustomNavigation&>(*this) = to;
  DoStateTransition(CurrentSelectionState(), false);
}

// --- the selection

// One that is off takes no notice of the pointer.
void CustomSelectable::Show() {
  if (control && control->IsInteractable()) control->Refresh();
}

void CustomSelectable::SetCurrent(CustomSelectable* to) {
  // Replaced before either Show, since State compares with the current one.
  Ref<CustomSelectable> before = std::exchange(current, to);
  selectedInFrame = Time().frame;
  if (before) before->Show();
  if (to) to->Show();
}

CustomSelectable::Pointer CustomSelectable::FollowPointer() const {
  const Vec2 place = PointerInCanvas();
  const Node* under = WindowHasFocus() && node->GlobalRect().Contains(place) ? TouchedAt(place) : nullptr;
  // The nearest selectable above the touched node must be this one, so one nested inside takes the
  // pointer for itself.
  const bool isInside = under && under->GetInParents<CustomSelectable>() == this;
  // A press has to begin inside; after that it lasts until the pointer is let go, wherever it
  // moves.
  return {isInside, PointerIsHeld() && (pointer.isDown || (PointerWentDown() && isInside))};
}

void CustomSelectable::Update() {
  // A group above may change without a call to this control, so the answer is compared with that
  // of the last update.
  const bool wasAllowed = std::exchange(groupsAllowInteraction, ::IsInteractable(*node));
  if (wasAllowed != groupsAllowInteraction && control) control->Refresh();
  // Losing the window's focus during a press drops both the press and the selection.
  if (pointer.isDown && control && control->IsInteractable() && !WindowHasFocus()) {
    InstantClearState();
    return Show();
  }
  // FollowPointer runs before the exchange and so still sees whether the pointer was down in the
  // last update.
  const Pointer before = std::exchange(pointer, FollowPointer());
  if (pointer != before) Show();
  if (PointerWentDown() && pointer.isInside && IsUsable()) return Select();
  if (Current() != this) return;
  // Asks the control's own flag, not IsInteractable, so a group that is switched off for a while
  // does not cost it the selection.
  if ((PointerWentDown() && !pointer.isInside) || !control || !control->interactable) return SetCurrent(nullptr);
  // One selected in this frame waits for the next. Otherwise a single arrow key could run through
  // several whose updates come later.
  if (selectedInFrame != Time().frame) FollowKeys();
}

void CustomSelectable::FollowKeys() {
  constexpr std::pair<Key, Vec2> arrows[] = {
      {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, 1}}, {Key::Down, {0, -1}}};
  for (auto [key, direction] : arrows) {
    CustomSelectable* next = KeyWentDown(key) ? FindSelectable(direction) : nullptr;
    if (next && next->IsActive()) return next->Select();
  }
  if (KeyWentDown(Key::Enter)) Submit();
}

// There is no finger that stays on it, so it looks pressed for a moment.
void CustomSelectable::Submit() {
  control->Submit();
  // The submitted action may have hidden this or switched the control off; then there is no press
  // to show.
  if (!IsActive() || !control->IsInteractable()) return;
  auto show = [this](bool on) {
    isSubmitted = on;
    Show();
  };
  show(true);
  // The empty step makes this a plain timer of 0.1 seconds in real time.
  Animate(this, 0, 1, 0.1f, [](float) {}).SetRealTime().Then([show] { show(false); });  // also when it is hidden
}

int CustomSelectable::AllSelectablesNoAlloc(std::span<CustomSelectable*> selectables) {
  // Copies no more than fits: 12 in the list and room for 10 give 10.
  const size_t count = std::min(all.size(), selectables.size());
  std::copy_n(all.begin(), count, selectables.begin());
  return int(count);
}

CustomSelectable* CustomSelectable::FindSelectable(Vec2 direction) const {
  using enum NavigationMode;
  bool isAcross = direction.x != 0;
  // Horizontal answers only left and right, Vertical only up and down, Automatic all four.
  if (mode == Automatic || mode == (isAcross ? Horizontal : Vertical)) return FindNearest(direction);
  if (mode != Explicit) return nullptr;
  Maybe<Node> named =
      isAcross ? (direction.x < 0 ? selectOnLeft : selectOnRight) : (direction.y < 0 ? selectOnDown : selectOnUp);
  return named ? named->Get<CustomSelectable>() : nullptr;
}

// Of those ahead, the one that lies near and straight; else, to wrap around, the one that lies farthest behind.
CustomSelectable* CustomSelectable::FindNearest(Vec2 direction) const {
  Rect area = node->GlobalRect();
  // The middle of the edge that faces the direction: at centre (0, 0) with size (100, 40), right
  // gives (50, 0).
  Vec2 edge = area.Center() + direction * area.Size() * 0.5f;
  CustomSelectable *ahead = nullptr, *behind = nullptr;
  float nearest = 0, farthest = 0;
  for (CustomSelectable* other : all) {
    if (other == this || !other->IsUsable()) continue;
    Vec2 way = other->node->GlobalRect().Center() - edge;
    float along = Dot(way, direction), squared = way.LengthSquared();
    // Divides the way ahead by the squared distance, which favours near and straight: (100, 0)
    // gives 0.01, (100, 100) only 0.005. A distance of zero never reaches the division, as `along`
    // is then 0.
    if (along > 0 && along / squared > nearest) nearest = along / squared, ahead = other;
    // Behind, distance counts in favour: for right, (-200, 0) gives 8000000 and (-100, 0) gives
    // 1000000, so the farther one wins.
    if (-along * squared > farthest) farthest = -along * squared, behind = other;
  }
  // Automatic does not wrap around, even with `wrapAround` set.
  return ahead ? ahead : wrapAround && mode != NavigationMode::Automatic ? behind : nullptr;
}
