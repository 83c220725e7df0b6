#pragma once
// Who taps in the moment in which a screen comes or goes has aimed at what was there before, and is not heard.

void ScreenHasChanged();
bool HasScreenJustChanged();
