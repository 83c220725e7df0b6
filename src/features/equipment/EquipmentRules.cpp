/*
 * Answers questions about the player's equipment and tamas from their records and the data tables:
 * what is worn, what can mend, be taken apart or be handed down, and how a tama's options stand.
 * Most lists are made the same way, by fetching items from MyPlayer and passing them through Only,
 * which also drops items without a table row. The functions change no item. GetTamaLines and
 * FindSmeltedLine belong together, since the number that the second returns is a position in the
 * list of the first.
 */
#include "features/equipment/EquipmentRules.h"

#include "core/Constants.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "features/inventory/InventoryRules.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/EquipmentGrowth.h"
#include "rules/Inheritance.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"

using network::TItem;

// An item without a table row counts as grade 0, below the grades that the callers compare with.
static int GradeOf(const TItem& item) { return GetData(item) ? GetData(item)->grade : 0; }

// The row is tested before `holds` is called, so the conditions passed in may use GetData without
// checking for null. The list is a copy, and the order of what remains is kept.
static ItemList Only(ItemList items, const std::function<bool(const TItem&)>& holds) {
  std::erase_if(items, [&](const ItemPtr& item) { return !GetData(*item) || !holds(*item); });
  return items;
}

// --- Wearing

const network::TUnitClothes& GetWornClothes() {
  // The unit in the field goes first; the player's own record serves while there is no unit.
  auto unit = MyPlayerUnit::Get();
  return unit ? unit->TUnit().clothes() : MyPlayer::Get()->TPlayer()->clothes();
}

const TItem* GetWornInSlotOf(const ResourceItem& row) {
  auto& worn = GetWornClothes().equipments();
  // A type without a slot gives a negative number, which is caught below together with slots
  // beyond the list.
  int slot = EquipSlot::GetSlot(int(row.type));
  if (slot < 0 || slot >= worn.size() || !GetData(worn[slot])) return nullptr;
  // The player's own record is preferred to the copy in the worn clothes, which may lag behind.
  // The caller gets a plain pointer into one of the two and does not own it.
  const ItemPtr& own = MyPlayer::Get()->GetItem(worn[slot].id());  // of which the field hears later
  return own && own->id() > 0 ? own.get() : &worn[slot];
}

// --- Mending

ItemList GetRepairMaterials() {
  return Only(MyPlayer::Get()->GetItemsByType(ItemType::MATERIAL), [](const TItem& item) {
    return GetData(item)->addDurability > 0 || GetData(item)->addDurabilityPercent > 0;
  });
}

// --- Taking apart

