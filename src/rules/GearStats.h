#pragma once
#include <vector>

#include "net/messages/Names.h"

void AddPiece(const network::TItem& item, std::vector<float>& stats);  // while it is worn; a broken one adds nothing
