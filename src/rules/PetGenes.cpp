/*
 * Packs the genes of a pet into a string of bytes and reads them back, with the size checked
 * before a byte is read.
 */
#include "rules/PetGenes.h"

constexpr size_t kindPlace = 1, headSize = 3;

PetGenes PetGenes::Make(TomoType kind, const std::vector<int>& parts) {
  std::string record(headSize, 0);
  record[kindPlace] = char(kind);
  for (int gene : parts) record += char(gene);
  return PetGenes(record);
}

const ResourceTomo* PetGenes::Kind() const {
  return record.size() > kindPlace ? ResourceTomo::Get(TomoType(uint8_t(record[kindPlace]))) : nullptr;
}

std::string PetGenes::OfParts() const { return record.size() > headSize ? record.substr(headSize) : ""; }

int PetGenes::At(TomoPartType part, int otherwise) const {
  if (int(part) < 0 || headSize + size_t(part) >= record.size()) return otherwise;
  // Through uint8_t, since a form of 200 would come out negative where char is signed.
  return uint8_t(record[headSize + size_t(part)]);
}
