#pragma once
// What client and servers alike read from the record of an owned item and its entry of the game tables.
#include <cstdint>
#include <vector>

struct AddItemGroup;
struct ResourceItem;
namespace network {
class TItem;
}

const ResourceItem* GetData(const network::TItem& item);  // null for an id without an entry
int64_t GetItemCount(const network::TItem& item);

int GetMaxLevel(const network::TItem& item);         // with what this one was raised by
bool IsDefaultMaxLevel(const network::TItem& item);  // no further without an extension
int GetOptionLevel(const network::TItem& item);      // at which its main stats are read
int GetMainOptionMaxLevel(const ResourceItem& item);

std::vector<int64_t> GetRegisteredIDs(const network::TItem& item);         // of the orbs and tamas in it
const AddItemGroup* GetDecomposeAddItemGroup(const network::TItem& item);  // when it is taken apart; null for nothing
