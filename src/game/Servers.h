#pragma once
// The local servers, as a program of their own that ends with the game, however that ends.
#include <string>
#include <vector>

void StartServers(const std::string& command, const std::vector<std::string>& options);  // of the shell, and behind it
bool AwaitServers();  // until they answer, or a few seconds; false when they have ended and no others answer
void StopServers();
