#pragma once
// The local servers, as a program of their own that ends with the game, however that ends.
#include <string>

void StartServers(const std::string& command);  // of the shell
void AwaitServers();                            // until they answer, or a few seconds
void StopServers();
void RestartServers(const std::string& options = {});  // with the same command, and these behind it
