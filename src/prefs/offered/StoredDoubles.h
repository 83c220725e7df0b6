#pragma once
// Numbers with all their digits, kept as texts.
#include <string>
#include <string_view>

namespace Utility {

std::string DoubleToString(double target);       // as short as it can be read back
double StringToDouble(std::string_view target);  // "" is 0; throws for what is no number

void SetDouble(const std::string& key, double value);
double GetDouble(const std::string& key, double defaultValue = 0);

}  // namespace Utility
