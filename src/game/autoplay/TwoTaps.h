#pragma once
#include <string>

// In a Session: taps whatever can be tapped on this screen, or in the "lobby", and on what one tap there leads to, once
// and twice within 0.2 seconds, from the same state. It prints what only the second tap has done: to the account, so
// also what it has paid, to the screens that are open and what they say, and what it has asked of the servers. It also
// names what can be tapped and does nothing, and arrows that move away from the finger.
void TapAllTwice(const std::string& screen);
