/*
 * Turns the state of a control into colours, pictures, clips, scales, positions and visibility. A
 * state arrives by name through ShowState or, where the node has a CustomSelectable, from that
 * one, and Activated applies the current state at once. The toggle transitions further down get
 * just on or off. Those that animate stop their previous tween before starting another, so one
 * transition never has two tweens writing the same value.
 */
#include "ui/offered/Transitions.h"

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

// For scales, moves and toggle fades. ColorBlockTransition::Fade has a parameter of the same name,
// which hides this one.
constexpr float seconds = 0.1f;

// What stands for this state
template <class T>
const T& Of(SelectionState state, const T& normal, const T& highlighted, const T& pressed, const T& selected,
            const T& disabled) {
  // The state is used as an index, so this order must match the numbering of SelectionState.
  // Pointers avoid copying the values.
  const T* all[] = {&normal, &highlighted, &pressed, &selected, &disabled};
  return *all[int(state)];
}

// Three names share Disabled, and a name not listed here counts as Normal.
SelectionState StateNamed(std::string_view name) {
  using enum SelectionState;
  return name == "pressed"                                     ? Pressed
         : name == "highlighted"                               ? Highlighted
         : name == "selected"                                  ? Selected
         : name == "off" || name == "held" || name == "locked" ? Disabled
                                                               : Normal;
}

}  // namespace

void StateTransition::ShowState(std::string_view state) {
  // Remembered even while inactive, so that Activated can show it later. With a CustomSelectable
  // nothing is shown from here, as that one reports the states.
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
  // A colour other than the one last written here was set from elsewhere and becomes the new base;
  // at first `shown` is empty, which also counts as different. Multiplying starts from this base
  // each time: a channel of 0.5 pressed at 200/255 shows about 0.39, and the next state multiplies
  // 0.5 again, not 0.39.
  if (graphic->color != shown) own = graphic->color;
  const Color wanted =
      Of(state, normalColor, highlightedColor, pressedColor, selectedColor, disabledColor) * colorMultiplier * own;
  const Color from = graphic->color;
  // Each step also records its colour in `shown`; otherwise a state that interrupts the fade would
  // take the half-faded colour for the graphic's own.
  auto show = [this, graphic = Ref(graphic), from, wanted](float way) {
    if (graphic) shown = graphic->color = Lerp(from, wanted, way);
  };
  tween.Stop();
  if (seconds <= 0) return show(1);
  tween = Animate(this, 0, 1, seconds, show).SetRealTime();
}

void PictureOverride::Show(Image& image, const Picture* other) {
  // With no override showing, or when the image holds something other than the override, its
  // picture is its own and is noted. Otherwise a second override in a row would save the first one
  // as the picture to return to.
  if (!shown || image.picture != shown) own = image.picture;
  shown = other;
  image.SetPicture(other ? other : own);
}

void SpriteSwapTransition::DoTransition(SelectionState state) {
  // Normal has no picture field, so it passes null, which brings back the image's own picture. A
  // state whose field is unset does the same.
  const Picture* const none = nullptr;
  auto* image = Target().Get<Image>();
  if (image) sprite.Show(*image, Of(state, none, highlightedSprite, pressedSprite, selectedSprite, disabledSprite));
}

void AnimationTransition::DoTransition(SelectionState state) {
  const std::string& trigger =
      Of(state, normalTrigger, highlightedTrigger, pressedTrigger, selectedTrigger, disabledTrigger);
  Clips* clips = animator ? animator.Get() : node->Get<Clips>();
  // A state without a trigger starts nothing and leaves the clips as they are.
  if (clips && clips->IsEnabled() && clips->node->IsActive() && !trigger.empty()) clips->Play(trigger);
}

void TransformScaleTransition::Go(SelectionState state, bool animated) {
  tween.Stop(true);
  // Read once, at the first transition, so that factors don't pile up: from 2, highlighted gives
  // 2.2 and then pressed 1.8, not 1.98. Unlike the colour above, a scale set later from elsewhere
  // doesn't become the new base.
  if (!defaultScale) defaultScale = Target().Scale();
  const Vec2 wanted =
      Of(state, normalScale, highlightedScale, pressedScale, selectedScale, disabledScale) * *defaultScale;
  if (!animated) return Target().SetScale(wanted);
  if (wanted != Target().Scale()) tween = ScaleTo(&Target(), wanted, seconds);
}

void TransformLocalPositionTransition::Go(SelectionState state, bool animated) {
  tween.Stop(true);
  // These are positions to go to, not offsets from where the node stood before.
  const Vec2 wanted =
      Of(state, normalPosition, highlightedPosition, pressedPosition, selectedPosition, disabledPosition);
  if (!animated) return Target().SetPosition(wanted);
  if (wanted != Target().Position()) tween = MoveTo(&Target(), wanted, seconds);
}

void GameObjectVisibilityTransition::DoTransition(SelectionState state) {
  Node& target = targetGameObject ? *targetGameObject : *node;
  if (&target == node && !node->IsActive()) return;  // what somebody has hidden looks normal, and stays hidden
  target.SetActive(Of(state, normalVisible, highlightedVisible, pressedVisible, selectedVisible, disabledVisible));
}

// --- toggles

void SpriteOverrideTransition::SetVisibility(bool visible, bool instantly) {
  // A picture has no steps in between, so `instantly` makes no difference.
  if (targetGraphic) sprite.Show(*targetGraphic, visible ? overrideSprite : nullptr);
}

void GraphicVisibilityTransition::SetVisibility(bool visible, bool instantly) {
  if (!targetGraphic) return;
  // Starts from the present alpha, so turning round halfway doesn't jump: hiding at 0.4 runs from
  // 0.4 to 0.
  auto show = [graphic = Ref(targetGraphic.Get()), from = targetGraphic->color.a, visible](float way) {
    if (graphic) graphic->color.a = Lerp(from, float(visible), way);
  };
  tween.Stop();
  if (instantly) return show(1);
  tween = Animate(this, 0, 1, seconds, show).SetRealTime();
}

void CanvasGroupVisibilityTransition::SetVisibility(bool visible, bool instantly) {
  tween.Stop();
  if (targetCanvasGroup) tween = FadeTo(targetCanvasGroup.Get(), visible, instantly ? 0 : seconds);
}
