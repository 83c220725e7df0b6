/*
 * Shows a pointer at a given position and hides it by fading its image, switching the node off
 * once the fade-out has ended.
 */
#include "engine/elements/Image.h"
#include "engine/figures/Particles.h"
#include "engine/frame/Tween.h"

// A pointer that a layout or a clip moves about by itself.
class GuideCursor : public Component {
  FIELDS(Component, image, rippleEffect)
  ACTIONS(Hide, PlayRippleEffect)
 public:
  void Show(Vec2 position) {
    node->SetActive(true);
    node->SetPosition(position);
    node->SetRotation(0);
    Fade(1);
  }
  void Hide() {
    Fade(0).Then([this] { node->SetActive(false); });
  }
  void PlayRippleEffect() { rippleEffect->Restart(); }

  void Created() override {
    node->SetScale(1);
    image->color = {};
    image->node->opacity = 0;
  }

 private:
  Tween Fade(float opacity) {
    // Two fades at once would both write the opacity, so the earlier one is stopped first.
    StopTweens(image->node);
    return FadeTo(image->node, opacity, 0.15f);
  }

  Ref<Image> image;
  Maybe<Particles> rippleEffect;
};
REGISTER(GuideCursor)
