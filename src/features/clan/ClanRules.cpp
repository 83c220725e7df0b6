/*
 * Turns clan records and data tables into what screens show: progress texts, sorted lists, stat
 * tiers, shop offers, maps and ticket labels. The functions keep no state of their own and read
 * the tables, the server's clock and the player's bag at each call, so a changed record shows only
 * after another call. The lists of members, items and maps hold pointers into records or tables,
 * which must outlive them. The sorts are stable, and SortMembers depends on that to lay one order
 * over another.
 */
#include "features/clan/ClanRules.h"

#include <set>

#include "core/ItemIDs.h"
#include "core/NameOrder.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/clans.pb.h"
#include "net/records/Parameters.h"
#include "rules/ItemParams.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"

using Utility::SFormat;

namespace {

const ResourceManager& Tables() { return ResourceManager::Get(); }

// A requirement below 1 means that no further level exists and gives a full bar. The text keeps
// the true share while the bar's goes through MinSliderValue: 30 of 1000 reads 3%, though the bar
// is given 0.03 with 0.05 as its minimum.
LevelProgress ProgressOf(int exp, int required) {
  if (required < 1) return {1, L("Popup_Clan_MaxLevel")};
  const float share = float(std::max(exp, 0)) / float(required);
  return {Utility::MinSliderValue(share, 0.05f), SFormat("EXP {0: 0.##}%", share * 100)};
}

// Equal elements keep their earlier order in both directions, which reversing a sorted list would
// not do.
void SortBy(auto& list, bool isDescending, auto key) {
  isDescending ? std::ranges::stable_sort(list, std::greater(), key) : std::ranges::stable_sort(list, {}, key);
}

Members AllOf(const network::TClan& clan) {
  Members members;
  for (const network::TPlayer& member : clan.players()) members.push_back(&member);
  return members;
}

// Sums the levels asked for along the chain of first parents: a stat that asks for 5, below one
// that asks for 3, below a root that asks for 0, has key 8. `seen` ends the walk if the parents
// form a loop.
int TierOf(const ResourceItem* stat) {
  int key = 0;
  for (std::set<int> seen; stat && seen.insert(stat->id).second;) {
    key += stat->availableParentStatLevel;
    stat = stat->parentStats.empty() ? nullptr : ResourceItem::Get(stat->parentStats[0]);
  }
  return key;
}

}  // namespace

// --- The home

LevelProgress GetClanProgress(const network::TClan& clan) {
  // The record's exp is a running total, so the level's base comes off first: 1500 with a base of
  // 1000 and a max_exp of 2000 is 25%. The subtraction is done in 64 bits and then saturated, so
  // it cannot wrap.
  return ProgressOf(Saturate<int>(int64_t(clan.exp()) - GameData::Get().GetClanBaseEXP(clan.level())), clan.max_exp());
}

LevelProgress GetWishProgress(const network::TClan& clan) {
  // The wish depends on the server's date. Without one the requirement is 0, which ProgressOf
  // shows as the highest level.
  const ResourceItem* wish = GetWishItem(worldClock.ServerDateTime());
  return ProgressOf(clan.wish_exp(), wish ? wish->requiredEXP.Get(clan.wish_level()) : 0);
}

float GetWishBonusPercent(const network::TClan& clan) {
  float sum = 0;
  for (const network::TPlayer& member : clan.players()) {
    for (const network::TItem& item : member.private_bag().items()) {
      // Each item adds its row's bonus once, whatever its count. Items without a row add nothing.
      if (const ResourceItem* row = GetData(item)) sum += row->bonusPercent;
    }
  }
  return sum;
}

std::string GetAttendanceText(int clanLevel) {
  std::string text = SFormat("<color=#FFFF44>Lv.{0}</color>\n", clanLevel) + L("Popup_Clan_Attendance_Desc");
  const ResourceItem* rewards = ResourceItem::Get(ItemIDs::CLAN_ATTENDANCE_REWARD);
  if (!rewards) return text;
  // Only a group for exactly this level counts, not the nearest lower one. The early returns come
  // before the colour tag is opened, so it is never left unclosed.
  auto group = std::ranges::find(rewards->addItemGroups, clanLevel, &AddItemGroup::level);
  if (group == rewards->addItemGroups.end()) return text;
  text += "<color=#FFFF44>";
  for (const AddItem& line : group->addItems.Values()) {
    const ResourceItem* row = ResourceItem::Get(line.id);
    if (row) text += SFormat("\n{0} <color=#FFFFFF>{1}</color>", row->name, line.count);
  }
  return text + "</color>";
}

