#pragma once
#include <cstdint>

#include "core/Clock.h"
#include "net/messages/Names.h"

// How the pushes change the room. Each returns false when there was nothing to change.
bool AddPlayer(network::TRoom& room, const network::TPlayer& player);
bool UpdatePlayer(network::TRoom& room, const network::TPlayer& player);
bool RemovePlayer(network::TRoom& room, int64_t playerID);
const network::TPlayer* FindPlayer(const network::TRoom& room, int64_t playerID);

bool IsLevelLocked(const network::TRoom& room);  // of a timed dungeon, which then stays at it

// Seconds until the room's timer ends, below 0 afterwards. While it is paused they stay the same.
double TimerLeft(const network::TRoom& room, double now = edgeClock.ServerTime());

// The share of its health, from 0 to 1, that the boss has left after all damage of the game.
float BossHealthLeft(const network::TRoom& room);
