#pragma once
// A crafted weapon waits for its owner's yes as an item tagged REROLL_GACHA, which names the
// group of its row that it will give.
namespace network {
class TItem;
}

void DrawCandidate(network::TItem& underReview);  // by the groups' Percent