// --- Orders

std::string GetSortText(MemberSortType type) {
  const std::string_view name = NameOf(type);
  const bool isTurned = name.starts_with("DE");
  // Both directions share one localized name: DEPOWER loses its first two letters and looks up the
  // key that ends in POWER. A new sort type whose own name began with DE would be cut as well.
  return L("Popup_Clan_Members_SortType_" + std::string(name.substr(isTurned ? 2 : 0))) + (isTurned ? "▲" : "▼");
}

Members SortMembers(const network::TClan& clan, MemberSortType type) {
  using enum MemberSortType;
  Members members = AllOf(clan);
  // Members with any other role are left out of this list, though RankMembers keeps them.
  std::erase_if(members, [](auto* one) {
    const int role = one->clan().role();
    return role != ClanRole::NORMAL && role != ClanRole::SUB_MASTER && role != ClanRole::MASTER;
  });
  if (type == NAME || type == DENAME) {
    SortBy(members, type == DENAME, [](auto* one) { return Utility::NameOrder(one->public_().name()); });
  } else if (type == POWER || type == DEPOWER) {
    SortBy(members, type == POWER, [](auto* one) { return one->details().power(); });
  } else if (type == LEVEL || type == DELEVEL) {
    SortBy(members, type == LEVEL, [](auto* one) {
      return int64_t(one->public_().level()) + one->public_().world_level() + one->public_().realm_level();
    });
  }
  // This second, stable sort puts roles first and leaves the order made above within each role.
  // Types without a branch above, such as CONTRIBUTION, keep the record's order there.
  std::ranges::stable_sort(members, std::greater(), [](auto* one) { return one->clan().role(); });
  return members;
}

Members RankMembers(const network::TClan& clan, const std::function<int64_t(const network::TPlayer&)>& scoreOf) {
  Members members = AllOf(clan);
  // Equal scores are settled by the higher id, so the ranking does not depend on the record's
  // order. `scoreOf` runs again for each comparison and must give the same answer throughout.
  std::ranges::stable_sort(members, std::greater(), [&](auto* one) { return std::pair(scoreOf(*one), one->id()); });
  return members;
}

void SortClans(std::vector<network::TClanStub>& clans, ClanSortType type) {
  using network::TClanStub;
  // Relies on the enum's pairs: each turned type is odd and directly follows its plain one, so
  // DEPOWER, 3, becomes POWER, 2. A new type must be added as such a pair before COUNT.
  const bool isTurned = int(type) % 2 == 1;
  switch (ClanSortType(int(type) - isTurned)) {
    case ClanSortType::POWER:
      return SortBy(clans, isTurned, &TClanStub::total_power);
    case ClanSortType::LEVEL:
      return SortBy(clans, isTurned, &TClanStub::level);
    case ClanSortType::PLAYERS:
      return SortBy(clans, isTurned, &TClanStub::players);
    default:
      return SortBy(clans, isTurned, [](const TClanStub& clan) { return Utility::NameOrder(clan.name()); });
  }
}

// --- Stats and the shop

std::vector<StatTier> GetNormalStatTiers() {
  // The map's descending order puts the highest tier first. Within a tier the stats keep the
  // table's order.
  std::map<int, ItemRows, std::greater<>> byKey;
  for (const ResourceItem* stat : Tables().GetItemsByType(ItemType::CLAN_MASTER_STAT)) {
    if (stat->ContainsTag(Tag::CLIENT_STAT_NORMAL)) byKey[TierOf(stat)].push_back(stat);
  }
  std::vector<StatTier> tiers;
  for (auto& [key, stats] : byKey) tiers.push_back({key, stats});
  return tiers;
}

ItemRows GetSpecialStats() {
  ItemRows stats;
  for (const ResourceItem* stat : Tables().GetItemsByType(ItemType::CLAN_MASTER_STAT)) {
    // A stat with both tags counts as normal, so it cannot appear in both lists.
    if (!stat->ContainsTag(Tag::CLIENT_STAT_NORMAL) && stat->ContainsTag(Tag::CLIENT_STAT_SPECIAL))
      stats.push_back(stat);
  }
  return stats;
}

