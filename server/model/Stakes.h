#pragma once
// What somebody has put into a game that is not settled yet, and may get back.
#include <cstdint>

class Account;

int64_t AtStake(Account& account, int dataID);
// For tickets that come back by themselves, up to a limit, with those that wait in the mail for room in the bag. Those
// at stake that this replaces are not given back, too.
void FillUp(Account& account, int dataID, int64_t more, int64_t limit);
