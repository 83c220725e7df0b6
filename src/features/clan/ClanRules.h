#pragma once
// What the clan's screens work out from rows and records. Lists are sorted as copies.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "net/messages/Names.h"
#include "rules/Clans.h"

struct ResourceAchievement;

using ItemRows = std::vector<const ResourceItem*>;
using MapRows = std::vector<const ResourceMap*>;

// --- The home

struct LevelProgress {
  float share;  // as a bar shows it
  std::string text;
};
LevelProgress GetClanProgress(const network::TClan& clan);
LevelProgress GetWishProgress(const network::TClan& clan);
float GetWishBonusPercent(const network::TClan& clan);
std::string GetAttendanceText(int clanLevel);

// --- Orders. "DE" turns one round.

ENUM(MemberSortType, NAME, DENAME, POWER, DEPOWER, LEVEL, DELEVEL, COUNT, CONTRIBUTION, DECONTRIBUTION)
ENUM(ClanSortType, NAME, DENAME, POWER, DEPOWER, LEVEL, DELEVEL, PLAYERS, DEPLAYERS, COUNT)

template <class SortType>
SortType NextSortType(SortType type) {
  return int(type) < 0 || int(type) + 1 >= int(SortType::COUNT) ? SortType::NAME : SortType(int(type) + 1);
}
std::string GetSortText(MemberSortType type);  // "Power▼": the most, or the first letter, stands at the top

using Members = std::vector<const network::TPlayer*>;                  // of a record that the caller keeps
Members SortMembers(const network::TClan& clan, MemberSortType type);  // the master, deputies, the others
Members RankMembers(const network::TClan& clan, const std::function<int64_t(const network::TPlayer&)>& scoreOf);
void SortClans(std::vector<network::TClanStub>& clans, ClanSortType type);

// --- Stats and the shop

struct StatTier {
  int key;  // the levels that its chain of first parents asks for
  ItemRows stats;
};
std::vector<StatTier> GetNormalStatTiers();  // the highest first
ItemRows GetSpecialStats();
std::map<int, ItemRows> GetClanOffers(int clanLevel);  // by the material that pays for them

// --- Maps

MapRows GetClanContentMaps();
MapRows GetConquestChain(const ResourceMap& root);
const ResourceAchievement* FindClanvarGoal(int varID);  // null when there is none

struct TicketCount {
  float usable, most;  // `most` is 0 or less for no limit
};
TicketCount CountUsableTickets(const ResourceItem& ticket);
std::string GetTicketLabel(const ResourceMap& map);  // "" when the player has no use for one
