#pragma once
// Options of pieces, pets and skins that are drawn anew with tickets. After so many draws one may be chosen.
#include <cstdint>
#include <vector>

#include "net/messages/Names.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;

enum class OptionKind { SUB, ELEMENT, WEAPON_SKILL };

struct OptionChoice {
  int id;  // of its group, or of the skill
  bool isOwned;
  float weight = 1;  // in a draw, in which those that are owned don't come
};
// What such an option of the item can be, in the order of the table
std::vector<OptionChoice> OptionChoicesOf(const ResourceItem& row, const network::TItemOption& option, OptionKind kind,
                                          int optionID);

int64_t GetRerollsLeft(const network::TItem& item);                    // until an option may be chosen
Verdict MayChooseOption(const network::TItem& item, int optionID);     // in its place; one that is gone at any time
Verdict MayAddReroll(const Owner& owner, const network::TItem& item);  // for a price, without a draw

// Whose pools a row draws from: those of its `parentOption`, else its own.
const ResourceItem& OptionSourceOf(const ResourceItem& row);
