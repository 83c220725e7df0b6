/*
 * Answers what the upgrade screens may offer for a piece: whether it can gain a level or a higher
 * cap, how many boosters help, and which guide text to show. CanUpgrade() builds on CanExtend(),
 * so both share the checks on level cap, durability and price, and the first refusal found is the
 * one reported.
 */
#include "features/equipment/UpgradeRules.h"

#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/LevelUp.h"
#include "shell/player/MyPlayer.h"

Verdict CanUpgrade(const network::TItem& item) {
  if (Verdict canExtend = CanExtend(item); !canExtend) return canExtend;
  if (NextStepOf(item) == NextStep::LEVEL) return {};
  return {StatusCode::CANNOT_DO_NOW, "Popup_EquipmentInfo_NeedExtend"};
}

Verdict CanExtend(const network::TItem& item) {
  const ResourceItem& row = *GetData(item);
  if (row.extendedMaxLevel > 0 && item.level() >= row.extendedMaxLevel)
    return {StatusCode::CANNOT_DO_NOW, "Popup_UpgradeEquipment_Alert_MAX_LEVEL"};
  // Durability equal to the penalty still passes: with a penalty of 5, a piece at 5 goes on and
  // one at 4 is refused.
  if (item.option().durability() < row.levelUpDurabilityPenalty.Get(item.level()))
    return {StatusCode::CANNOT_DO_NOW, "Popup_UpgradeEquipment_Alert_NOT_ENOUGH_DURABILITY"};
  return MayAfford(*MyPlayer::Get(), NextBill(item));
}

int MostBoosters(const network::TItem& item) {
  const ResourceItem& row = *GetData(item);
  if (!row.levelUpProbFailLimit.Empty() && NextStepOf(item) != NextStep::LEVEL) return 0;
  const int64_t owned = MyPlayer::Get()->GetItemCount(row.levelUpProbBonusItemID);
  // The minimum is taken in 64 bits, so a huge stock is cut down before it narrows to int.
  return int(std::min<int64_t>(LevelUpChance(item).MostBoosters(), owned));
}

UpgradeGuide GetUpgradeGuide(const ResourceItem* row) {
  if (row && row->type == ItemType::GEAR) {
    return {L("Popup_UpgradeEquipment_Detail_Gear"), Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Tab"),
            Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Text")};
  }
  std::string variant;
  if (row && row->world > 0) variant = "_WORLD" + std::to_string(row->world);
  // For a pendant or ring this replaces the world suffix set above; another type in world 3 keeps
  // "_WORLD3".
  if (row && (row->type == ItemType::PENDANT || row->type == ItemType::RING))
    variant = "_" + std::string(NameOf(row->type));
  auto page = [&](const std::string& key) { return LRaw(key + variant, L(key)); };
  return {L("Popup_UpgradeEquipment_Detail"),
          {L("Popup_UpgradeEquipment_Detail_Tab1"), L("Popup_UpgradeEquipment_Detail_Tab2")},
          {page("Popup_UpgradeEquipment_Detail_Text1"), page("Popup_UpgradeEquipment_Detail_Text2")}};
}
