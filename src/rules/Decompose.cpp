/*
 * Looks for a reason to keep an item, and the first one found is the answer: it sits in another
 * item, is worn, is locked, or belongs to a duel preset. The last check stands alone as
 * IsFreeForOthers, for uses where the other reasons don't matter.
 */
#include "rules/Decompose.h"

#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/Owner.h"

Verdict IsFreeForOthers(const Owner& owner, const network::TItem& item) {
  for (auto& preset : owner.PlayerRecord().private_().rank_honor_presets()) {
    // Presets hold the ids of single items, so another item of the same kind stays free.
    if (std::ranges::count(preset.clothes_item_ids(), item.id()) > 0)
      return {StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_CLOTHES};
  }
  return {};
}

Verdict MayDecompose(const Owner& owner, const network::TItem& item, bool isSet, bool isLocked) {
  if (isSet) return {StatusCode::FAILED_EQUIPPED, "Popup_EquipmentInfo_DecomposeTamaAlert"};
  const network::TPlayer& player = owner.PlayerRecord();
  if (std::ranges::count(player.clothes().equipments(), item.id(), &network::TItem::id) > 0)
    return {StatusCode::FAILED_EQUIPPED, "Popup_EquipmentInfo_DecomposeAlert"};
  if (isLocked) return {StatusCode::FORBIDDEN, "Popup_EquipmentInfo_DecomposeLockedAlert"};
  return IsFreeForOthers(owner, item);
}
