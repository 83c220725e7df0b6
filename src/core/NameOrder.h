#pragma once
// Names in lists stand in the same place whatever their letters' case and accents.
#include <string>
#include <string_view>

namespace Utility {

std::string NameOrder(std::string_view name);  // sorts names, compared as it is

}  // namespace Utility
