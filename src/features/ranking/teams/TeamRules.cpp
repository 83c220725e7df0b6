/*
 * Changes lists of item ids in place and tells what may go where in a team. An id below 1 marks an
 * empty slot, and slots are indexed unchecked, so callers must pass one that the list has.
 * WhyNotCarried merely gives a reason: PlaceInSlot does not consult it, so the caller asks first.
 * The rest filters and sorts the game's item data for the editors and words a character's stats,
 * reading the player's items but changing none.
 */
#include "features/ranking/teams/TeamRules.h"

#include "core/DateManager.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

int FirstEmptySlot(const TeamList& list, int otherwise) {
  auto empty = std::ranges::find_if(list, [](int64_t id) { return id < 1; });
  return empty == list.end() ? otherwise : int(empty - list.begin());
}

void PlaceInSlot(TeamList& list, int slot, int64_t id) {
  // The old slot gets what the new one held, which keeps ids unique: 13 put into slot 0 of {11,
  // 12, 13} gives {13, 12, 11}. This must come before the slot is overwritten.
  if (auto before = std::ranges::find(list, id); before != list.end()) *before = list[slot];
  list[slot] = id;
}

void ToggleInSlot(TeamList& list, int slot, int64_t id) {
  list[slot] == id ? list.Set(slot, 0) : PlaceInSlot(list, slot, id);
}

int CarrierOf(const Team& team, int64_t weaponID) {
  for (int i = 0; i < team.weapons_size(); i++) {
    if (std::ranges::count(team.weapons(i).weapon_item_ids(), weaponID) > 0) return i;
  }
  return nobody;
}

std::string WhyNotCarried(const Team& team, int character, int64_t weaponID) {
  if (weaponID == team.combat_pet_weapon_item_id()) return "Popup_RankHonor_Weapon_Content_Failed_AlreadyEquipped";
  const int carrier = CarrierOf(team, weaponID);
  // A weapon that this same character carries is allowed, because PlaceInSlot then just moves it
  // to another slot.
  return carrier == nobody || carrier == character ? "" : "Popup_RankHonor_Pet_Content_Failed_AlreadyEquipped";
}

// --- What the editors list

std::vector<const ResourceItem*> ListCharacters() {
  auto isOwned = [](const ResourceItem* row) { return MyPlayer::Get()->GetItemByDataID(row->id) != nullptr; };
  std::vector<const ResourceItem*> rows = ResourceManager::Get().GetItemsByType(ItemType::AVATAR);
  std::erase_if(rows, [&](const ResourceItem* row) {
    // Unowned characters are listed only within their sale period; owned ones stay listed after
    // it.
    return !row->visible || row->id != row->parentID || !(Utility::CheckStartUntilAt(*row) || isOwned(row));
  });
  // Sorted from high to low, with unowned ids negated: owned 5 and 9 with unowned 3 and 7 come out
  // as 9, 5, 3, 7.
  std::ranges::stable_sort(rows, std::greater(), [&](auto* row) { return isOwned(row) ? row->id : -row->id; });
  return rows;
}

std::vector<const ResourceItem*> ListWeapons(bool ultimate) {
  constexpr int ultimateGrade = 7;
  std::vector<const ResourceItem*> rows = ResourceManager::Get().GetItemsByType(ItemType::WEAPON);
  std::erase_if(rows, [&](const ResourceItem* row) {
    // The two lists never overlap: one takes exactly grade 7, the other the grades below it.
    return !row->visible || (ultimate ? row->grade != ultimateGrade : row->grade >= ultimateGrade);
  });
  // Rows without a positive order are sorted by their id, on the same scale as the orders of the
  // others.
  std::ranges::stable_sort(rows, {}, [](auto* row) { return row->order > 0 ? row->order : row->id; });
  return rows;
}

std::string GetRankStatText(const ResourceItem& character) {
  std::string text;
  for (auto& stat : character.rankAddStats.Stats()) {
    const float value = Utility::RoundDown(stat.value.Get(1) * float(GlobalConstants::GetStatSign(stat.key)), 2);
    text += (text.empty() ? "" : "\n") + L(Utility::SFormat("UnitStat_{0}", int(stat.key))) + " " +
            Utility::AttachSign(value) + (GlobalConstants::IsStatPercent(stat.key) ? "%" : "");
  }
  auto add = [&](const std::string& key, const std::string& value) { text += "\n" + L(key) + " " + value; };
  const ResourceUnit* unit = character.Unit();
  if (!unit) return text;
  if (unit->minChaseDistance != 0)
    add("Popup_RankHonor_Character_Content_Stat_MinChaseDistance", Utility::AttachSign(unit->minChaseDistance));
  if (unit->conquestSpeed > 0)
    add("Popup_RankHonor_Character_Content_Stat_ConquestSpeed", Utility::SFormat("+{0}", unit->conquestSpeed));
  if (const float percent = unit->rankHonorKnockbackResistancePercent; percent > 0)
    add("Popup_RankHonor_Character_Content_Stat_RankHonorKnockbackResistancePercent",
        Utility::SFormat("+{0}%", percent));
  return text;
}
