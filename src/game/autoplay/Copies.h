#pragma once
#include <functional>
#include <string>
#include <vector>

// What `work` says, in a copy of this process that is gone afterwards: so many things can be tried from one state.
// "failed: ..." when it throws or crashes, nothing when it takes longer.
std::vector<std::string> InACopy(unsigned mostSeconds, const std::function<std::vector<std::string>()>& work);
