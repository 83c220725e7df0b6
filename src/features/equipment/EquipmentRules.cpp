#include "features/equipment/EquipmentRules.h"

#include "core/Constants.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "features/inventory/InventoryRules.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/EquipmentGrowth.h"
#include "rules/GearStats.h"
#include "rules/Inheritance.h"
#include "shell/BadgeSource.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"

using network::TItem;

namespace {

int GradeOf(const TItem& item) { return GetData(item) ? GetData(item)->grade : 0; }

ItemList Only(ItemList items, const std::function<bool(const TItem&)>& holds) {
  std::erase_if(items, [&](const ItemPtr& item) { return !GetData(*item) || !holds(*item); });
  return items;
}

}  // namespace

// --- Wearing

const network::TUnitClothes& GetWornClothes() {
  auto unit = MyPlayerUnit::Get();
  return unit ? unit->TUnit().clothes() : MyPlayer::Get()->Player()->clothes();
}

const TItem* GetWornInSlotOf(const ResourceItem& row) {
  auto& worn = GetWornClothes().equipments();
  int slot = EquipSlot::GetSlot(int(row.type));
  if (slot < 0 || slot >= worn.size() || !GetData(worn[slot])) return nullptr;
  const ItemPtr& own = MyPlayer::Get()->GetItem(worn[slot].id());  // of which the field hears later
  return own && own->id() > 0 ? own.get() : &worn[slot];
}

namespace {

GearGains MyGains() {
  const Stats::Values& stats = MyPlayer::Get()->stats.rawData;
  WeaponsInHand weapons;
  for (const TItem& weapon : MyPlayer::Get()->Player()->game().equip_items()) {
    if (ResourceItem::Get(weapon.data_id())) weapons.push_back(&weapon);
  }
  return {{stats.begin(), stats.end()}, std::move(weapons)};
}

float GainOf(const TItem& piece, const GearGains& mine) {
  const ResourceItem* row = GetData(piece);
  const int slot = row ? EquipSlot::GetSlot(int(row->type)) : -1;
  if (slot < 0 || EquipSlot::IsSkinSlot(slot) || MyPlayer::Get()->stats.rawData[size_t(UnitStat::HP)] <= 0) return 0;
  if (IsWorn(piece) || !IsValid(piece)) return 0;
  return std::max(mine.Of(piece, GetWornInSlotOf(*row)), 0.0f);
}

}  // namespace

float GainOf(const TItem& piece) { return GainOf(piece, MyGains()); }

std::optional<int> FindBetterGear() {
  const GearGains mine = MyGains();
  std::optional<int> best;
  float most = 1;
  for (auto& [slot, piece] : MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)) {
    const float gain = GainOf(*piece, mine);
    if (best ? gain > most : gain >= most) best = slot, most = gain;
  }
  return best;
}

namespace {

bool HasBetterGear() { return FindBetterGear().has_value(); }

using enum GameEventType;
const BadgeSource betterGear("Inventory", {MY_PLAYER_ITEM_UPDATED, MY_UNIT_UPDATED, MY_STATS_UPDATED}, HasBetterGear);

}  // namespace

// --- Mending

ItemList GetRepairMaterials() {
  return Only(MyPlayer::Get()->GetItemsByType(ItemType::MATERIAL), [](const TItem& item) {
    return GetData(item)->addDurability > 0 || GetData(item)->addDurabilityPercent > 0;
  });
}

namespace {

// The large ones first, and none of which more than half would be lost.
Repair PlanRepair(const ItemPtr& piece, const ItemList& materials, std::map<int, int64_t>& left) {
  const ResourceItem& row = *GetData(*piece);
  Repair repair{piece, {}, piece->option().durability()};
  for (const ItemPtr& material : materials) {
    const int64_t each = RepairPerUnit(*GetData(*material), row), missing = row.maxDurability - repair.durability;
    const int64_t count = each > 0 ? std::min((missing + each / 2) / each, left[material->data_id()]) : 0;
    if (count < 1) continue;
    left[material->data_id()] -= count;
    repair.materials.emplace_back(material->data_id(), int(count));
    repair.durability = int(std::min<int64_t>(repair.durability + count * each, row.maxDurability));
  }
  return repair;
}

}  // namespace

std::vector<Repair> PlanRepairs() {
  ItemList worn, materials = GetRepairMaterials();
  for (const TItem& one : GetWornClothes().equipments()) {
    const ItemPtr& piece = MyPlayer::Get()->GetItem(one.id());
    if (piece && GetData(*piece) && GetData(*piece)->maxDurability > 0) worn.push_back(piece);
  }
  // By whole percents: equal ones would change places with each blow.
  std::ranges::stable_sort(worn, {}, [](const ItemPtr& piece) {
    return 100 * piece->option().durability() / GetData(*piece)->maxDurability;
  });
  std::ranges::stable_sort(materials, std::greater(), [&](const ItemPtr& material) {
    return worn.empty() ? 0 : RepairPerUnit(*GetData(*material), *GetData(*worn[0]));
  });
  std::map<int, int64_t> left;
  for (const ItemPtr& material : materials) left[material->data_id()] = GetItemCount(*material);
  std::vector<Repair> plan;
  for (const ItemPtr& piece : worn) {
    if (Repair repair = PlanRepair(piece, materials, left); !repair.materials.empty()) plan.push_back(repair);
  }
  return plan;
}

// --- Taking apart

