#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What `work` says, in a copy of this process that is gone afterwards: so many things can be tried from one state.
// "failed: ..." when it throws, `crashed` when it crashes, nothing when it takes longer.
constexpr std::string_view crashed = "failed: the game has crashed";
std::vector<std::string> InACopy(unsigned mostSeconds, const std::function<std::vector<std::string>()>& work);
