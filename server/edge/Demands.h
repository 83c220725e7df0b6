#pragma once
// For whom a map is meant, and how strong that makes its monsters: lists and curves in tables/GameData/field.xml.
struct EdgeUnit;
struct ResourceMap;

// The players of server/Prepared.h and server/Wayfarer.h. docs/balance.md fights as them.
enum class Hero { PLAIN, NEWCOMER, WAYFARER, SETTLED };

Hero MeantFor(const ResourceMap& map, int level);  // a tower is climbed for long
void Strengthen(EdgeUnit& monster, const ResourceMap& map);
