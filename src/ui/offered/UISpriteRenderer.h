#pragma once
#include "engine/elements/Image.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"

// Shows a sprite of the world among the controls, over the place where it stands.
class UISpriteRenderer : public Component {
  FIELDS(Component, spriteRenderer, image)
 public:
  Maybe<Sprite> spriteRenderer;
  Maybe<Image> image;  // that shows it

  void Init();        // from now on; the sprite itself isn't drawn any more
  void UpdateMesh();  // makes the node as large as the picture

  void LateUpdate() override;
};
