#pragma once
#include "net/messages/Names.h"

// Offers to buy a letter of challenge, and hands it to that player in the room.
void Challenge(const network::TPlayer& rival);
