/*
 * Works out the state of the duel ladder and the shape of its teams. LadderSeason::At reads the
 * ladder's row and moves its dates to the given time, while the entry check and the search price
 * rest on the player's records. Teams may arrive with too few or too many slots, so the
 * completeness tests run them through Padded first; ItemsOf takes a team as it is and looks up the
 * item for each id.
 */
#include "rules/Ladder.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/YearlyDates.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Items.h"
#include "rules/Owner.h"

// Of one that comes every year, the row has the number of that in which 2026 began.
static int NumberOf(const ResourceItem& row, DateTime now) {
  // Without a yearly start the season number stands as written.
  if (!row.startAt || !Utility::IsYearly(*row.startAt)) return row.season;
  const std::chrono::year_month_day next(floor<std::chrono::days>(Utility::NextOf(*row.startAt, now)));
  // A row with season 5 whose next start falls in 2027 gives 6.
  return row.season + int(next.year()) - 2026;
}

LadderSeason LadderSeason::At(DateTime now) {
  const ResourceItem* row = ResourceItem::Get(ItemIDs::RANK_HONOR);
  if (!row) return {};
  auto coming = [now](std::optional<DateTime> date) {
    return date ? std::optional(Utility::NextOf(*date, now)) : date;
  };
  return {row,
          NumberOf(*row, now),
          coming(row->startAt),
          coming(row->untilAt),
          coming(row->nextStartAt),
          Utility::IsWithinDates(*row, now)};
}

Verdict CheckRequirements(const Owner& me) {
  const auto need = [](const char* what) {
    return GameData::Get().GetInt(std::string("Popup_RankHonor_Requirement_") + what, 0);
  };
  const int minLevel = need("MinLevel"), minCharacters = need("MinAvatar");
  auto isOwnedCharacter = [&](const ResourceItem* row) {
    const network::TItem* item = me.ItemRecord(row->id);
    // Only rows that are their own parent count, so several rows under one parent do not add up to
    // several characters. A level above 0 is proof of ownership even where the count is 0.
    return item && row->id == row->parentID && (GetItemCount(*item) > 0 || item->level() > 0);
  };
  const auto characters =
      std::ranges::count_if(ResourceManager::Get().GetItemsByType(ItemType::AVATAR), isOwnedCharacter);
  if (me.PlayerRecord().public_().level() >= minLevel && characters >= minCharacters) return {};
  return {StatusCode::CANNOT_DO_NOW, "Popup_RankHonor_Content_Requirement", {minLevel, minCharacters}};
}

int GetSearchPrice(const ResourceItem& ladder, const network::TItem& entry, double now) {
  if (now > entry.until_at()) return 0;
  // Each paid search adds the base price once more: at 50 with 2 paid it would be 150, which a
  // highest price of 120 cuts to 120. The inner max keeps the upper bound from falling below 0,
  // for which clamp is undefined.
  return int(std::clamp<int64_t>(int64_t(ladder.cashPrice) * (int64_t(PaidSearches(entry)) + 1), 0,
                                 std::max<int64_t>(ladder.maxCashPrice, 0)));
}

// --- Teams

Team Padded(Team team) {
  // Resize fills up with 0, the empty slot, and cuts off what is too much.
  team.mutable_avatar_item_ids()->Resize(teamSize, 0);
  team.mutable_clothes_item_ids()->Resize(teamSize, 0);
  while (team.weapons_size() < teamSize) team.add_weapons();
  while (team.weapons_size() > teamSize) team.mutable_weapons()->RemoveLast();
  for (auto& row : *team.mutable_weapons()) row.mutable_weapon_item_ids()->Resize(weaponsOfEach, 0);
  return team;
}

static bool IsFilled(const google::protobuf::RepeatedField<int64_t>& slots) {
  // True for an empty list as well, which is why callers pad the team before asking.
  return std::ranges::all_of(slots, [](int64_t id) { return id > 0; });
}

bool HasAllCharacters(const Team& team) { return IsFilled(Padded(team).avatar_item_ids()); }

bool HasAllWeapons(const Team& team) {
  return std::ranges::all_of(Padded(team).weapons(), [](auto& row) { return IsFilled(row.weapon_item_ids()); });
}

TeamItems ItemsOf(const Team& team, const std::function<const network::TItem*(int64_t)>& find) {
  auto itemOf = [&](int64_t id) {
    // Ids below 1 never reach `find`. The empty record keeps the later items of the row in their
    // slots.
    const network::TItem* item = id > 0 ? find(id) : nullptr;
    return item ? *item : network::TItem();
  };
  TeamItems items;
  for (int64_t id : team.avatar_item_ids()) *items.add_avatar_items() = itemOf(id);
  for (int64_t id : team.clothes_item_ids()) *items.add_clothes_items() = itemOf(id);
  for (auto& row : team.weapons()) {
    auto& weapons = *items.add_weapons();
    for (int64_t id : row.weapon_item_ids()) *weapons.add_weapon_items() = itemOf(id);
  }
  if (auto pet = itemOf(team.pet_item_id()); pet.id() > 0) *items.mutable_pet_item() = pet;
  if (auto pet = itemOf(team.combat_pet_item_id()); pet.id() > 0) *items.mutable_combat_pet_item() = pet;
  if (auto arms = itemOf(team.combat_pet_weapon_item_id()); arms.id() > 0)
    *items.mutable_combat_pet_weapon_item() = arms;
  return items;
}
