#pragma once
#include <string_view>

// The value of an equation of game data at a level: "2*x^2+10" with x as the level. It may hold numbers, x, x^number,
// + - * / and brackets. Throws when it holds anything else, and when the value is no finite number. What is divided by
// zero becomes 0.
double CalculateEquation(std::string_view equation, int level);
