#pragma once
// Re-rolling the options of an item of any kind: equipment, pets, skins. The new option waits on the record of the
// re-roll ticket until the player takes it or keeps the old one.
#include "net/messages/Names.h"
#include "rules/Rerolls.h"
#include "shell/items/ItemRules.h"

struct Picture;
struct WeaponOptionGroup;

// A place for an option.
struct OptionSlot {
  enum Kind {
    SUB,
    ELEMENT,
    WEAPON_SKILL,
    LOCKED,  // can be opened with a ticket
    EMPTY,   // is filled by upgrades
  };
  Kind kind;
  int index = 0;          // among the sub-options
  int id = 0, level = 1;  // of the option's group, or of the skill

  bool IsSpecial() const { return kind == ELEMENT || kind == WEAPON_SKILL; }
  bool HasOption() const { return kind == SUB || IsSpecial(); }
  int ForRequest() const { return kind == SUB ? ~index : id; }
};
// The places for sub-options, then the special ones.
std::vector<OptionSlot> GetOptionSlots(const network::TItem& item);
bool HasGradedOptions(const ResourceItem& row);  // which cannot be chosen
const WeaponOptionGroup* FindOptionGroup(const ResourceItem& row, int id, OptionSlot::Kind kind = OptionSlot::SUB);
const ResourceItem* GetWeaponOfSkill(int skillID);

// An option as players read it. A group with several stats has a line for each.
struct OptionText {
  std::string name, value;
  const Picture* icon = nullptr;  // its grade or weapon
};
OptionText DescribeOption(const ResourceItem& row, const OptionSlot& slot);
// Of a re-roll: the group of a sub-option, else of an element, else a skill.
OptionText DescribeResult(const ResourceItem& row, int resultID, int level);
// As it stands in the table at that level.
enum class OptionStats { First, All };
OptionText DescribeChoice(const ResourceItem& row, const OptionSlot& slot, OptionStats shown);

// --- Choosing
std::string GetChooseChangeLeftCountString(const network::TItem& item, std::string_view countHexColor = {});
std::vector<OptionChoice> GetOptionChoices(const network::TItem& item, const OptionSlot& slot);  // owned ones last

// --- The review
// Also when the last one was spent on the result that is under review; null when the player never had one.
ItemPtr GetRerollTicket(const ResourceItem& row);
void NameRerollTicket(network::UseCashItem& request, const ResourceItem& row);  // by its kind for who never had one
struct OptionReview {
  int slot;  // of GetOptionSlots; -1 when the ticket names none of them
  int resultID;
};
std::optional<OptionReview> GetOptionReview(const network::TItem& item);
