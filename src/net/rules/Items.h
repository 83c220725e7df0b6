#pragma once
#include <vector>

namespace network {
class TItem;
}

namespace Utility {

// Makes a list of received items fit to be shown: sorted, without empty ones, each with its amount in `int64_count`
// (and in `count` as far as that holds it), and currencies that are counted in hundred millions as the plain ones.
void UpdateAddItems(std::vector<network::TItem>& items);

}  // namespace Utility
