/*
 * Answers what the player owns, can promote and should see first among characters and skins, and
 * turns their stats into lines of text. Ownership is decided in GetOwnedLook, on which the
 * sorting, the selection and SkinData all build. SkinData reduces the skin table to one row for
 * each line at the moment it is constructed, so it has to be built anew after the player's items
 * change. The stats functions share SkinLine, whose option field decides the colour.
 */
#include "features/closet/SkinRules.h"

#include "core/NumberTexts.h"
#include "data/ResourceManager.h"
#include "features/equipment/OptionRules.h"
#include "items/cells/Cell_Skin.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

ItemPtr GetOwnedLook(int dataID) {
  const ItemPtr& item = MyPlayer::Get()->GetItemByDataID(dataID);
  // A record whose count has dropped to zero is treated like a missing one.
  return item && GetItemCount(*item) > 0 ? item : nullptr;
}

bool IsUpgradable(int dataID) {
  const ResourceItem* skin = ResourceItem::Get(dataID);
  // A result id of 0 marks the end of a line. A skin with a next tier but an empty material list
  // counts as upgradable, since all_of is true for an empty list.
  return skin && skin->gradeUpResultItemID != 0 &&
         std::ranges::all_of(skin->gradeUpMaterialItems, [](const MaterialItem& material) {
           return MyPlayer::Get()->GetItemCount(material.id) >= material.count;
         });
}

bool HasUpgradableSkin(int characterID) {
  return std::ranges::any_of(ResourceManager::Get().GetItemsByParent(characterID), [](const ResourceItem* skin) {
    return skin->visible && GetOwnedLook(skin->id) && IsUpgradable(skin->id);
  });
}

ItemRows GetOrderSkins(ItemRows skins, SkinOrder order) {
  using enum SkinOrder;
  auto isOwned = [](const ResourceItem* skin) { return bool(GetOwnedLook(skin->id)); };
  // The comparison serves both filters: GOT drops what is not owned, NO_GOT drops what is.
  if (order == GOT || order == NO_GOT)
    std::erase_if(skins, [&](auto* skin) { return isOwned(skin) != (order == GOT); });
  // The sort is ascending, so the negated grade puts the highest first; only GRADE itself rises.
  // For ALL the partition then moves owned skins forward without disturbing that order: owned 3,
  // unowned 5 and owned 4 are sorted to 5, 4, 3 and end as 4, 3, 5.
  std::ranges::stable_sort(skins, {}, [&](auto* skin) { return order == GRADE ? skin->grade : -skin->grade; });
  if (order == ALL) std::ranges::stable_partition(skins, isOwned);
  return skins;
}

std::vector<int> GradesOf(const ItemRows& rows) {
  std::set<int> grades;
  for (const ResourceItem* row : rows) grades.insert(row->grade);
  return {grades.begin(), grades.end()};
}

ItemRows OfGrade(ItemRows rows, int grade) {
  std::erase_if(rows, [&](auto* row) { return grade != 0 && row->grade != grade; });
  return rows;
}

SkinData::SkinData() {
  std::unordered_map<int, size_t> placeOfLine;
  for (const ResourceItem* skin : ResourceManager::Get().GetItemsByType(ItemType::AVATAR)) {
    if (!skin->visible || skin->tier != 0) continue;
    // The size is taken before the row is appended, so it is the index at which a new line will
    // stand. A later row of tier 0 in a known line overwrites the earlier one in place.
    auto [place, isNew] = placeOfLine.try_emplace(skin->skinParentID, skins.size());
    (isNew ? skins.emplace_back() : skins[place->second]) = skin;
  }
  for (const ItemPtr& item : MyPlayer::Get()->GetItemsByType(ItemType::AVATAR)) {
    const ResourceItem* skin = GetData(*item);
    auto place = placeOfLine.find(skin->skinParentID);
    // Only a higher tier that is really owned takes the place of the listed one. A leftover record
    // of a promoted skin fails GetOwnedLook, and a line without a visible first tier stays out
    // altogether.
    if (place != placeOfLine.end() && GetOwnedLook(skin->id) && skins[place->second]->tier < skin->tier)
      skins[place->second] = skin;
  }
  for (const ResourceItem* skin : skins) {
    // Counted after the replacement above, so a line adds at most one, whatever its tier.
    gotCount += bool(GetOwnedLook(skin->id));
    // A row that is its own parent stands for the character itself.
    if (skin->id == skin->parentID) characters.push_back(skin);
  }
  // False sorts before true, so the negation puts owned characters first; within both halves the
  // order field decides.
  std::ranges::stable_sort(characters, {}, [](auto* one) { return std::pair(!GetOwnedLook(one->id), one->order); });
}

ItemRows SkinData::Of(int characterID, bool arePieces, int grade) const {
  ItemRows rows = OfGrade(arePieces ? ResourceManager::Get().GetItemsByType(ItemType::MATERIAL) : skins, grade);
  // Pieces name their character in currentItemID, skins in parentID.
  std::erase_if(rows, [&](auto* row) { return (arePieces ? row->currentItemID : row->parentID) != characterID; });
  return GetOrderSkins(std::move(rows), SkinOrder::ALL);
}

