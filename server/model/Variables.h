#pragma once
// Numbers that all players count together, or all members of a clan. Clients read them by their ids.
#include <cstdint>

class Accounts;

constexpr int64_t ofAllPlayers = 0;  // in place of a clan's id

int64_t GetVariable(Accounts& accounts, int64_t clanID, int id);  // 0 at first
void SetVariable(Accounts& accounts, int64_t clanID, int id, int64_t value);
void AddToVariable(Accounts& accounts, int64_t clanID, int id, int64_t more);
