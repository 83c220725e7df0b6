#pragma once
#include <string>

class EdgePlayer;

// What a game master types or presses: "/spawn 2001". The same words of anybody else do nothing.
void ObeyCommand(EdgePlayer& me, const std::string& line);
