#include "units/body/SkeletonSlotUtility.h"

#include <fmt/format.h>

#include "core/Collections.h"

REGISTER(SkeletonSlotUtility)

static const Picture* FindAttachment(const Skeleton& body, std::string_view slot, std::string_view name) {
  const Skeleton::Skin* skin = body.FindSkin(name);
  if (!skin) return nullptr;
  for (auto [part, picture] : skin->pictures) {
    if (int(part) == body.FindPart(slot)) return picture;
  }
  return nullptr;
}

static Color ColorOf(const SkeletonSlotUtility::SkeletonPart& part, int slot, int set) {
  auto* colors = Utility::TryGet(part.colorSets, set);
  if (!colors) colors = Utility::TryGet(part.colorSets, 1);
  return colors ? Utility::GetSafe(colors->colors, Utility::GetSafe(part.colorOffset, slot), Color()) : Color();
}

auto SkeletonSlotUtility::LooksOf(const PetGenes& petGenes, const Skeleton& body) const -> std::vector<SlotLook> {
  std::vector<SlotLook> looks;
  const PetGenes shown =
      petGenes.Kind() ? petGenes : PetGenes::Make(TomoType::UNKNOWN, ofUnit.empty() ? genes : ofUnit);
  for (const SkeletonPart& part : parts) {
    int gene = shown.Of(part.slot);
    for (int i = 1; i <= part.size; i++) {
      std::string slot = fmt::format("{}Slot{}", NameOf(part.slot), i);
      std::string attachment = fmt::format("{}Attachment{}_{}", NameOf(part.slot), gene, i);
      Color color = ColorOf(part, i, shown.ColorSetOf(part.slot));
      looks.push_back({slot, gene > 0 && color.a > 0 ? FindAttachment(body, slot, attachment) : nullptr, color});
    }
  }
  return looks;
}

void SkeletonSlotUtility::ApplyGenes(const PetGenes& petGenes, SkeletonPlayer& figure) const {
  if (!figure.Data()) return;
  for (auto& [slot, picture, color] : LooksOf(petGenes, *figure.Data())) {
    figure.SetPicture(slot, picture);
    figure.SetPartColor(slot, color);
  }
}

void SkeletonSlotUtility::SetGenes(std::string_view ofParts) {
  ofUnit.assign(ofParts.begin(), ofParts.end());
  for (SkeletonPlayer* figure : node->AllInChildren<SkeletonPlayer>()) ApplyGenes({}, *figure);
}
