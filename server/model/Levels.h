#pragma once
// The player's three levels: the plain one, that of the worlds and that of the realm. Give(account, ItemIDs::EXP, n)
// leads here. Each level that is gained brings a level point of its kind.
#include <cstdint>

class Account;

bool IsExperience(int dataID);
void AddExperience(Account& account, int dataID, int64_t count);  // 0 begins the first level
void RaiseTo(Account& account, int level);                        // with as much plain experience as that takes
