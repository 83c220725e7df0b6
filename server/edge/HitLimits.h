#pragma once
#include "net/messages/Names.h"

class EdgeRoom;
struct EdgeUnit;

// Whether a hit that a client reports of its own player or pet can be: with a skill that the attacker has, near enough,
// and not more often on one target than the skill can be cast and its shots can touch.
bool CanHit(const EdgeRoom& room, const EdgeUnit& attacker, EdgeUnit& target, int skillID,
            const network::TItem* weapon);
