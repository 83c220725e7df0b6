#pragma once
#include <vector>

namespace network {
class TItem;
}

void AddPiece(const network::TItem& item, std::vector<float>& stats);  // what it adds while it is worn