std::map<int, ItemRows> GetClanOffers(int clanLevel) {
  std::map<int, ItemRows> byMaterial;
  for (Tag tag : {Tag::CLAN_DAILY_SHOP, Tag::CLAN_SHOP}) {
    for (const ResourceItem* offer : Tables().GetItemsByTag(tag)) {
      const Verdict verdict = IsOfClanLevel(clanLevel, *offer);
      // An offer of the clan shop that lacks only the clan's level is still listed, as something
      // to come. A daily one is not.
      const bool willCome = tag == Tag::CLAN_SHOP && verdict.status == StatusCode::NOT_ENOUGH_CLAN_LEVEL;
      if (!offer->visible || !offer->buyable || !(verdict || willCome)) continue;
      // An offer that costs two materials is listed under both, and one without materials under
      // none.
      for (const MaterialItem& material : offer->materialItems) byMaterial[material.id].push_back(offer);
    }
  }
  for (auto& [material, offers] : byMaterial) {
    // Offers already within reach share one key and fall back to their order, while later ones
    // follow by level. At clan level 5, minimum levels 2, 5 and 7 sort as 5, 5 and 7.
    std::ranges::stable_sort(
        offers, {}, [=](auto* one) { return std::pair(std::max<int>(one->minClanLevel, clanLevel), one->order); });
  }
  return byMaterial;
}

// --- Maps

MapRows GetClanContentMaps() {
  MapRows maps;
  for (int id : GameData::Get().GetIntArray("ClanDungeonIdList")) {
    if (const ResourceMap* map = ResourceMap::Get(id)) maps.push_back(map);
  }
  return maps;
}

MapRows GetConquestChain(const ResourceMap& root) {
  MapRows chain{&root};
  // The chain grows while it is walked, hence the index: an iterator would not survive push_back.
  // Children are found level by level, and skipping the root keeps a link back to it from adding
  // it twice.
  for (size_t i = 0; i < chain.size(); i++) {
    for (const ResourceMap* child : Tables().GetMapsByParent(chain[i]->id)) {
      if (child != &root) chain.push_back(child);
    }
  }
  // The root takes its place by order too, so it need not come first.
  std::ranges::stable_sort(chain, {}, &ResourceMap::order);
  return chain;
}

const ResourceAchievement* FindClanvarGoal(int varID) {
  for (const ResourceAchievement* goal : Tables().GetAchievementsByTag(Tag::ACH_CLANVAR)) {
    if (goal->param1 == varID) return goal;
  }
  return nullptr;
}

TicketCount CountUsableTickets(const ResourceItem& ticket) {
  const network::TItem& held = *MyPlayer::Get()->GetOrCreateItem(ticket.id);
  // The reserve comes off both the stock and the limit: 3 held, 1 extra, a reserve of 1 and a
  // maximum of 5 give 3 usable of 4. `usable` can fall below zero.
  const auto reserved = float(ticket.param1.Get(1));
  return {float(held.count()) + float(ExtraTickets(held)) - reserved, float(ticket.maxCount) - reserved};
}

std::string GetTicketLabel(const ResourceMap& map) {
  // A clan ticket goes before the map's own.
  const ResourceItem* ticket = ResourceItem::Get(map.clanTicket > 0 ? map.clanTicket : std::max(map.ticket, 0));
  if (!ticket) return "";
  if (map.clanTicket > 0 && ticket->ContainsTag(Tag::CLAN_MASTER_ONLY) && !MyPlayer::Get()->IsClanMaster()) return "";
  const auto [usable, most] = CountUsableTickets(*ticket);
  // Anything below 1, negative counts included, is shown as a red 0.
  std::string count = usable < 1 ? "<color=#FF8888>0</color>" : SFormat("{0}", usable);
  if (ticket->maxCount > 0) count += SFormat("/{0}", most);
  return ticket->ContainsTag(Tag::WEEKLY)  ? L("Popup_ClanContent_WeeklyTicket", count)
         : ticket->ContainsTag(Tag::DAILY) ? L("Popup_ClanContent_DailyTicket", count)
                                           : L("Popup_ClanContent_RemainingTicket", count);
}
