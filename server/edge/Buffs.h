#pragma once
// States of units that last for some seconds. What each does to stats is in the tunable BuffStats_BUFFID.
#include <vector>

#include "net/messages/Names.h"

class EdgeRoom;
struct EdgeUnit;

// One that it has already begins anew, and may pile up. 0 seconds: as many as its table says.
void AddBuff(EdgeRoom& room, EdgeUnit& unit, int buffID, double seconds = 0);
void AddBuffs(const network::TUnit& unit, std::vector<float>& stats);
