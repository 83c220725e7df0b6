#pragma once
// The steps of quests and the conquests of maps, as the game tables describe them.
#include <cstdint>

class Account;
namespace network {
class TAchievement;
}

network::TAchievement& AchievementOf(Account& account, int id);  // it is begun if need be

void CountDefeat(Account& account, int mapID, int unitID);
void CountFind(Account& account, int mapID, int itemID, int64_t count);
void CountStep(Account& account, int stepID);  // its reward is taken: that counts for the quest
