#include "features/equipment/UpgradeRules.h"

#include "core/ItemIDs.h"
#include "data/Localizer.h"
#include "net/messages/items.pb.h"
#include "rules/EquipmentGrowth.h"
#include "shell/player/MyPlayer.h"

UpgradeOffer::UpgradeOffer(const network::TItem& item, const ResourceItem& row) {
  const int level = item.level(), cap = item.option().max_level() > 0 ? item.option().max_level() : row.maxLevel;
  state = level < cap                    ? UpgradeState::UPGRADE
          : level < row.extendedMaxLevel ? UpgradeState::EXTEND
                                         : UpgradeState::FULL;
  if (state == UpgradeState::UPGRADE) costs = GetLevelUpCosts(row, level);
  if (state == UpgradeState::EXTEND) costs = {GetExtensionCost(row, level)};
  wear = row.levelUpDurabilityPenalty.Get(level);
  lacksDurability = row.maxDurability > 0 && item.option().durability() < wear;

  booster = ResourceItem::Get(row.levelUpProbBonusItemID);
  base = row.levelUpProbPercent.Empty() ? 100 : row.levelUpProbPercent.Get(level);
  perBooster = row.levelUpProbBonusPercent.Get(level);
  top = row.levelUpProbMaxBonusPercent.Get(level) > 0 ? row.levelUpProbMaxBonusPercent.Get(level) : 100;
  if (!row.levelUpProbFailLimit.Empty()) {
    failuresLeft = Saturate<int>(double(row.levelUpProbFailLimit.Get(level)) - item.option().prob_failed_cnt());
  }
}

UpgradeBlock UpgradeOffer::WhyNot() const {
  if (state != UpgradeState::UPGRADE) return UpgradeBlock::MAX_LEVEL;
  auto lacking = std::ranges::find_if_not(costs, &ItemCost::IsEnough);
  if (lacking == costs.end()) return lacksDurability ? UpgradeBlock::NOT_ENOUGH_DURABILITY : UpgradeBlock::NONE;
  return lacking->dataID == ItemIDs::RUBY   ? UpgradeBlock::NOT_ENOUGH_CASH
         : lacking->dataID == ItemIDs::COIN ? UpgradeBlock::NOT_ENOUGH_GAME_MONEY
                                            : UpgradeBlock::NOT_ENOUGH_MATERIAL;
}

int UpgradeOffer::MostBoosters() const {
  if (!booster || state != UpgradeState::UPGRADE || IsCertain() || perBooster <= 0 || base >= top) return 0;
  double useful = std::ceil((top - base) / perBooster);
  return Saturate<int>(std::min(useful, double(MyPlayer::Get()->GetItemCount(booster->id))));
}

std::vector<ItemCost> GetLevelUpCosts(const ResourceItem& row, int level) {
  std::vector<ItemCost> costs{{ItemIDs::RUBY, row.levelUpCashPrice.Get(level)},
                              {ItemIDs::COIN, row.levelUpPrice.Get(level)}};
  if (int id = row.levelUpItemID.Get(level); id > 0) costs.emplace_back(id, row.levelUpCount.Get(level));
  if (int id = row.levelUpSubItemID.Get(level); id > 0) costs.emplace_back(id, row.levelUpSubCount.Get(level));
  std::erase_if(costs, [](const ItemCost& cost) { return cost.need < 1; });
  return costs;
}

ItemCost GetExtensionCost(const ResourceItem& row, int level) {
  int step = ExtensionStep(row, level);
  return {row.extendLevelItemID.Get(step), row.extendLevelCount.Get(step)};
}

std::string GetAlertKey(UpgradeBlock reason) { return "Popup_UpgradeEquipment_Alert_" + std::string(NameOf(reason)); }

UpgradeGuide GetUpgradeGuide(const ResourceItem* row) {
  if (row && row->type == ItemType::GEAR) {
    return {L("Popup_UpgradeEquipment_Detail_Gear"), Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Tab"),
            Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Text")};
  }
  std::string variant;
  if (row && row->world > 0) variant = "_WORLD" + std::to_string(row->world);
  if (row && (row->type == ItemType::PENDANT || row->type == ItemType::RING)) {
    variant = "_" + std::string(NameOf(row->type));
  }
  auto page = [&](const std::string& key) { return LRaw(key + variant, L(key)); };
  return {L("Popup_UpgradeEquipment_Detail"),
          {L("Popup_UpgradeEquipment_Detail_Tab1"), L("Popup_UpgradeEquipment_Detail_Tab2")},
          {page("Popup_UpgradeEquipment_Detail_Text1"), page("Popup_UpgradeEquipment_Detail_Text2")}};
}
