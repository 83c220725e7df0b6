#pragma once
// Pets on the field. They keep their owner company, and monsters can hurt them.

class EdgeRoom;
struct EdgeUnit;

void CallPets(EdgeRoom& room, EdgeUnit& owner);  // those that are called out and not there; ten times a second
void LosePet(EdgeRoom& room, EdgeUnit& pet);     // it was killed, and stays away for a while

bool IsOrBelongsTo(const EdgeUnit& unit, const EdgeUnit& owner);
