#pragma once
// A player may hunt with more focus for some time each day. Once that is used up, it pays more to rest.

int GetRemainFocusHuntSecond();  // of today; 0 or less when there is none
void GoToAFKPlaza();             // the place for resting, if the tables have one
