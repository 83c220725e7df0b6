#pragma once
// Pets on the field. They keep their owner company, those with a skill fight, and monsters can hurt them.

class EdgeRoom;
struct EdgeUnit;

void CallPets(EdgeRoom& room, EdgeUnit& owner);  // those that are called out and not there; ten times a second
void LosePet(EdgeRoom& room, EdgeUnit& pet);     // it was killed, and stays away for a while

EdgeUnit* OwnerOf(const EdgeRoom& room, const EdgeUnit& unit);  // a player's unit is its own; null for others
bool IsOrBelongsTo(const EdgeUnit& unit, const EdgeUnit& owner);
