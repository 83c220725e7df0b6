#pragma once
// The slots of the bag. Its tabs begin as large as the row ItemIDs::INVENTORY says; the player's record of that row
// tells what they have grown to.
#include "net/messages/Names.h"

class Account;
struct ResourceItem;

int SlotsOfTab(Account& account, int tab);                    // see InventoryType
network::TItem* ItemIn(Account& account, int tab, int slot);  // null when it is empty
bool HasRoom(Account& account, const ResourceItem& row);      // for one more of these
void PutIntoBag(Account& account, network::TItem& item);      // into the first free slot, if it needs one
