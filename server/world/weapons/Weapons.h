#pragma once
#include "net/messages/Names.h"
class Account;

network::TItem& OwnedWeapon(Account& account, int dataID);  // throws a Refusal

void GainWeaponLevel(Account& account, network::TItem& weapon);  // with its option point, and the masters' titles
void AwakenTo(network::TItem& weapon, int step);                 // the last one makes it ultimate
