#pragma once
// The game's log. Never hand it a secret.
#include <fmt/format.h>

#include <string>

enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, const std::string& line);
// Hears every line too, e.g. a test or the crash reports; returns what listened before.
using LogListener = void (*)(LogLevel level, const std::string& line);
LogListener SetLogListener(LogListener listener);

template <class... A>
void LogInfo(fmt::format_string<A...> format, A&&... arguments) {
  WriteLog(LogLevel::Info, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> format, A&&... arguments) {
  WriteLog(LogLevel::Warning, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void LogError(fmt::format_string<A...> format, A&&... arguments) {
  WriteLog(LogLevel::Error, fmt::format(format, std::forward<A>(arguments)...));
}