const ResourceItem* PickSkin(const ItemRows& skins, int wornLineID) {
  // A worn line of 0 means none, and must not match rows whose own line id is 0.
  auto found = std::ranges::find_if(skins, [&](auto* skin) { return wornLineID && skin->skinParentID == wornLineID; });
  if (found == skins.end())
    found = std::ranges::find_if(skins, [](auto* skin) { return bool(GetOwnedLook(skin->id)); });
  return found != skins.end() ? *found : skins.empty() ? nullptr : skins.front();
}

// --- Stats

std::string InColorOf(const SkinLine& line, std::string_view text) {
  if (line.option == SkinLine::plain || text.empty()) return std::string(text);
  const char* color = line.option == SkinLine::own      ? "#A3FF51"
                      : line.option == SkinLine::broken ? "#FF0000"
                                                        : "#3895FF";
  return Utility::SFormat("<color={0}>{1}</color>", color, text);
}

static SkinLine LineOf(const SkinStat& stat) {
  // Any option from 0 up gets the colour of sub-options, so 0 serves here for a sub-option whose
  // place is not known.
  return {.option = stat.isSubOption ? 0 : SkinLine::own,
          .name = L(std::string(NameOf(stat.stat))),
          .value = Utility::ToStatString(stat.stat, stat.value)};
}

static SkinLine LineOf(int option, const AddStats& stats, int level) {
  std::string names;
  for (auto& stat : stats.Stats()) names += (names.empty() ? "" : "\n") + L(NameOf(stat.key));
  return {option, names, stats.GetStatText(level, 1, {.isLine = true})};
}

std::vector<SkinLine> GetSkinLines(const ResourceItem& skin) {
  // A message with nothing but the data id yields the stats of the kind. The rolled sub-options
  // are added below from the player's own record.
  network::TItem kind;
  kind.set_data_id(skin.id);
  std::vector<SkinLine> lines;
  for (const SkinStat& stat : Utility::GetSkinStats(kind)) lines.push_back(LineOf(stat));
  const ItemPtr owned = GetOwnedLook(skin.id);
  if (!owned) return lines;
  for (int index = 0; auto& sub : owned->option().weapon_options()) {
    const WeaponOptionGroup* group = FindOptionGroup(skin, sub.id());
    lines.push_back(group ? LineOf(index, group->addStats, sub.level())
                          : SkinLine{SkinLine::broken, L("Popup_Closet_Error")});
    // Counted for an unknown option too, so that later lines keep their place in the record: if
    // the second of three is unknown, the third still gets 2.
    index++;
  }
  return lines;
}

std::vector<SkinLine> GetPromotionLines(const network::TItem& skin) {
  std::vector<SkinStat> now = Utility::GetSkinStats(skin);
  std::vector<SkinLine> lines;
  const ResourceItem* next = ResourceItem::Get(GetData(skin)->gradeUpResultItemID);
  const std::string isNew = L("Popup_PromoteSkin_New");
  if (next) {
    network::TItem kind;
    kind.set_data_id(next->id);
    for (const SkinStat& stat : Utility::GetSkinStats(kind)) {
      // Only own stats are compared, so a sub-option on the same stat does not distort the
      // difference. An old 10 and a new 15 show the text for 5 in brackets; a stat without an old
      // value is marked as new.
      auto old = std::ranges::find_if(now, [&](auto& one) { return !one.isSubOption && one.stat == stat.stat; });
      lines.emplace_back(LineOf(stat)).change =
          old == now.end() ? isNew : "(" + Utility::ToStatString(stat.stat, stat.value - old->value) + ")";
    }
    // The own stats of the present tier are already covered by the lines of the next one, so just
    // the sub-options remain to be appended. Without a next tier nothing is removed and the
    // present stats are listed.
    std::erase_if(now, [](const SkinStat& stat) { return !stat.isSubOption; });
  }
  for (const SkinStat& stat : now) lines.push_back(LineOf(stat));
  if (const ResourceItem* options = next ? ResourceItem::Get(next->parentOption) : nullptr)
    lines.push_back({.option = SkinLine::plain, .name = options->name, .change = isNew});
  return lines;
}

std::vector<const WeaponOptionGroup*> GetOptionCandidates(const network::TItem& skin, int optionID) {
  const ResourceItem& row = *GetData(skin);
  auto& pool = OptionSourceOf(row).weaponOptionGroups;
  // An option that is not in the pool of this skin has no candidates.
  if (!pool.Find(optionID)) return {};
  std::vector<const WeaponOptionGroup*> candidates;
  for (const OptionChoice& choice : OptionChoicesOf(row, skin.option(), OptionKind::SUB, optionID)) {
    if (!choice.isOwned) candidates.push_back(pool.Find(choice.id));
  }
  return candidates;
}
