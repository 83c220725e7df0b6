#pragma once
// How the state of a control shows, beside what its surface does. Any number of these may stand on its node:
//
//   <Button TransformScaleTransition="" ColorBlockTransition.targetGraphic="Icon"/>
//
// Without a target they change the control's own node. Highlighted and selected is only what has a CustomSelectable.
#include "engine/controls/CustomSelectable.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Image.h"
#include "engine/figures/Clips.h"
#include "engine/frame/Tween.h"

class StateTransition : public Component, public ITransition, public StateHolder {
  FIELDS(Component)
 public:
  void ShowState(std::string_view state) override;
  void Activated() override;
  void Deactivated() override { DoTransitionInstantly(SelectionState::Normal); }

 private:
  SelectionState shown = SelectionState::Normal;  // without a CustomSelectable, which tells by itself
};

class GraphicTransition : public StateTransition {
  FIELDS(StateTransition, targetGraphic)
 public:
  Maybe<Node> targetGraphic;

 protected:
  Node& Target() const { return targetGraphic ? *targetGraphic : *node; }
};

// Multiplies the colour that the graphic has by itself.
class ColorBlockTransition : public GraphicTransition {
  FIELDS(GraphicTransition, normalColor, highlightedColor, pressedColor, selectedColor, disabledColor, colorMultiplier,
         fadeDuration)
 public:
  Color normalColor, highlightedColor{245 / 255.0f, 245 / 255.0f, 245 / 255.0f},
      pressedColor{200 / 255.0f, 200 / 255.0f, 200 / 255.0f}, selectedColor{245 / 255.0f, 245 / 255.0f, 245 / 255.0f},
      disabledColor{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 128 / 255.0f};
  float colorMultiplier = 1, fadeDuration = 0.1f;

  void DoTransition(SelectionState state) override { Fade(state, fadeDuration); }
  void DoTransitionInstantly(SelectionState state) override { Fade(state, 0); }

 private:
  void Fade(SelectionState state, float seconds);

  Color own;                   // may change while a state shows
  std::optional<Color> shown;  // what this made of it
  Tween tween;
};

// Another picture in place of the image's own one, which may change meanwhile.
class PictureOverride {
 public:
  void Show(Image& image, const Picture* other);  // null: its own

 private:
  const Picture *own = nullptr, *shown = nullptr;
};

class SpriteSwapTransition : public GraphicTransition {
  FIELDS(GraphicTransition, highlightedSprite, pressedSprite, selectedSprite, disabledSprite)
 public:
  const Picture *highlightedSprite = nullptr, *pressedSprite = nullptr, *selectedSprite = nullptr,
                *disabledSprite = nullptr;

  void DoTransition(SelectionState state) override;

 private:
  PictureOverride sprite;
};

// Plays a clip.
class AnimationTransition : public StateTransition {
  FIELDS(StateTransition, animator, normalTrigger, highlightedTrigger, pressedTrigger, selectedTrigger, disabledTrigger)
 public:
  Maybe<Clips> animator;  // default: those on the node
  std::string normalTrigger, highlightedTrigger, pressedTrigger, selectedTrigger, disabledTrigger;

  void DoTransition(SelectionState state) override;
};

class TransformTransition : public StateTransition {
  FIELDS(StateTransition, transform)
 public:
  Maybe<Node> transform;

  void DoTransition(SelectionState state) override { Go(state, true); }
  void DoTransitionInstantly(SelectionState state) override { Go(state, false); }

 protected:
  Node& Target() const { return transform ? *transform : *node; }
  virtual void Go(SelectionState state, bool animated) = 0;

  Tween tween;
};

// As multiples of the size that the node has by itself
class TransformScaleTransition : public TransformTransition {
  FIELDS(TransformTransition, normalScale, highlightedScale, pressedScale, selectedScale, disabledScale)
 public:
  Vec2 normalScale{1, 1}, highlightedScale{1.1f, 1.1f}, pressedScale{0.9f, 0.9f}, selectedScale{1, 1},
      disabledScale{1, 1};

 protected:
  void Go(SelectionState state, bool animated) override;

 private:
  std::optional<Vec2> defaultScale;
};

class TransformLocalPositionTransition : public TransformTransition {
  FIELDS(TransformTransition, normalPosition, highlightedPosition, pressedPosition, selectedPosition, disabledPosition)
 public:
  Vec2 normalPosition, highlightedPosition, pressedPosition, selectedPosition, disabledPosition;

 protected:
  void Go(SelectionState state, bool animated) override;
};

class GameObjectVisibilityTransition : public StateTransition {
  FIELDS(StateTransition, targetGameObject, normalVisible, highlightedVisible, pressedVisible, selectedVisible,
         disabledVisible)
 public:
  Maybe<Node> targetGameObject;
  bool normalVisible = true, highlightedVisible = true, pressedVisible = true, selectedVisible = true,
       disabledVisible = false;

  void DoTransition(SelectionState state) override;
};

// --- Beside a CustomToggle, for whether it is on. Its onObjects and offObjects are shown only then, or only else.

class ToggleTransition : public Component, public IToggleTransition {
  FIELDS(Component)
};

// Another picture while it is on
class SpriteOverrideTransition : public ToggleTransition {
  FIELDS(ToggleTransition, targetGraphic, overrideSprite)
 public:
  Maybe<Image> targetGraphic;
  const Picture* overrideSprite = nullptr;

  void SetVisibility(bool visible, bool instantly) override;

 private:
  PictureOverride sprite;
};

// What fades in and out: one graphic, or all on a node
class GraphicVisibilityTransition : public ToggleTransition {
  FIELDS(ToggleTransition, targetGraphic)
 public:
  Maybe<Image> targetGraphic;

  void SetVisibility(bool visible, bool instantly) override;

 private:
  Tween tween;
};

class CanvasGroupVisibilityTransition : public ToggleTransition {
  FIELDS(ToggleTransition, targetCanvasGroup)
 public:
  Maybe<Node> targetCanvasGroup;

  void SetVisibility(bool visible, bool instantly) override;

 private:
  Tween tween;
};
