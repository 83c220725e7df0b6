#pragma once
// What a player wears, carries and has called out stands in the record a second time, for others to see. Change only
// the item in the bag: these copies follow by themselves.
#include "net/messages/Names.h"

class Account;
struct ResourceItem;

constexpr int lockedEquipment = 1;  // its EquipmentLock

bool IsEquipment(const ResourceItem& row);  // of the twelve types that have a place in EquipSlot

void Wear(Account& account, const network::TItem& equipment);  // in place of what was there
void TakeOff(Account& account, const network::TItem& item);    // from wherever it is
bool IsSet(Account& account, const network::TItem& item);      // into other equipment, as orbs and tamas are
// Worn, carried, called out, on a dispatch, in a preset for duels, or set into other equipment.
bool IsInUse(Account& account, const network::TItem& item);

void RefreshCopies(Account& account);  // done before the client is told
