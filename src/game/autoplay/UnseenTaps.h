#pragma once
#include <string>

// In a Session on a slow line: taps whatever can be tapped on this screen, or in the "lobby", and names what does
// something later and shows nothing at once, or nothing once the button has come up again: a player taps there twice.
void FindUnseenTaps(const std::string& screen);
