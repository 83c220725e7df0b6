#include "features/equipment/UpgradeRules.h"

#include "data/Localizer.h"
#include "net/messages/items.pb.h"
#include "rules/LevelUp.h"
#include "shell/player/MyPlayer.h"

int MostBoosters(const network::TItem& item) {
  if (NextStepOf(item) != NextStep::LEVEL) return 0;
  const int64_t owned = MyPlayer::Get()->GetItemCount(GetData(item)->levelUpProbBonusItemID);
  return int(std::min<int64_t>(LevelUpChance(item).MostBoosters(), owned));
}

UpgradeGuide GetUpgradeGuide(const ResourceItem* row) {
  if (row && row->type == ItemType::GEAR) {
    return {L("Popup_UpgradeEquipment_Detail_Gear"), Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Tab"),
            Localizer::Get().GetList("Popup_UpgradeEquipment_Detail_Gear_Text")};
  }
  std::string variant;
  if (row && row->world > 0) variant = "_WORLD" + std::to_string(row->world);
  if (row && row->maxDurability <= 0) variant = "_PENDANT";  // trinkets are told of alike
  auto page = [&](const std::string& key) { return LRaw(key + variant, L(key)); };
  return {L("Popup_UpgradeEquipment_Detail"),
          {L("Popup_UpgradeEquipment_Detail_Tab1"), L("Popup_UpgradeEquipment_Detail_Tab2")},
          {page("Popup_UpgradeEquipment_Detail_Text1"), page("Popup_UpgradeEquipment_Detail_Text2")}};
}
