/*
 * Reads the options of an item as a list of slots, turns options into text, and finds the re-roll
 * result that waits on a ticket. GetOptionSlots sets the order of the slots, and GetOptionReview
 * answers with a position in that same order. The groups behind the options are on the row that
 * parentOption names, which is why lookups go through FindOptionGroup. Options that cannot be
 * found are described with a text for deprecated ones instead of failing.
 */
#include "features/equipment/OptionRules.h"

#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "rules/Items.h"
#include "shell/items/ItemOptions.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

using network::TItem;

std::vector<OptionSlot> GetOptionSlots(const TItem& item) {
  const ResourceItem* row = GetData(item);
  if (!row) return {};
  const network::TItemOption& option = item.option();
  const bool isGraded = HasGradedOptions(*row);
  // Items with graded options show as many as they have; for others the game data sets a limit.
  const int most = isGraded ? INT_MAX : GameData::Get().GetInt("EquipmentSubOptionMaxCount", 0);
  std::vector<OptionSlot> slots;
  for (auto& sub : option.weapon_options()) {
    if (int(slots.size()) < most) slots.push_back({OptionSlot::SUB, int(slots.size()), sub.id(), sub.level()});
  }
  // Fills up the places that have no option yet. With an optionMaxCount of 4, a limit of 3 and two
  // options there is one EMPTY slot, with index 2. A graded item with the same numbers gets two
  // LOCKED ones, 2 and 3.
  for (int i = int(slots.size()); i < std::min(row->optionMaxCount, most); i++)
    slots.push_back({isGraded ? OptionSlot::LOCKED : OptionSlot::EMPTY, i});
  // The special options follow the places for sub-options and do not count towards the limit.
  // Their index stays 0, so they are told apart by kind and id.
  if (auto& element = option.weapon_element_option(); element.id() != 0) {
    slots.push_back({.kind = OptionSlot::ELEMENT, .id = element.id(), .level = element.level()});
  }
  if (int skillID = option.weapon_replace_skill_data_id(); skillID > 0) {
    slots.push_back({.kind = OptionSlot::WEAPON_SKILL, .id = skillID});
  }
  return slots;
}

bool HasGradedOptions(const ResourceItem& row) {
  const ResourceItem* pools = ResourceItem::Get(row.parentOption);
  return pools && std::ranges::any_of(pools->weaponOptionGroups, [](auto& group) { return group.clientGrade > 0; });
}

// Any kind but ELEMENT is looked up among the sub-options. A weapon skill has no group, so callers
// have to deal with that kind first.
const WeaponOptionGroup* FindOptionGroup(const ResourceItem& row, int id, OptionSlot::Kind kind) {
  const ResourceItem* pools = ResourceItem::Get(row.parentOption);
  if (!pools) return nullptr;
  return (kind == OptionSlot::ELEMENT ? pools->weaponElementOptionGroups : pools->weaponOptionGroups).Find(id);
}

const ResourceItem* GetWeaponOfSkill(int skillID) {
  const ResourceSkill* skill = ResourceSkill::Get(skillID);
  return skill ? ResourceItem::Get(skill->defaultItemID) : nullptr;
}

// The id is that of a skill, but players see the name and picture of the weapon that the skill
// belongs to.
static OptionText DescribeWeapon(int skillID) {
  const ResourceItem* weapon = GetWeaponOfSkill(skillID);
  return weapon ? OptionText{weapon->name, "", weapon->sprite.Get()} : OptionText{L("UnitStat_Deprecated")};
}

static const Picture* GradeOf(const WeaponOptionGroup& group) {
  return group.clientGrade > 0 ? GlobalData::Get().GetGearGradeSprite(group.clientGrade) : nullptr;
}

// A line for each stat
template <class GetName, class GetValue>
static OptionText Describe(const WeaponOptionGroup& group, size_t most, GetName nameOf, GetValue valueOf) {
  // The break is chosen before the name grows, so the first stat gets none, and name and value get
  // the same one. Their lines therefore stay side by side.
  OptionText text{.icon = GradeOf(group)};
  for (auto& stat : group.addStats.Stats() | std::views::take(most)) {
    const char* lineBreak = text.name.empty() ? "" : "\n";
    text.name += lineBreak + nameOf(stat);
    text.value += lineBreak + valueOf(stat) + (GlobalConstants::IsStatPercent(stat.key) ? "%" : "");
  }
  // Without a stat the grade icon is dropped too, and only the text for deprecated options is
  // left.
  return text.name.empty() ? OptionText{L("UnitStat_Deprecated")} : text;
}

OptionText DescribeOption(const ResourceItem& row, const OptionSlot& slot) {
  if (slot.kind == OptionSlot::WEAPON_SKILL) return DescribeWeapon(slot.id);
  const WeaponOptionGroup* group = FindOptionGroup(row, slot.id, slot.kind);
  // A missing or deprecated group leaves `lines` empty, and the function returns before `group` is
  // used again. Past that check the pointer is not null.
  OptionLines lines = group && !group->deprecated ? ToOptionData(group->addStats, slot.level) : OptionLines();
  if (lines.empty()) return {L("UnitStat_Deprecated")};
  return {ToOptionString(lines, "{0}"), ToOptionString(lines, "{1}"), GradeOf(*group)};
}

