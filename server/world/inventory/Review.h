#pragma once
// A crafted weapon waits for its owner's yes as an item tagged REROLL_GACHA. `param1` names the group of its row that
// it will give, `param2` is the price of another draw and `param3` counts those.
namespace network {
class TItem;
}

void DrawCandidate(network::TItem& underReview);  // by the groups' Percent
