#include "units/body/UIPetRenderer.h"

#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Routine.h"
#include "engine/stage/Stage.h"
#include "net/messages/items.pb.h"
#include "units/body/SkeletonSlotUtility.h"
#include "units/body/UnitFigure.h"

REGISTER(UIPetRenderer)

void UIPetRenderer::Initialize(const network::TItem* pet) {
  Show(pet && pet->id() > 0 ? ResourceItem::Get(pet->data_id()) : nullptr, pet);
}

void UIPetRenderer::Show(const ResourceItem* kind, const network::TItem* pet) {
  bool hasGenes = kind && pet && kind->ContainsTag(Tag::NFT);
  const ResourceUnit* unit = kind && (hasGenes || !imgIcon) ? kind->Unit() : nullptr;
  PetGenes genes(hasGenes ? pet->option().pet_option().genes() : "");
  std::pair wanted(unit ? unit->id : 0, genes);
  if (std::exchange(shown, wanted) != wanted && Utility::SetUnitSkeletonUI(*skeletonGraphic, unit)) {
    auto* slots = unit->prefab.Get()->GetInChildren<SkeletonSlotUtility>();
    if (slots && hasGenes) slots->ApplyGenes(genes, *skeletonGraphic);
    if (rtRoot) Place(*unit);
    Refresh();
  }
  bool isAlive = skeletonGraphic->node->IsActiveSelf();
  goGround->SetActive(isAlive);
  imgIcon->SetPicture(kind && !isAlive ? kind->sprite.Get() : nullptr);
}

void UIPetRenderer::Place(const ResourceUnit& unit) {
  if (!initScale) initScale = rtRoot->Scale(), initAnchoredPosition = rtRoot->Position();
  rtRoot->SetScale((unit.uiScale ? Vec2{*unit.uiScale, *unit.uiScale} : *initScale) * unit.uiScaleFactor);
  rtRoot->SetPosition(unit.uiPosition.value_or(*initAnchoredPosition) + unit.uiPositionOffset);
}

void UIPetRenderer::Refresh() {
  settling.Stop();
  if (freeze) settling = Run(Settle());
}

Routine UIPetRenderer::Settle() {
  while (true) {
    Vec2 screen = TheScreen().pixels;
    skeletonGraphic->speed = 1;
    co_await Seconds(2);
    skeletonGraphic->speed = 0;
    co_await Until([screen] { return TheScreen().pixels != screen; });
  }
}
