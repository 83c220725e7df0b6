#pragma once
// What is played in a room, and how far it is. Servers and game data use the same numbers.

namespace RoomMode {

constexpr int FIELD = 1, ONI_ROOM = 2, TIME_LIMITED = 3, MOONLIGHT = 4, TIME_LIMITED_WORLD = 5, TUTORIAL = 6, CHAOS = 7,
              FALLEN = 8, REALM = 9, TIME_LIMITED_REALM = 10, RAID_0 = 100, RAID_GOD = 101, RAID_EVENT = 102,
              RAID_GLOBAL = 103, RAID_CLAN = 104, RAID_MAX = 199, MISSION_0 = 200, MISSION = 200, MISSION_MAX = 299,
              CLAN_0 = 300, CLAN_RAID = 301, CLAN_RAID_WAVE = 302, CLAN_MAX = 399, RANK_0 = 400, RANK_HONOR = 401,
              RANK_CONQUER = 402, RANK_MAX = 499, MAKGORA = 1001, GYM = 1002, EVENT_WAVE = 1003, EVENT_FISH = 1004,
              EVENT_FISH_UPGRADE = 1005;

// What a kind of room is like stands in rules/RoomKinds.cpp.
constexpr bool IsRaid(int mode) { return mode > RAID_0 && mode <= RAID_MAX; }
constexpr bool IsClan(int mode) { return mode > CLAN_0 && mode <= CLAN_MAX; }
constexpr bool IsRank(int mode) { return mode > RANK_0 && mode <= RANK_MAX; }
constexpr bool IsRankConquest(int mode) { return mode == RANK_CONQUER; }
constexpr bool IsChaos(int mode) { return mode == CHAOS; }
constexpr bool IsFallen(int mode) { return mode == FALLEN; }
constexpr bool IsCoop(int mode) { return IsRaid(mode) || IsClan(mode) || mode == MOONLIGHT || mode == EVENT_WAVE; }

}  // namespace RoomMode

namespace RoomState {

constexpr int IDLE = 0, FINAL_READY = 2, PLAYING = 1000, WILL_ENDED = 1001, ENDED = 2000;

}  // namespace RoomState
