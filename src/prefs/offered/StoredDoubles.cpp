/*
 * Writes doubles as texts that give the same number when read back.
 */
#include "prefs/offered/StoredDoubles.h"

#include <fmt/format.h>

#include "core/Parse.h"
#include "engine/storage/PreferenceStore.h"

std::string Utility::DoubleToString(double target) {
  // 15 digits keep 0.1 short; 0.1 + 0.2 would come back as 0.3, so it gets 17.
  const std::string text = fmt::format("{:.15g}", target);
  return StringToDouble(text) == target ? text : fmt::format("{:.17g}", target);
}

double Utility::StringToDouble(std::string_view target) { return target.empty() ? 0 : Parse<double>(target); }

void Utility::SetDouble(const std::string& key, double value) { Preferences().SetText(key, DoubleToString(value)); }

double Utility::GetDouble(const std::string& key, double defaultValue) {
  return StringToDouble(Preferences().GetText(key, DoubleToString(defaultValue)));
}
