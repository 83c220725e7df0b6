/*
 * Gives the ranking boards names and sorts their numbers into families by range. In the families
 * that have a check, the name ending in _0 stands just below the first number that counts, and the
 * one ending in _MAX is the last. A number needs no name to count: 350 passes IsClanRanking.
 */
#pragma once
// Ranking boards, by the numbers that the servers use.

namespace RankingIDs {

constexpr int PLAYER_HIGHEST_POWER = 1, PLAYER_EXP = 2, PLAYER_POWER = 3, PLAYER_POWER_DIFF = 4, PLAYER_MISSION_EXP = 5,
              PLAYER_MISSION_GRADE = 6, PLAYER_LEVEL = 7, PLAYER_BOUNTY = 8, PLAYER_LEVEL_WITH_TIMESTAMP = 9,
              PLAYER_WORLD_LEVEL = 10, PLAYER_WORLD_LEVEL_WITH_TIMESTAMP = 11, REALM_STAGE = 12,
              REALM_STAGE_WITH_TIMESTAMP = 13, MODE_ONI_ROOM_HIGHEST = 101, MODE_MOONLIGHT_HIGHEST = 102,
              MODE_MOONLIGHT_HIGHEST_WITH_TIMESTAMP = 103, MODE_RAID_GLOBAL = 104, CLAN_PLAYER_CONTRIBUTION = 201,
              CLAN_PLAYER_RAID_ITEM = 202, CLAN_0 = 300, CLAN_RAID_1 = 301, CLAN_RAID_ITEM = 310, CLAN_WISH = 311,
              CLAN_RAID_CONQUER = 312, CLAN_RAID_CLEAR = 313, CLAN_MAX = 399, RANK_0 = 400, RANK_HONOR = 401,
              RANK_CONQUER = 402, RANK_MAX = 499, EVENT_0 = 500, EVENT_FISH = 501, EVENT_GAME_BOARD = 502,
              EVENT_FARM = 503, EVENT_SUMMER = 504, EVENT_SUMMER_WITH_TIMESTAMP = 505, EVENT_CHRISTMAS_0 = 510,
              EVENT_CHRISTMAS_MAX = 519, EVENT_MAX = 599, ETH_0 = 600, ETH_TOKEN_LIQUIDITY_VOLUME = 601,
              ETH_USE_ROZUR = 602, ETH_MAX = 699;

// From 301 to 399. CLAN_PLAYER_CONTRIBUTION (201) and CLAN_PLAYER_RAID_ITEM (202) are outside and
// give false.
constexpr bool IsClanRanking(int id) { return id > CLAN_0 && id <= CLAN_MAX; }
constexpr bool IsRankRanking(int id) { return id > RANK_0 && id <= RANK_MAX; }
// EVENT_CHRISTMAS_0 (510) counts, being inside the range, while EVENT_0 (500) does not.
constexpr bool IsEventRanking(int id) { return id > EVENT_0 && id <= EVENT_MAX; }
constexpr bool IsETHRanking(int id) { return id > ETH_0 && id <= ETH_MAX; }

}  // namespace RankingIDs
