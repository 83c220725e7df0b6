#pragma once

class EdgeRoom;
struct EdgeUnit;

// One blow that takes all its health, with what follows from any other last blow.
void StrikeDown(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target);
