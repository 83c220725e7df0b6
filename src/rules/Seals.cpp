/*
 * Decides whether a seal may go into a node of the realm tree and what it costs. MaySetSeal asks
 * for fit, ownership and price in this order, and the first refusal is the one told.
 */
#include "rules/Seals.h"

#include <algorithm>

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Items.h"
#include "rules/Owner.h"

bool Fits(const ResourceItem& seal, const ResourceItem& node) {
  return node.type == ItemType::NODE &&
         std::ranges::any_of(node.targetItemID.Entries(), [&](auto& entry) { return entry.second == seal.id; });
}

Bill SealBill(const ResourceItem& node) {
  return {{node.sealRegisterItemID, node.sealRegisterCount}, {ItemIDs::RUBY, node.sealRegisterCashPrice}};
}

Verdict MaySetSeal(const Owner& owner, const ResourceItem& seal, const ResourceItem& node) {
  if (!Fits(seal, node)) return {StatusCode::CANNOT_DO_NOW, "Refusal_SealUnfit"};
  const network::TItem* own = owner.ItemRecord(node.id);
  if (!own || GetItemCount(*own) < 1) return {StatusCode::CANNOT_DO_NOW, "Popup_RealmNode_HasUnregisteredChildNode"};
  // A node that has a seal already takes another one without SealBill being asked.
  if (RegisteredSeal(*own) != 0) return {};
  const Verdict money = MayPay(owner, SealBill(node));
  // Lack of rubies keeps the words of MayPay; other refusals keep only their status.
  return money || money.status == StatusCode::NOT_ENOUGH_CASH_MONEY
             ? money
             : Verdict{money.status, "Popup_RealmNode_Seal_Disabled_NotEnoughLevelPoint"};
}
