#pragma once
// Which of a player's pets are called out. The player's record has those a second time, each in its slot.
#include <vector>

class Account;
namespace network {
class TItem;
}

// Slots 1 and 2 fight, -1 and -2 support. Both throw a Refusal while the pet is dead.
void CallOut(Account& account, const network::TItem& pet, int slot);
void PutBack(Account& account, const network::TItem& pet);

std::vector<network::TItem*> CalledPets(Account& account);  // as the slots have them
bool IsDead(const network::TItem& pet);
