#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/autoplay/Session.h"

// The highest figure of these screens, each opened as its SAMPLE says. Names the five highest.
double HighestOf(const std::vector<std::string>& screens, const Outset& outset,
                 const std::function<double(const std::string& screen)>& measure);
