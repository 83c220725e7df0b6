/*
 * Mirrors a world sprite in an Image. Init needs both to be set and switches the sprite off;
 * LateUpdate then copies its picture, colour and placement for as long as it stays off.
 */
#include "ui/offered/UISpriteRenderer.h"

#include "engine/stage/Stage.h"

REGISTER(UISpriteRenderer)

void UISpriteRenderer::Init() {
  spriteRenderer->SetEnabled(false);
  SetEnabled(true);
  UpdateMesh();
}

void UISpriteRenderer::UpdateMesh() {
  image->SetEnabled(image->picture);
  if (!image->picture) return;
  node->SetSize(image->picture->size);
  node->SetPivot(image->picture->pivot);
}

void UISpriteRenderer::LateUpdate() {
  if (!spriteRenderer || spriteRenderer->IsEnabled()) return;
  if (image->picture != spriteRenderer->picture) {
    image->SetPicture(spriteRenderer->picture);
    UpdateMesh();
  }
  image->color = spriteRenderer->color;
  const Node& shown = *spriteRenderer->node;
  node->SetGlobalPosition(ToCanvas(shown.GlobalPosition()));
  float rotation = 0;
  // The rotations of all ancestors are added up, because this node doesn't hang below them: 30
  // within a parent at 10 gives 40.
  for (const Node* one = &shown; one; one = one->Parent()) rotation += one->Rotation();
  node->SetRotation(rotation);
  // Of the ancestors' scales only the direct parent's counts, and only if that is a Sprite too.
  const bool isPart = shown.Parent() && shown.Parent()->Get<Sprite>();
  const Vec2 around = isPart ? shown.Parent()->Scale() : Vec2{1, 1};
  // The difference of two points cancels the view's offset and leaves its zoom.
  const float zoom = (ToCanvas({1, 0}) - ToCanvas({0, 0})).x / CanvasUnitsPerWorldUnit;
  node->SetScale({shown.Scale().x * around.x * zoom, shown.Scale().y * around.y * zoom});
}
