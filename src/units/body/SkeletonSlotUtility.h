#pragma once
// On the body of a pet that is put together from genes: which pictures and colours they choose. content/units/Rozoz.xml
// is one. Slot 2 of the tail is the figure's part "TailSlot2", and form 3 of it the skin "TailAttachment3_2".
// Screens show such a pet with a UIPetRenderer.
#include "rules/PetGenes.h"
#include "units/body/UnitSkin.h"

class SkeletonSlotUtility : public Component, public GeneHolder {
  FIELDS(Component, parts, genes)
 public:
  struct SkeletonColorSet {
    RECORD(colors)
    std::vector<Color> colors;
  };
  struct SkeletonPart {
    RECORD(slot, size, colorOffset, colorSets)
    TomoPartType slot = TomoPartType::Unknown;
    int size = 1;                             // how many slots, counted from 1
    std::vector<int> colorOffset;             // by slot: which colour of the set it takes
    std::vector<SkeletonColorSet> colorSets;  // by the colour gene; one that is not there counts as 1
  };

  struct SlotLook {
    std::string slot;
    const Picture* picture;  // null: nothing is drawn there
    Color color;
  };
  // Genes of an unknown creature give the look that SetGenes has asked for, or else that of the file.
  std::vector<SlotLook> LooksOf(const PetGenes& petGenes, const Skeleton& body) const;
  void ApplyGenes(const PetGenes& petGenes, SkeletonPlayer& figure) const;  // to any figure with this body
  void SetGenes(std::string_view ofParts) override;

 private:
  std::vector<SkeletonPart> parts;
  std::vector<int> genes, ofUnit;  // of the parts alone: those of the file, and of whose body it is
};