Yield GetDecomposeYield(const ItemList& items) {
  Yield yield;
  auto add = [&](const AddItem& line) {
    auto sum = std::ranges::find(yield, int(line.id), &Yield::value_type::first);
    if (sum == yield.end()) sum = yield.emplace(sum, line.id, 0);
    sum->second += line.count;
  };
  for (const ItemPtr& item : items) {
    const ResourceItem* row = GetData(*item);
    if (!row) continue;
    if (const AddItemGroup* remains = GetDecomposeAddItemGroup(*item)) {
      std::ranges::for_each(remains->addItems.Values(), add);
    }
    const ResourceItem* pools = ResourceItem::Get(row->parentOption);
    int prefixID = item->has_option() ? item->option().weapon_prefix_option_id() : -1;
    const WeaponOptionGroup* prefix = pools ? pools->weaponPrefixOptionGroups.Find(prefixID) : nullptr;
    if (const AddItem* line = prefix ? prefix->decomposeAddItems.GetSafe(0) : nullptr) add(*line);
  }
  return yield;
}

ItemList PickForDecomposition(DecomposeType type, int maxGrade) {
  const MyPlayer& me = *MyPlayer::Get();
  ItemList items = type == DecomposeType::TAMA ? me.GetItemsByTag(Tag::TAMA) : ItemList();
  if (type == DecomposeType::EQUIPMENT)
    std::ranges::copy(me.GetItemsByInventory(InventoryType::EQUIPMENT) | std::views::values, std::back_inserter(items));
  return Only(items, [&](const TItem& item) {
    return GetItemCount(item) > 0 && GradeOf(item) <= maxGrade && !IsTamaRegistered(item) && MayDecompose(item);
  });
}

int GetHighestGrade(DecomposeType type) {
  const ResourceManager& tables = ResourceManager::Get();
  int top = 1;
  for (const ResourceItem* row : type == DecomposeType::TAMA ? tables.GetItemsByTag(Tag::TAMA)
                                                             : tables.GetItemsByInventory(InventoryType::EQUIPMENT)) {
    if (row->visible) top = std::max(top, row->grade);
  }
  return top;
}

std::string GetDecomposeQuestion(const ItemList& items) {
  constexpr int preciousGrade = 7;
  int top = 0;
  for (const ItemPtr& item : items) top = std::max(top, GradeOf(*item));
  std::string text = L("Popup_DecomposeEquipment_DecomposeConfirm", items.size());
  if (top >= preciousGrade)
    text += "\n" + L("Popup_DecomposeEquipment_DecomposeAlert", Utility::ToGradeText(top, false));
  if (std::ranges::any_of(items, [](const ItemPtr& item) { return IsOrbRegistered(*item); })) {
    text += "\n" + L("Popup_DecomposeEquipment_DecomposeAlert_Orb");
  }
  return text;
}

// --- Handing down

ItemList GetInheritSources(const TItem& target) {
  ItemList sources = Only(MyPlayer::Get()->GetItemsByType(ItemType::GEAR),
                          [&](const TItem& item) { return item.count() > 0 && CanHandDownTo(item, target); });
  std::ranges::stable_sort(sources, std::greater(),
                           [](const ItemPtr& item) { return std::pair(GetData(*item)->quality, item->level()); });
  return sources;
}

// --- Tamas

const TItem* GetRegisteredTama(const TItem& equipment) {
  for (const TItem& tama : equipment.option().tamas()) {
    if (tama.id() > 0) return &tama;
  }
  return nullptr;
}

ItemList GetTamaCandidates(const TItem& equipment, int grade) {
  const MyPlayer& me = *MyPlayer::Get();
  return Only(me.GetItemsByTag(Tag::TAMA), [&](const TItem& tama) {
    bool isInThis = std::ranges::count(equipment.option().tamas(), tama.id(), &TItem::id) > 0;
    bool isFree = GetItemCount(tama) > 0 && !me.IsRegistered(tama.id());
    return (grade == 0 || GradeOf(tama) == grade) && tama.level() >= GetMaxLevel(tama) && (isInThis || isFree);
  });
}

std::vector<TamaLine> GetTamaLines(const TItem& tama, bool withNextOption) {
  const ResourceItem* row = GetData(tama);
  if (!row) return {};
  const int level = GetOptionLevel(tama);
  const bool isAtMost = level >= GetMainOptionMaxLevel(*row);
  const DescGroup* plain = GetDescGroupByKey(*row, isAtMost ? "MaxLevel" : "");
  const DescGroup* shown = withNextOption && !isAtMost ? GetDescGroupByKey(*row, "WithNextOption") : plain;
  const float mainChance = row->mainOptionLevelUpProbPercent.Get(tama.option().main_option_level());
  std::vector<TamaLine> lines{{level, mainChance, plain ? plain->name : "", shown ? shown->GetDesc(level) : ""}};

  auto format = [](const char* key) { return GameData::Get().GetString(key, ""); };
  const OptionPairs subOptions = ToSubOptionStatsWithNextOption(tama);
  for (auto& pair : subOptions) {
    const OptionData& now = pair.first;
    std::string text = now.appliedLevel >= now.maxLevel ? ToString(now, format("TamaSubOptionFormat_MaxLevel"))
                       : withNextOption ? ToStringWithNextOption(pair, format("TamaSubOptionFormat_WithNextOption"))
                                        : ToString(now, format("TamaSubOptionFormat"));
    lines.push_back({now.appliedLevel, (100 - mainChance) / float(subOptions.size()),
                     L("Popup_Inventory_Equipment_Tama_SubOption", lines.size()), text});
  }
  return lines;
}

int FindSmeltedLine(const TItem& before, const TItem& after) {
  auto &old = before.option().weapon_options(), &now = after.option().weapon_options();
  for (int i = 0; i < std::min(old.size(), now.size()); i++) {
    if (old[i].level() != now[i].level()) return i + 1;
  }
  return 0;
}
