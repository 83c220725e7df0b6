// What is worn wears in fights, and is mended with materials.
#include "data/GameData.h"
#include "net/messages/items/growth.pb.h"
#include "rules/Dice.h"
#include "rules/EquipmentGrowth.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"

using network::TItem;

static void WearOut(Account& account, const Deed&) {
  const float percent = GameData::Get().GetFloat("DurabilityWearPercent", 0);
  for (const TItem& worn : account.Player().clothes().equipments()) {
    TItem* item = worn.id() > 0 ? account.FindItem(worn.id()) : nullptr;
    if (!item || item->option().durability() < 1 || !Dice::Chance(percent)) continue;
    item->mutable_option()->set_durability(item->option().durability() - 1);
  }
}

static network::RepairItem::Result Repair(WorldPlayer& player, const network::RepairItem& request) {
  TItem& item = OwnedPiece(player.Me(), request.item_id());
  const ResourceItem& row = RowOf(item.data_id());
  int64_t durability = item.option().durability();
  if (durability >= row.maxDurability)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_EquipmentInfo_AlreadyMaxDurability"};
  if (request.selected_material_items().empty()) throw Refusal{StatusCode::NOT_ENOUGH_ITEM};
  for (const TItem& material : request.selected_material_items()) {
    const int64_t perUnit = RepairPerUnit(RowOf(material.data_id()), row);
    if (perUnit < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
    const int64_t missing = row.maxDurability - durability, needed = (missing + perUnit - 1) / perUnit;
    if (needed < 1) break;  // the rest stays the player's
    const int64_t taken = std::min<int64_t>(material.count(), needed);
    Pay(player.Me(), material.data_id(), taken);
    durability = std::min<int64_t>(durability + perUnit * taken, row.maxDurability);
  }
  item.mutable_option()->set_durability(int(durability));
  return {};
}

const DeedListeners listeners{{Tag::ACH_DEFEAT_MONSTER, WearOut}};
const Handlers handlers{Repair};
