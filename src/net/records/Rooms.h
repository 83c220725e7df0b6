#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "core/Clock.h"

namespace network {
class TMapStub;
class TPlayer;
class TRoom;
}  // namespace network

// How the pushes change the room. Each returns false when there was nothing to change.
bool AddPlayer(network::TRoom& room, const network::TPlayer& player);
bool UpdatePlayer(network::TRoom& room, const network::TPlayer& player);
bool RemovePlayer(network::TRoom& room, int64_t playerID);
const network::TPlayer* FindPlayer(const network::TRoom& room, int64_t playerID);

// Seconds until the room's timer ends, below 0 afterwards. While it is paused they stay the same.
double TimerLeft(const network::TRoom& room, double now = worldClock.Time());

int ModeVariable(const network::TRoom& room, std::string_view key);  // 0 when it was never set

// The share of its health, from 0 to 1, that the boss has left after all damage of the game.
float BossHealthLeft(const network::TRoom& room);

// When a map that opens at some hours of the day can be entered next. Each time it stays open for `openSeconds`; within
// them this is still the time at which it opened. Nothing when it never opens.
std::optional<DateTime> NextEntry(const network::TMapStub& map, int openSeconds, DateTime now);
