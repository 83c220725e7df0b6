#pragma once
// The local servers, as a program of their own that ends with the game, however that ends.
#include <string>
#include <vector>

// `command` is one of the shell, behind which the options stand. With any of them it is false while others run already.
bool StartServers(const std::string& command, const std::vector<std::string>& options);
bool AwaitServers();  // until they answer, or a few seconds; false when they have ended and no others answer
void StopServers();
