#pragma once
#include <string>

class Node;

std::string WordsOn(const Node& node);  // of all labels that are active, as they were written, a line each
