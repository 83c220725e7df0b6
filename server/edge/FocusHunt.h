#pragma once
// For some minutes of each day a player hunts with focus: stronger, and with the drops that are marked `Focus`.

class Account;
class EdgePlayer;

void ToggleFocusHunt(EdgePlayer& player);
bool IsFocused(Account& account);
