#pragma once
// What client and servers alike read from the record of an owned item and its entry of the game tables.
#include <google/protobuf/repeated_ptr_field.h>

#include <cstdint>
#include <vector>

#include "net/messages/Names.h"

struct AddItemGroup;
struct ResourceItem;

const ResourceItem* GetData(const network::TItem& item);  // null for an id without an entry
int64_t GetItemCount(const network::TItem& item);

bool IsPiece(const ResourceItem& row);  // a thing of its own, which is not paid with but chosen

int GetMaxLevel(const network::TItem& item);         // with what this one was raised by
bool IsDefaultMaxLevel(const network::TItem& item);  // no further without an extension
int GetOptionLevel(const network::TItem& item);      // at which its main stats are read
int GetMainOptionMaxLevel(const network::TItem& item);

std::vector<int64_t> GetRegisteredOrbs(const network::TItem& item);  // the ids of those that sit in it
std::vector<int64_t> GetRegisteredTamas(const network::TItem& item);
const AddItemGroup* GetDecomposeAddItemGroup(const network::TItem& item);  // when it is taken apart; null for nothing

// The item whose newly rolled option waits for the player's yes or no, as the re-roll ticket's record holds it; 0:
// none.
int64_t RerollTargetID(const network::TItem& ticket);
void SetRerollTargetID(network::TItem& ticket, int64_t id);

// --- Amounts

// Some currencies are also counted in hundred millions, under an id of their own. Any other id stands for itself.
struct PlainCurrency {
  int dataID;
  int64_t factor = 1;
};
PlainCurrency ToPlainCurrency(int dataID);

// Writes it to `int64_count`, and to `count` as far as that holds it.
void SetAmount(network::TItem& item, __int128 amount);

// What came in several lots becomes one; pieces stay as they are.
void Gather(google::protobuf::RepeatedPtrField<network::TItem>& items);

namespace Utility {

// Makes a list of received items fit to be shown: sorted, without empty ones, each with its amount in `int64_count`
// (and in `count` as far as that holds it), and currencies that are counted in hundred millions as the plain ones.
void UpdateAddItems(std::vector<network::TItem>& items);

}  // namespace Utility
