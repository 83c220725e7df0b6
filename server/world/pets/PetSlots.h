#pragma once
// Which of a player's pets are called out. The player's record has those a second time, each in its slot.
#include <vector>

#include "net/messages/Names.h"

class Account;

// Slots 1 and 2 fight, -1 and -2 support. Both throw a Refusal while the pet is dead.
void CallOut(Account& account, const network::TItem& pet, int slot);
void PutBack(Account& account, const network::TItem& pet);

std::vector<network::TItem*> CalledPets(Account& account);  // as the slots have them
int SlotOf(Account& account, const network::TItem& pet);    // 0 unless it is called out
// Its record among the dispatches; null when it is in no such slot.
const network::TItem* DispatchOf(Account& account, const network::TItem& pet);

bool IsHungry(const network::TItem& pet);  // then it does nothing for its owner
bool IsDead(const network::TItem& pet);
