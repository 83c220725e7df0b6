#pragma once
#include <string>
#include <vector>

std::vector<std::string> AllScreens();  // the names of their files
// In a Session: as the screen's SAMPLE says, else by the link alone. Throws when the screen is not open afterwards.
void OpenSample(const std::string& link);
