#pragma once
// For roads and tests that begin as a new player.
#include <string>

constexpr int tutorialMap = 5001;

void PlayTutorial();                                      // all of it, with its pictures
void NameCharacter();                                     // until the tutorial's map is there
void Listen(int lines, const std::string& station = "");  // taps through what speakers say; a picture of the first
void WatchArrival(bool takesPictures = false);  // from the last step on the tutorial's map to the end of the ending
void SkipTutorial();                            // from there to the end, too
