#include "units/body/GearAttachment.h"

#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/messages/items.pb.h"

REGISTER(GearAttachment)

constexpr const char* gearPart = "Weapon";

bool GearAttachment::CanCarry(const SkeletonPlayer& figure) {
  return figure.Data() && figure.Data()->FindPart(gearPart) >= 0;
}

void GearAttachment::Initialize(const network::TItem* gear, SkeletonPlayer* carrier) {
  const ResourceItem* resGear = gear ? ResourceItem::Get(gear->data_id()) : nullptr;
  node->SetActive(resGear && carrier && CanCarry(*carrier));
  if (!node->IsActiveSelf()) return;
  figure = carrier;
  part = gearPart;
  node->SetParent(carrier->node->Parent());
  node->SetSiblingIndex(-1);  // out of the way, so that the figure's place in the line is known
  node->SetSiblingIndex(carrier->node->SiblingIndex());
  ShowPicture(*resGear);
  SetEffect(*resGear, gear->level());
}

void GearAttachment::ShowPicture(const ResourceItem& resGear) {
  constexpr float usualScale = 0.35f;
  const Picture* picture = gearRenderer->picture = resGear.sprite.Get();
  Node& place = *gearRenderer->node;
  place.SetSize(picture ? picture->size * (usualScale * resGear.gearSpineScale / CanvasUnitsPerWorldUnit) : Vec2());
  place.SetPivot(resGear.gearSpineOffset);
  place.SetRotation(resGear.gearSpineRotation);
}

void GearAttachment::SetEffect(const ResourceItem& resGear, int level) {
  gearRenderer->node->DestroyChildren();
  const Node* effect = EffectOf(resGear, level);
  if (!effect) return;
  for (Sprite* copy : effect->Clone(gearRenderer->node)->AllInChildren<Sprite>()) copy->picture = gearRenderer->picture;
}

const Node* GearAttachment::EffectOf(const ResourceItem& resGear, int level) const {
  if (level < resGear.gearEffectLevel) return nullptr;
  if (const Node* own = (IsOnCanvas(*node) ? resGear.uiPrefab : resGear.effectPrefab).Get()) return own;
  auto found = std::ranges::find(effPrefabs, resGear.gearType, &EffectPrefabs::gearType);
  if (found == effPrefabs.end() || found->effArray.empty()) return nullptr;
  return FindTemplate(found->effArray[std::min(size_t(level - resGear.gearEffectLevel), found->effArray.size() - 1)]);
}

// It is as large as the figure, and whatever colours or hides that does the same to it.
void GearAttachment::Follow() {
  std::optional<Matrix> place = figure ? figure->PlaceOf(part) : std::nullopt;
  if (!place) return;
  Matrix inParent = figure->node->LocalMatrix() * *place;
  node->SetScale({inParent.right.Length(), inParent.up.Length()});
  BoneFollower::Follow();
  node->opacity = figure->node->opacity * figure->color.a;
  gearRenderer->color = figure->color.WithAlpha(1);
  gearRenderer->dark = figure->dark;
  gearRenderer->grey = figure->grey;
}
