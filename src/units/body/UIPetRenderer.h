#pragma once
// A pet on a screen, alive, at the size and place that its unit asks for; one with the tag NFT as its genes make it.
//
//   <PetFigure name="Pet" size="400"/>
//
//   pet->Initialize(item.get());                    an owned one; none, or one with the id 0, shows nothing
//   pet->Initialize(ResourceItem::Get(dataID));     a kind
//
// Where its layout has an Icon, as in cells and on buttons, that stands for all but owned pets with genes.
#include "engine/elements/Image.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/frame/Routine.h"
#include "net/messages/Names.h"
#include "rules/PetGenes.h"

struct ResourceItem;
struct ResourceUnit;

class UIPetRenderer : public Component {
  FIELDS(Component, skeletonGraphic, rtRoot, imgIcon, goGround, freeze)
 public:
  Ref<SkeletonPlayer> skeletonGraphic;
  bool freeze = false;  // for lists: it stands still two seconds after it was shown or the screen changed its size

  void Initialize(const network::TItem* pet);
  void Initialize(const ResourceItem* kind) { Show(kind, nullptr); }
  void Refresh();  // lets a frozen one move again for that long
  void Activated() override { Refresh(); }

 private:
  void Show(const ResourceItem* kind, const network::TItem* pet);
  void Place(const ResourceUnit& unit);
  Routine Settle();

  Maybe<Node> rtRoot;  // is scaled and placed
  Maybe<Image> imgIcon;
  Maybe<Node> goGround;
  std::optional<Vec2> initScale, initAnchoredPosition;
  std::optional<std::pair<int, PetGenes>> shown;  // the unit's id, its genes
  RoutineHandle settling;
};
