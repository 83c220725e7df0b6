#pragma once
// The genes of a pet, as a server sends them: three bytes of head, of which the second is the kind of creature, then
// one byte for each TomoPartType. Any bytes may be read through this, also too few.
//
//   PetGenes genes(pet.option().pet_option().genes());
//   if (genes.Kind()) int wings = genes.Of(TomoPartType::Wing);
#include <string>
#include <string_view>

#include "data/ResourceTomo.h"

class PetGenes {
 public:
  PetGenes() = default;
  explicit PetGenes(std::string_view record) : record(record) {}
  static PetGenes Make(TomoType kind, const std::vector<int>& parts);

  const ResourceTomo* Kind() const;                        // null when the tables have no such creature
  int Of(TomoPartType part) const { return At(part, 0); }  // which form, from 1 on; 0: it has no such part
  int ColorSetOf(TomoPartType part) const { return At(ResourceTomo::PartToColor(part), 1); }

  const std::string& Record() const { return record; }
  std::string OfParts() const;  // without the head, as its unit on the field has them
  bool operator==(const PetGenes&) const = default;

 private:
  int At(TomoPartType part, int otherwise) const;

  std::string record;
};
