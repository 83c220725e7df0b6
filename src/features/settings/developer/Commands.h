#pragma once
// What game masters and clients in debug mode may type into the chat. The edge server hears each of their lines and
// carries out its own commands (server/edge/Commands.cpp); those of the client are in Commands.cpp.
#include <string>

bool RunCheat(const std::string& line);  // true when it was a command, whether it was carried out or not
void SayToEdge(const std::string& line);
