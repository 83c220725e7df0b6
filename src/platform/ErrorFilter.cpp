#include "platform/ErrorFilter.h"

#include "platform/PlatformManager.h"

constexpr int highestThreshold = 65536;
constexpr size_t mostKnown = 1000;

bool PlatformManager::IsInvalidMessage(std::string_view message) {
  auto has = [&](std::string_view words) { return message.find(words) != message.npos; };
  return has("Failed to register for remote notifications") ||
         (has("Screen position out of view frustum") && has("(Camera rect 0 0 450 800)"));
}

bool ErrorFilter::Passes(const std::string& message) {
  if (PlatformManager::IsInvalidMessage(message)) return false;
  auto [entry, isNew] = seen.try_emplace(message);
  Seen& error = entry->second;
  if (!isNew) {
    if (++error.sinceSent < error.threshold) return false;
    if (error.threshold < highestThreshold) error.threshold *= 2;
  }
  error.sinceSent = 0;
  if (seen.size() > mostKnown) seen.clear();
  return true;
}
