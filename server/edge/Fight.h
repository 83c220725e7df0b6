#pragma once
#include "net/messages/Names.h"

class EdgeRoom;
struct EdgeUnit;

// A hit, with all that follows from it. Without a `weapon` it is made with the one in hand that has the skill.
void Strike(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target, int skillID, const network::TItem* weapon = nullptr);

// One blow that takes all its health, with what follows from any other last blow.
void StrikeDown(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target);
