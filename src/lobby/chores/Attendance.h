#pragma once
// Rewards for coming by, day after day. The event board has the sheets for them: see LobbyHooks.h.
#include "net/messages/Names.h"

void HandleAttendanceUpdated();  // the item that counts the days has changed
void HandleAttendanceReward(const network::ShowEventAttendance& reward);
