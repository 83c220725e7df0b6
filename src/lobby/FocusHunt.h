#pragma once
// A player may hunt with more focus for some time each day. Once that is used up, it pays more to rest.

double FocusBudget();            // seconds of today that were left when the hunt was last switched
int GetRemainFocusHuntSecond();  // those left now; 0 or less when there are none
void GoToAFKPlaza();             // the place for resting, if the tables have one
