#pragma once
#include <cstdint>
#include <vector>

namespace network {
class TItem;
}

// Some currencies are also counted in hundred millions, under an id of their own. Any other id stands for itself.
struct PlainCurrency {
  int dataID;
  int64_t factor = 1;
};
PlainCurrency ToPlainCurrency(int dataID);

// The item whose newly rolled option waits for the player's yes or no, as the re-roll ticket's record holds it; 0:
// none.
int64_t RerollTargetID(const network::TItem& ticket);
void SetRerollTargetID(network::TItem& ticket, int64_t id);

// Writes it to `int64_count`, and to `count` as far as that holds it.
void SetAmount(network::TItem& item, __int128 amount);

namespace Utility {

// Makes a list of received items fit to be shown: sorted, without empty ones, each with its amount in `int64_count`
// (and in `count` as far as that holds it), and currencies that are counted in hundred millions as the plain ones.
void UpdateAddItems(std::vector<network::TItem>& items);

}  // namespace Utility
