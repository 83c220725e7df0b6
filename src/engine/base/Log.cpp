#include "engine/base/Log.h"

#include <spdlog/cfg/env.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>

namespace {

std::atomic<LogListener> heard = nullptr;

spdlog::logger& Logger() {
  // Never freed: threads and destructors may log until the process is gone.
  static auto& logger = *new std::shared_ptr([] {
    auto made = spdlog::stderr_color_mt("game");
    made->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    spdlog::cfg::load_env_levels();  // SPDLOG_LEVEL=warn leaves out the lines that only inform
    return made;
  }());
  return *logger;
}

}  // namespace

void WriteLog(LogLevel level, const std::string& line) {
  constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn, spdlog::level::err};
  Logger().log(levels[int(level)], "{}", line);
  if (LogListener listener = heard) listener(level, line);
}

LogListener SetLogListener(LogListener listener) { return heard.exchange(listener); }
