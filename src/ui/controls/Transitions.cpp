/*
 * Changes a target's colour, picture, scale, position, visibility or clip by selection state, and
 * shows or hides graphics for toggles. State names arrive in ShowState and are turned into a
 * SelectionState; beside a CustomSelectable they are only remembered, and Activated asks that
 * selectable instead. Activated applies the state instantly, which also catches up with names that
 * came while the component was inactive. Colours, swapped pictures and scales are worked out from
 * a remembered original, so repeated changes don't add up.
 */
#include "ui/controls/Transitions.h"

#include "engine/figures/Clips.h"

REGISTER(ColorBlockTransition)
REGISTER(SpriteSwapTransition)
REGISTER(AnimationTransition)
REGISTER(TransformScaleTransition)
REGISTER(TransformLocalPositionTransition)
REGISTER(GameObjectVisibilityTransition)
REGISTER(SpriteOverrideTransition)
REGISTER(GraphicVisibilityTransition)
REGISTER(CanvasGroupVisibilityTransition)

namespace {

constexpr float seconds = 0.1f;

// What stands for this state
template <class T>
const T& Of(SelectionState state, const T& normal, const T& highlighted, const T& pressed, const T& selected,
            const T& disabled) {
  // The order must be that of SelectionState, whose value is the index.
  const T* all[] = {&normal, &highlighted, &pressed, &selected, &disabled};
  return *all[int(state)];
}

SelectionState StateNamed(std::string_view name) {
  using enum SelectionState;
  // Other names, "on" among them, count as Normal.
  return name == "pressed"                   ? Pressed
         : name == "highlighted"             ? Highlighted
         : name == "selected"                ? Selected
         : name == "off" || name == "locked" ? Disabled
                                             : Normal;
}

}  // namespace

void StateTransition::ShowState(std::string_view state) {
  shown = StateNamed(state);
  if (IsActive() && !node->Get<CustomSelectable>()) DoTransition(shown);
}

void StateTransition::Activated() {
  auto* selectable = node->Get<CustomSelectable>();
  DoTransitionInstantly(selectable ? selectable->CurrentSelectionState() : shown);
}

void ColorBlockTransition::Fade(SelectionState state, float seconds) {
  auto* graphic = Target().Get<Drawable>();
  if (!graphic) return;
  // Taken once; multiplying the present colour instead would tint it further with each change.
  if (!own) own = graphic->color;
  const Color wanted =
      Of(state, normalColor, highlightedColor, pressedColor, selectedColor, disabledColor) * colorMultiplier * *own;
  const Color from = graphic->color;
  // Holds a Ref, checked at each step, since the graphic may be gone before the tween ends.
  auto show = [graphic = Ref(graphic), from, wanted](float way) {
    if (graphic) graphic->color = Lerp(from, wanted, way);
  };
  tween.Stop();
  if (seconds <= 0) return show(1);
  tween = Animate(this, 0, 1, seconds, show).SetRealTime();
}

void SpriteSwapTransition::DoTransition(SelectionState state) {
  auto* image = Target().Get<Image>();
  if (!image) return;
  const Picture* usual = own.value_or(image->picture);
  const Picture* other = Of(state, usual, highlightedSprite, pressedSprite, selectedSprite, disabledSprite);
  image->SetPicture(other ? other : usual);
  // Forgotten in Normal, so a picture set meanwhile becomes the usual one. With picture A, Pressed
  // shows its sprite and keeps A; Disabled without a sprite shows A again; Normal shows A and lets
  // go of it.
  own = state == SelectionState::Normal ? std::nullopt : std::optional(usual);
}

void AnimationTransition::DoTransition(SelectionState state) {
  const std::string& trigger =
      Of(state, normalTrigger, highlightedTrigger, pressedTrigger, selectedTrigger, disabledTrigger);
  if (auto* clips = node->Get<Clips>(); clips && !trigger.empty()) clips->Play(trigger);
}

void TransformScaleTransition::Go(SelectionState state, bool animated) {
  tween.Stop(true);
  // Read once, before any scaling; on a scale of 2, a normalScale of 1 and a pressedScale of 0.9
  // give 2 and 1.8.
  if (!defaultScale) defaultScale = Target().Scale();
  const Vec2 wanted =
      Of(state, normalScale, highlightedScale, pressedScale, selectedScale, disabledScale) * *defaultScale;
  if (!animated) return Target().SetScale(wanted);
  if (wanted != Target().Scale()) tween = ScaleTo(&Target(), wanted, seconds);
}

void TransformLocalPositionTransition::Go(SelectionState state, bool animated) {
  tween.Stop(true);
  // Positions are absolute, not offsets from where the target stood.
  const Vec2 wanted =
      Of(state, normalPosition, highlightedPosition, pressedPosition, selectedPosition, disabledPosition);
  if (!animated) return Target().SetPosition(wanted);
  if (wanted != Target().Position()) tween = MoveTo(&Target(), wanted, seconds);
}

void GameObjectVisibilityTransition::DoTransition(SelectionState state) {
  Node& target = targetGameObject ? *targetGameObject : *node;
  target.SetActive(Of(state, normalVisible, highlightedVisible, pressedVisible, selectedVisible, disabledVisible));
}

// --- toggles

void SpriteOverrideTransition::SetVisibility(bool visible, bool instantly) {
  if (!targetGraphic) return;
  const Picture* usual = own.value_or(targetGraphic->picture);
  targetGraphic->SetPicture(visible && overrideSprite ? overrideSprite : usual);
  own = visible ? std::optional(usual) : std::nullopt;
}

void GraphicVisibilityTransition::SetVisibility(bool visible, bool instantly) {
  if (!targetGraphic) return;
  // Starts at the present alpha, so a fade turned round halfway goes on from there without a jump.
  auto show = [graphic = Ref(targetGraphic.Get()), from = targetGraphic->color.a, visible](float way) {
    if (graphic) graphic->color.a = Lerp(from, float(visible), way);
  };
  tween.Stop();
  if (instantly) return show(1);
  tween = Animate(this, 0, 1, seconds, show).SetRealTime();
}

void CanvasGroupVisibilityTransition::SetVisibility(bool visible, bool instantly) {
  if (targetCanvasGroup) FadeTo(targetCanvasGroup.Get(), visible, instantly ? 0 : seconds).SetRealTime();
}