OptionText DescribeResult(const ResourceItem& row, int resultID, int level) {
  // The result is a bare id without its kind, so the kinds are tried in turn. An id found among
  // the sub-options is not looked for among the elements, and what is in neither is taken for a
  // skill.
  const WeaponOptionGroup* group = FindOptionGroup(row, resultID);
  if (!group) group = FindOptionGroup(row, resultID, OptionSlot::ELEMENT);
  if (!group) return DescribeWeapon(resultID);
  return Describe(
      *group, PTRDIFF_MAX, [](auto& stat) { return L("UnitStat_" + std::to_string(int(stat.key))); },
      [level](auto& stat) {
        // The sign of the stat is applied before rounding: a sign of -1 turns a table value of 2.5
        // into -2.5.
        const float value = float(GlobalConstants::GetStatSign(stat.key)) * stat.value.Get(level);
        return Utility::AttachSign(Utility::RoundDown(value, 2));
      });
}

OptionText DescribeChoice(const ResourceItem& row, const OptionSlot& slot, OptionStats shown) {
  if (slot.kind == OptionSlot::WEAPON_SKILL) return DescribeWeapon(slot.id);
  const WeaponOptionGroup* group = FindOptionGroup(row, slot.id, slot.kind);
  if (!group) return {L("UnitStat_Deprecated")};
  // The values appear as the table has them, without the sign and rounding that DescribeResult
  // applies. First cuts the text to the leading stat of the group.
  return Describe(
      *group, shown == OptionStats::All ? PTRDIFF_MAX : 1, [](auto& stat) { return L(NameOf(stat.key)); },
      [&slot](auto& stat) { return Utility::SFormat("{0}", stat.value.Get(slot.level)); });
}

// --- Choosing

std::string GetChooseChangeLeftCountString(const TItem& item, std::string_view countHexColor) {
  const int64_t left = GetRerollsLeft(item);
  if (left == 0) return L("Popup_EquipmentSubOptionChange_LeftRerollCount_Rerollable", 0);
  std::string count = std::to_string(left);
  // A count of 3 with "cf4e00" becomes "<color=#cf4e00>3</color>"; the colour comes without its
  // "#".
  if (!countHexColor.empty()) count = "<color=#" + std::string(countHexColor) + ">" + count + "</color>";
  return item.option().reroll_limit_cnt() > 0 ? L("Popup_EquipmentSubOptionChange_LeftRerollCount_Rerolled", count)
                                              : L("Popup_EquipmentSubOptionChange_LeftRerollCount", count);
}

std::vector<OptionChoice> GetOptionChoices(const TItem& item, const OptionSlot& slot) {
  const ResourceItem* row = GetData(item);
  // Locked and empty slots have nothing to exchange, and neither has an option whose group is
  // gone. A weapon skill is excused from the group test because it has none.
  if (!row || !slot.HasOption() ||
      (slot.kind != OptionSlot::WEAPON_SKILL && !FindOptionGroup(*row, slot.id, slot.kind)))
    return {};
  const OptionKind kind = slot.kind == OptionSlot::SUB       ? OptionKind::SUB
                          : slot.kind == OptionSlot::ELEMENT ? OptionKind::ELEMENT
                                                             : OptionKind::WEAPON_SKILL;
  std::vector<OptionChoice> choices = OptionChoicesOf(*row, item.option(), kind, slot.id);
  // false sorts before true, which puts the owned ones last. The sort is stable, so both parts
  // keep their order.
  std::ranges::stable_sort(choices, {}, &OptionChoice::isOwned);
  return choices;
}

// --- The review

ItemPtr GetRerollTicket(const ResourceItem& row) {
  return MyPlayer::Get()->GetItemByDataID(row.rerollUtilityID.Get(1), {.checkSlot = false});
}

void NameRerollTicket(network::UseCashItem& request, const ResourceItem& row) {
  const ItemPtr ticket = GetRerollTicket(row);
  // A ticket on record is named by its own id, otherwise by the kind that the row asks for.
  ticket ? request.set_item_id(ticket->id()) : request.set_item_data_id(row.rerollUtilityID.Get(1));
}

std::optional<OptionReview> GetOptionReview(const TItem& item) {
  ItemPtr ticket = GetData(item) ? GetRerollTicket(*GetData(item)) : nullptr;
  // The ticket has to name this very item. An item with an id of 0 is refused first, or it would
  // match a ticket whose target is 0.
  if (!ticket || item.id() == 0 || RerollTargetID(*ticket) != item.id()) return {};
  const std::vector<OptionSlot> slots = GetOptionSlots(item);
  auto rolled = std::ranges::find_if(slots, [&](const OptionSlot& slot) {
    // The ticket may name the option by its id or in the form of ForRequest, where a sub-option is
    // ~index: index 0 is -1 and index 1 is -2. Locked and empty slots are left out, as their id of
    // 0 names no option.
    return slot.HasOption() && (slot.id == RerolledOption(*ticket) || slot.ForRequest() == RerolledOption(*ticket));
  });
  return OptionReview{rolled == slots.end() ? -1 : int(rolled - slots.begin()), RerollResult(*ticket)};
}