ItemAmounts GetDecomposeYield(const ItemList& items) {
  // Amounts are summed by item id: two pieces that leave 10 and 5 of the same material give one
  // entry of 15.
  ItemAmounts yield;
  auto add = [&](const AddItem& line) { yield.Of(line.id) += line.count; };
  for (const ItemPtr& item : items) {
    const ResourceItem* row = GetData(*item);
    if (!row) continue;
    if (const AddItemGroup* remains = GetDecomposeAddItemGroup(*item)) {
      std::ranges::for_each(remains->addItems.Values(), add);
    }
    // The prefix groups are not on the item's own row but on the row that parentOption names.
    // Where the prefix is found, the first entry of its list is added to the yield.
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
  if (type == DecomposeType::EQUIPMENT) {
    const int slots = SlotsOfPage(InventoryType::EQUIPMENT);
    for (auto& [slot, piece] : me.GetItemsByInventory(InventoryType::EQUIPMENT)) {
      // Slots count from 0, so with a page of 100 slots number 99 is still offered and number 100
      // is not.
      if (slot < slots) items.push_back(piece);
    }
  }
  // maxGrade is included: with 3, items of grade 3 are picked and those of grade 4 are not.
  return Only(items, [&](const TItem& item) {
    return GetItemCount(item) > 0 && GradeOf(item) <= maxGrade && !IsTamaRegistered(item) && MayDecompose(item);
  });
}

int GetHighestGrade(DecomposeType type) {
  const ResourceManager& tables = ResourceManager::Get();
  // The result is at least 1, also when the tables have no visible row of this kind.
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
  std::string text = L("Popup_DecomposeEquipment_DecomposeConfirm", items.size()) + "\n";
  // Only the highest grade decides: with a top of 6 there is no warning, with 7 there is one that
  // names grade 7.
  if (top >= preciousGrade)
    text += L("Popup_DecomposeEquipment_DecomposeAlert", Utility::ToGradeText(top, WithoutColor)) + "\n";
  if (std::ranges::any_of(items, [](const ItemPtr& item) { return IsOrbRegistered(*item); })) {
    text += L("Popup_DecomposeEquipment_DecomposeAlert_Orb") + "\n";
  }
  return text;
}

// --- Handing down

ItemList GetInheritSources(const TItem& target) {
  ItemList sources = Only(MyPlayer::Get()->GetItemsByType(ItemType::GEAR),
                          [&](const TItem& item) { return item.count() > 0 && CanHandDownTo(item, target); });
  // Quality counts before level, so quality 3 at level 10 comes before quality 2 at level 50.
  // Equal pieces keep the order they had. The projection may use the row unchecked because Only
  // has removed items without one.
  std::ranges::stable_sort(sources, std::greater(),
                           [](const ItemPtr& item) { return std::pair(GetData(*item)->quality, item->level()); });
  return sources;
}

// --- Tamas

const TItem* GetRegisteredTama(const TItem& equipment) {
  for (const TItem& tama : equipment.option().tamas()) {
    // Places with an id of 0 are skipped, so the first tama found counts, whichever place it is
    // in.
    if (tama.id() > 0) return &tama;
  }
  return nullptr;
}

ItemList GetTamaCandidates(const TItem& equipment, int grade) {
  return Only(MyPlayer::Get()->GetItemsByTag(Tag::TAMA), [&](const TItem& tama) {
    // A tama that sits in this equipment stays in the list even when its own count is 0. Either
    // way it must have reached its highest level.
    bool isInThis = std::ranges::count(equipment.option().tamas(), tama.id(), &TItem::id) > 0;
    const bool isOwned = GetItemCount(tama) > 0;
    return (grade == 0 || GradeOf(tama) == grade) && tama.level() >= GetMaxLevel(tama) && (isInThis || isOwned);
  });
}

std::vector<TamaLine> GetTamaLines(const TItem& tama, bool withNextOption) {
  const ResourceItem* row = GetData(tama);
  if (!row) return {};
  const int level = GetOptionLevel(tama);
  const bool isAtMost = level >= GetMainOptionMaxLevel(tama);
  // At the highest level there is no next option to show, so the "MaxLevel" text is used even if
  // withNextOption is set. The name comes from the plain group in both cases.
  const DescGroup* plain = GetDescGroupByKey(*row, isAtMost ? "MaxLevel" : "");
  const DescGroup* shown = withNextOption && !isAtMost ? GetDescGroupByKey(*row, "WithNextOption") : plain;
  const float mainChance = row->mainOptionLevelUpProbPercent.Get(tama.option().main_option_level());
  std::vector<TamaLine> lines{{level, mainChance, plain ? plain->name : "", shown ? shown->GetDesc(level) : ""}};

  const OptionPairs subOptions = ToSubOptionStatsWithNextOption(tama);
  for (auto& pair : subOptions) {
    const OptionData& now = pair.first;
    const std::string format =
        GameData::Get().GetString(now.appliedLevel >= now.maxLevel ? "TamaSubOptionFormat_MaxLevel"
                                  : withNextOption                 ? "TamaSubOptionFormat_WithNextOption"
                                                                   : "TamaSubOptionFormat",
                                  "");
    // What the main option leaves of 100 percent is shared equally: with 40 for the main option
    // and three sub-options each gets (100 - 40) / 3 = 20. As the main line is already in the
    // list, lines.size() numbers the sub-options from 1.
    lines.push_back({now.appliedLevel, (100 - mainChance) / float(subOptions.size()),
                     L("Popup_Inventory_Equipment_Tama_SubOption", lines.size()),
                     withNextOption ? ToStringWithNextOption(pair, format) : now.ToString(format)});
  }
  return lines;
}

// Returns a position among the lines of GetTamaLines, where 0 is the main option. Sub-option
// levels 2, 3, 1 that become 2, 4, 1 give 2. If no sub-option differs the answer is 0, so it does
// not prove that the main option rose.
int FindSmeltedLine(const TItem& before, const TItem& after) {
  auto &old = before.option().weapon_options(), &now = after.option().weapon_options();
  for (int i = 0; i < std::min(old.size(), now.size()); i++) {
    if (old[i].level() != now[i].level()) return i + 1;
  }
  return 0;
}
