/*
 * Compares the cost of an action with what the player holds, entry by entry.
 */
#include "items/Materials.h"

#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

int Utility::MaterialInfo::DataID() const { return resMaterial ? resMaterial->id : 0; }

bool Utility::MaterialInfo::HasEnoughMaterial() const {
  return resMaterial && MyPlayer::Get()->GetItemCount(resMaterial->id) >= requiredCount;
}

bool Utility::HasEnoughMaterials(std::span<const MaterialInfo> infos) {
  // An empty list counts as enough, so an action without costs is open.
  return std::ranges::all_of(infos, &MaterialInfo::HasEnoughMaterial);
}
