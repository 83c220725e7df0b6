#pragma once
// A player without a plan, on a bad line: taps, holds, drags and types wherever that can be done, while now and then
// a request is refused, a reply is lost or the servers are gone. The same seed does the same again.
#include <string>

// In a Session. Fails on a logged error, a loading indicator that stays, and a screen that cannot be left.
// It begins on that screen, as its SAMPLE opens it, or else in the "lobby".
void MonkeyAround(double seconds, int seed, const std::string& screen);
bool HasWayOut(const std::string& screen);  // false for the few that a signed-in player is not meant to close
