#pragma once
// What an action uses up, and whether the player has it. Currencies are materials too.
//
//   std::vector<Utility::MaterialInfo> costs{{ResourceItem::Get(ItemIDs::COIN), 500}, {stone, 3}};
//   btUpgrade->GetInteractor().Update(Utility::HasEnoughMaterials(costs), "NotEnoughMaterial").Apply();
//   costRow->Show(costs);                                   see cells/Cell_Cost.h
#include <cstdint>
#include <span>

struct ResourceItem;

namespace Utility {

struct MaterialInfo {
  const ResourceItem* resMaterial = nullptr;  // nobody has enough of what the tables lack
  int64_t requiredCount = 0;

  int DataID() const;  // 0 without a row
  bool HasEnoughMaterial() const;
};

bool HasEnoughMaterials(std::span<const MaterialInfo> infos);

}  // namespace Utility
