#pragma once
// What units do by themselves, one function for each habit. They are called ten times a second.
#include "server/edge/Places.h"

class EdgePlayer;
struct ResourceSkill;

// Goes for players, and what they guard, who come near or hurt it, until they are dead or too far from its home.
void Hunt(EdgeRoom& room, EdgeUnit& unit);
// A field's boss that goes about leaves it to those who have never beaten it to begin, and is at peace with whom it has
// felled. So are their pets.
bool LeavesAlone(const EdgeRoom& room, const EdgeUnit& boss, const EdgePlayer& player);
void HuntAloud(EdgeRoom& room, EdgeUnit& unit);  // the same, and now and then it says a line to them
// Of players' characters: health and mana come back.
void Recover(EdgeRoom& room, EdgeUnit& unit);
void Wander(EdgeRoom& room, EdgeUnit& unit);  // here and there around home, with rests; stays for players who come near
void LiveInNest(EdgeRoom& room, EdgeUnit& unit);  // the same, and now and then those of a nest put their heads together

// It stops and casts; the clients report what that hits.
void Cast(EdgeRoom& room, EdgeUnit& unit, const EdgeUnit& prey, const ResourceSkill& skill);
