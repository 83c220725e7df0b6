#pragma once
// For some minutes of each day a player hunts with focus: stronger, and with the drops that are marked `Focus`. It
// pauses in rooms that don't allow it and while the line is lost, and goes on afterwards.

class Account;
class EdgePlayer;

void ToggleFocusHunt(EdgePlayer& player);
bool IsFocused(Account& account);
