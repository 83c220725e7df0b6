#pragma once
// Somebody on a screen, alive: a player with skin and gear, a monster, a townsperson. The figure fits itself into the
// node and stands on its shadow; it is hidden when there is nobody to show. For pets see UIPetRenderer.h.
//
//   <UnitFigure name="Hero" size="400 480"/>         glow="false" leaves out the light under it
//
//   hero->Show(player);                              a TPlayer, as dressed
//   hero->Show(ResourceUnit::Get(bossID));           with a gear: Show(unit, &gearItem)
//   hero->Show(ResourceItem::Get(skinID));           the item's own figure, else that of its unit
//   hero->avatar->Play(1, "attack1");
#include "engine/figures/SkeletonPlayer.h"
#include "net/messages/Names.h"

struct ResourceItem;
struct ResourceUnit;

class UnitFigure : public Component {
  FIELDS(Component, avatar, goGround)
 public:
  Ref<SkeletonPlayer> avatar;

  // False when nobody is seen
  bool Show(const ResourceUnit* unit, const network::TItem* gear = nullptr);
  bool Show(const ResourceItem* item);
  bool Show(const network::TPlayer& player);
  void Poke();  // it reels once, and then stands as before

 private:
  bool ShowGround(bool on);

  Maybe<Node> goGround;
};

namespace Utility {

// The same for a bare <SkeletonPlayer> with a size. Its gear becomes its sibling, so give it a parent of its own.
bool SetUnitSkeletonUI(SkeletonPlayer& avatar, const ResourceUnit* unit, std::string_view animationName = "Idle",
                       const network::TItem* gear = nullptr);
bool SetUnitSkeletonUI(SkeletonPlayer& avatar, const ResourceItem* item, std::string_view animationName = "Idle");
// The unit's figure at rest, whatever it did before
bool Initialize(SkeletonPlayer& skeleton, const ResourceUnit* unit);

}  // namespace Utility
