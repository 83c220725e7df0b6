#pragma once
// Where the player can go, and what awaits there.
#include <string>
#include <vector>

#include "data/Tag.h"
#include "engine/object/OwnedCall.h"
#include "items/RewardRules.h"

struct ResourceAchievement;

struct ResourceMap;
struct ResourceUnit;

// Opens the travel screen to choose where a pet is sent. `chosen` hears the map's id, and nothing when it is closed.
void PickDispatchMap(int64_t petItemID, OwnedCall<int> chosen);

namespace MapTravel {
bool HasNew();  // a reward for a conquest around here waits
}

// --- Roads
constexpr int secondTownID = 12000;
using MapList = std::vector<const ResourceMap*>;
MapList GetMainMaps(const ResourceMap& around, bool isHard);  // of its world or of the realms, by group
MapList GetSubMaps(const ResourceMap& main);                  // the visible ones
bool HasConquestReward(const ResourceMap& map);               // that waits
const ResourceMap* GetTownFor(const ResourceMap& map);

bool IsLockedForTravel(const ResourceMap& map, std::string& reasons);  // and so is the one that stands in for it
bool IsLockedForTravel(const ResourceMap& map);
std::string GetDispatchLock(const ResourceMap& map, const network::TItem& pet);  // the reason; "" for none
// A world that is closed this week is opened first, on a screen of its own.
bool OpensWorldFirst(const ResourceMap& map);
bool IsDispatchedTo(const ResourceMap& map);
const ResourceMap* GetFlagMap();                                              // null without a flag
std::string GetRepeatText(const ResourceMap& map);                            // "x15", "x99+"; "" below twice
const ResourceAchievement* FindRequirement(const ResourceMap& map, Tag tag);  // the first of its achievements with it

// --- Fields
constexpr int bountyID = 0;
AmountRanges GetMonsterRewards(const ResourceUnit& monster);
