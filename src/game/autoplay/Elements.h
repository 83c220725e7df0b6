#pragma once
// Finds what a player sees, by the paths that Steps.h explains.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Node.h"

std::vector<Node*> FindActive(std::string_view path);  // also what is scrolled away or covered
std::vector<Node*> FindShown(std::string_view path);   // those on the screen
bool IsTappable(const Node& node);                     // nothing lies above its middle
std::vector<Node*> TapTargets();                       // whatever takes a tap now
// Turns the lists of the screen in front half a page further, for what they have not made yet. Once all are at their
// end, they go back to the top, and it returns false.
bool TurnLists();
// As the screen in front has opened, and then on the other pages of its tabs. It comes back to the first one.
void OnEachPage(const std::function<void()>& look);

std::string WordsOf(const Node& node);  // of all its labels, a line each
std::string PathOf(const Node& node);   // the last few names
