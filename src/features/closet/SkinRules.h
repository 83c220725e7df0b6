#pragma once
// Characters and their skins. A skin is promoted through the tiers of its line; the player has one tier of a line.
#include <string>
#include <vector>

#include "data/ResourceItem.h"
#include "shell/items/ItemRules.h"

using ItemRows = std::vector<const ResourceItem*>;

ItemPtr GetOwnedLook(int dataID);  // null also when only its record is left, as of a skin that was promoted
bool IsUpgradable(int dataID);     // the player has the materials; rubies are not asked for
bool HasUpgradableSkin(int characterID);

ENUM(SkinOrder, ALL, GOT, NO_GOT, COUNT, GRADE, GRADE_REVERSE)
ItemRows GetOrderSkins(ItemRows skins, SkinOrder order);

std::vector<int> GradesOf(const ItemRows& rows);  // each once, rising
ItemRows OfGrade(ItemRows rows, int grade);       // 0: all

// What the wardrobe lists, at this moment.
struct SkinData {
  SkinData();
  ItemRows Of(int characterID, bool arePieces, int grade) const;  // of a character, pieces in place of skins

  ItemRows skins;       // of each line the highest tier that is owned, else the first
  ItemRows characters;  // owned ones first
  int gotCount = 0;
};

// The line that is worn, else the first that is owned, else the first; null for an empty list.
const ResourceItem* PickSkin(const ItemRows& skins, int wornLineID);

// --- Stats, as all screens of the wardrobe list them

struct SkinLine {
  static constexpr int own = -1, broken = -2, plain = -3;  // the last one has no colour
  int option = own;                                        // else its place among the sub-options
  std::string name, value, change;
};
std::string InColorOf(const SkinLine& line, std::string_view text);   // of its kind
std::vector<SkinLine> GetSkinLines(const ResourceItem& skin);         // with the sub-options of the one that is owned
std::vector<SkinLine> GetPromotionLines(const network::TItem& skin);  // of the next tier, if there is one

// What a sub-option may become: the groups of its grade or of none that the skin does not have.
std::vector<const WeaponOptionGroup*> GetOptionCandidates(const network::TItem& skin, int optionID);
