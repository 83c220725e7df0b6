#pragma once
// States of units that last for some seconds. What each does to stats is in the tunable BuffStats_BUFFID.
#include <vector>

class EdgeRoom;
struct EdgeUnit;
namespace network {
class TUnit;
}

void AddBuff(EdgeRoom& room, EdgeUnit& unit, int buffID);  // one that it has already begins anew, and may pile up
void AddBuffs(const network::TUnit& unit, std::vector<float>& stats);
