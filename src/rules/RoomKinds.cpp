/*
 * Keeps the kinds of rooms as lines of a constexpr table and finds the line that suits a room.
 * RoomKindOf scores the lines against a map type and a mode and returns a reference into the
 * table; its overloads only supply these two arguments. Nothing changes the table at run time, so
 * references and the span stay valid for the whole run. ResultOf does not use the table: it picks
 * a result screen by tests on the mode.
 */
#include "rules/RoomKinds.h"

#include <algorithm>
#include <climits>

#include "core/RoomMode.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"

namespace {

using enum MapType;
namespace Mode = RoomMode;

// Not fit as a "whatever the mode" argument: -1 matches the NONE line, whose 2 points would beat
// the 1 of a line that has only the type.
constexpr int noRooms = -1;
// Both ends belong to a span, and states are compared by number, so these rely on the order of
// RoomState.
constexpr RoomKind::States always{RoomState::IDLE, RoomState::ENDED},
    untilItEnds{RoomState::IDLE, RoomState::WILL_ENDED}, whilePlaying{RoomState::PLAYING, RoomState::PLAYING};

// clang-format off
constexpr RoomKind kinds[] = {
    {.type = NONE, .mode = noRooms, .isPlace = true},
    {.type = LOBBY, .mode = Mode::FIELD, .isPlace = true},
    {.type = LOBBY, .mode = Mode::EVENT_FISH, .lastMode = Mode::EVENT_FISH_UPGRADE, .isPlace = true},
    {.type = PLAZA, .mode = Mode::FIELD, .isPlace = true},
    {.type = PLAZA, .mode = Mode::MAKGORA, .display = RoomKind::OWN},
    {.type = PLAZA, .mode = Mode::GYM, .display = RoomKind::OWN},
    {.type = DUNGEON, .mode = Mode::FIELD, .isPlace = true},
    {.type = REALM, .mode = Mode::REALM, .display = RoomKind::OWN, .keepsMenu = true, .keepsTravel = true},
    {.type = TUTORIAL, .mode = Mode::TUTORIAL, .display = RoomKind::OWN},

    {.type = ONI_ROOM, .mode = Mode::ONI_ROOM, .isListed = true,
        .display = RoomKind::LOBBY, .callsWaves = untilItEnds},
    {.type = RAID_GOD, .mode = Mode::RAID_GOD, .isListed = true,
        .display = RoomKind::COMMON, .callsWaves = always, .failure = "RaidResult_RewardsFailed",
        .showsBossLeft = true, .goesOnAtItsDoor = true},
    {.type = MOONLIGHT, .mode = Mode::MOONLIGHT, .isListed = true,
        .display = RoomKind::OWN, .failure = "MoonlightResult_Failed", .listsPlayers = false,
        .hasAgain = false, .goesOnAt = "Popup_JoinMoonlightTower"},
    {.type = TIME_LIMITED, .mode = Mode::TIME_LIMITED, .isListed = true,
        .display = RoomKind::OWN, .keepsMenu = true},
    {.type = TIME_LIMITED_WORLD, .mode = Mode::TIME_LIMITED_WORLD,
        .display = RoomKind::OWN, .keepsMenu = true},
    {.type = TIME_LIMITED_REALM, .mode = Mode::TIME_LIMITED_REALM,
        .display = RoomKind::OWN, .keepsMenu = true},
    {.type = DEV, .mode = noRooms, .isPlace = true, .isListed = true},

    {.type = CHAOS, .mode = Mode::CHAOS, .addsRewardsUp = true, .display = RoomKind::OWN},
    {.type = FALLEN, .mode = Mode::FALLEN, .display = RoomKind::COMMON},
    {.type = EVENT_WAVE, .mode = Mode::EVENT_WAVE,
        .display = RoomKind::COMMON, .callsWaves = whilePlaying, .failure = "EventMapResult_Failed",
        .isWorthAWave = true},
    {.type = RAID_GLOBAL, .mode = Mode::RAID_GLOBAL, .display = RoomKind::COMMON, .isPaidLater = true},
    {.type = RAID_EVENT, .mode = Mode::RAID_EVENT, .lastMode = Mode::RAID_MAX, .display = RoomKind::COMMON},
    {.type = MISSION_WITH_SCENE, .mode = Mode::MISSION, .display = RoomKind::OWN},
    {.type = MISSION, .mode = Mode::MISSION, .display = RoomKind::OWN, .hasAgain = false},
    {.type = CLAN, .mode = Mode::CLAN_RAID, .lastMode = Mode::CLAN_MAX, .isForClan = true,
        .display = RoomKind::COMMON},
    {.type = RANK_CONQUER, .mode = Mode::RANK_CONQUER, .addsRewardsUp = true, .display = RoomKind::OWN},
    {.type = RANK_HONOR, .mode = Mode::RANK_HONOR, .lastMode = Mode::RANK_MAX, .display = RoomKind::OWN},
};
// clang-format on
constexpr bool IsWhole(const RoomKind& kind) { return kind.isPlace || kind.display; }
// UNSAID is 0 and counts as false, so a new line with neither isPlace nor a display stops the
// build.
static_assert(std::ranges::all_of(kinds, IsWhole), "each game says which display it has");

}  // namespace

std::span<const RoomKind> RoomKinds() { return kinds; }

const RoomKind& RoomKindOf(MapType type, int mode) {
  auto fit = [=](const RoomKind& kind) {
    // A fitting mode weighs 2, a fitting type 1. For PLAZA with FIELD, the FIELD lines of LOBBY
    // and DUNGEON get 2 and that of PLAZA gets 3.
    return 2 * (kind.mode <= mode && mode <= kind.lastMode) + (kind.type == type);
  };
  // When nothing fits, all have 0 and the first line, NONE, is the answer, so its place at the top
  // matters.
  return *std::ranges::max_element(kinds, {}, fit);  // the first of equals
}

const RoomKind& RoomKindOf(const ResourceMap& map) { return RoomKindOf(map.type, map.mode); }
// INT_MIN lies below the modes, so only the type scores and the first line of that type stands for
// it.
const RoomKind& RoomKindOf(MapType type) { return RoomKindOf(type, INT_MIN); }

const char* ResultOf(const ResourceMap* map, int mode) {
  // The first test that holds decides: a MISSION map gets this screen whatever its mode.
  if (Mode::IsCoop(mode) || (map && map->type == MISSION)) return "Popup_GameResult_Coop";
  if (Mode::IsRankConquest(mode)) return "Popup_GameResult_Conquest";
  if (Mode::IsRank(mode)) return "Popup_GameResult_Rank";
  return Mode::IsFallen(mode) ? "Popup_GameResult_Fallen" : nullptr;
}
