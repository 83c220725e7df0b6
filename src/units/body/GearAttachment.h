#pragma once
// The gear that a figure carries, on the field or on a screen: the item's picture goes with the part "Weapon", behind
// the figure, and glows from a level on. Its file is content/units/Gear.xml.
#include "data/ResourceItem.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "net/messages/Names.h"

class GearAttachment : public BoneFollower {
  FIELDS(BoneFollower, gearRenderer, effPrefabs)
 public:
  // How a type of gear glows: one template for each level from its first on. The last one is for all higher ones.
  struct EffectPrefabs {
    RECORD(gearType, effArray)
    GearType gearType = GearType::UNKNOWN;
    std::vector<std::string> effArray;
  };

  Maybe<Sprite> gearRenderer;
  std::vector<EffectPrefabs> effPrefabs;

  static bool CanCarry(const SkeletonPlayer& figure);
  // Moves beside the figure. It is hidden without a gear that the tables know, or a figure that can carry one.
  void Initialize(const network::TItem* gear, SkeletonPlayer* carrier);

  void Follow() override;

 private:
  void ShowPicture(const ResourceItem& resGear);
  void SetEffect(const ResourceItem& resGear, int level);
  const Node* EffectOf(const ResourceItem& resGear, int level) const;  // its template; null: none
};
