#pragma once
#include <vector>

namespace network {
class TItem;
}

void AddPiece(const network::TItem& item, std::vector<float>& stats);  // while it is worn; a broken one adds nothing
