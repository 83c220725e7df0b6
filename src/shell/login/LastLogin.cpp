#include "shell/login/LastLogin.h"

#include <chrono>
#include <optional>

#include "core/Clock.h"
#include "core/Constants.h"
#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "platform/PlatformManager.h"

constexpr const char* form = "%m/%d/%Y %H:%M:%S";  // 12/18/2026 09:05:00

static std::optional<std::tm> Read(const std::string& text) {
  std::tm time{};
  return strptime(text.c_str(), form, &time) ? std::optional(time) : std::nullopt;
}

void RememberLogin() {
  using namespace std::chrono;
  constexpr int longTime = 14;
  DateTime now = worldClock.ServerDateTime();
  std::string stored = Preferences().GetText(Constants::Key::LAST_LOGIN_DATE);
  if (!stored.empty()) {
    auto time = Read(stored);
    if (!time) return LogError("The last login's date is damaged: {}", stored);
    auto passed = duration_cast<days>(now - system_clock::from_time_t(timegm(&*time))).count();
    if (passed > longTime) PlatformManager::LogEvent("Returning_User", {{"Days", int(passed)}});
    if (passed < 1) return;
  }
  time_t seconds = system_clock::to_time_t(time_point_cast<system_clock::duration>(now));
  std::tm parts{};
  char text[32];
  strftime(text, sizeof text, form, gmtime_r(&seconds, &parts));
  Preferences().SetText(Constants::Key::LAST_LOGIN_DATE, text);
  Preferences().Flush();
}
