#pragma once

// An account is the same however one comes back to it: the line breaks, one signs out and in again, also after a new
// start of the servers, and is here or away at midnight.
// Fails with each record that is not as it was left. ComingBack.cpp lists the few that may change.
void ExpectSameAfterComingBack();

// The same after so many seconds away, but for what the days bring to everybody.
void ExpectSameAfterBeingAway(double seconds);
