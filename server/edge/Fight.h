#pragma once

class EdgeRoom;
struct EdgeUnit;
namespace network {
class TItem;
}

// A hit that no client reports, between units that the server leads. `weapon` may be null.
void Strike(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target, int skillID, const network::TItem* weapon);

// One blow that takes all its health, with what follows from any other last blow.
void StrikeDown(EdgeRoom& room, EdgeUnit& attacker, EdgeUnit& target);
