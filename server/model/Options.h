#pragma once
// What makes one piece differ from another of its kind.
#include "data/ResourceItem.h"
#include "net/messages/Names.h"
#include "rules/Rerolls.h"

class Account;

// Of a new one: main option, sub options, element, prefix, sockets and durability, as far as the row has them.
void RollOptions(network::TItem& item, const ResourceItem& row);
// A sub option that it does not have yet, by weight; false when none is left.
bool AddSubOption(network::TItemOption& option, const ResourceItem& row);
bool RaiseSubOption(network::TItemOption& option, const ResourceItem& row);  // any that can rise; false when none can
bool CanRise(const network::TItemWeaponOption& sub, const ResourceItem& row);
float WeightOf(const WeaponOptionGroup& group);  // 0 for one that is never drawn

// One piece has become another: an option that was paid for and not decided on yet goes along.
void MoveReroll(Account& account, const network::TItem& before, const network::TItem& after);
