// Errors in the log become reports, on their way through the filter and without secrets.
#include <atomic>
#include <deque>
#include <exception>
#include <mutex>

#include "core/Config.h"
#include "core/EventBus.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/Threads.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/ErrorFilter.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

namespace {

constexpr size_t linesBefore = 20;

std::atomic<LogListener> nextListener = nullptr;

struct Heard {
  std::mutex mutex;
  ErrorFilter filter;
  std::deque<std::string> lines;  // the newest last
};
Heard& heard = *new Heard;  // never freed: threads may log until the process is gone

void Send(ErrorReport report) {
  report.message = Secrets().Conceal(report.message);
  for (std::string& line : report.before) line = Secrets().Conceal(line);
  LogWarning("An error report is being sent");
  Platform().crashReports->Send(report);
}

// What is logged while an exception is handled tells of it. Only those are thinned out.
bool IsReported(const std::string& line) {
  return std::current_exception() ? heard.filter.Passes(line) : !PlatformManager::IsInvalidMessage(line);
}

void HearLog(LogLevel level, const std::string& line) {
  if (LogListener listener = nextListener) listener(level, line);
  std::lock_guard lock(heard.mutex);
  auto& lines = heard.lines;
  // Any thread may log, but secrets and services belong to the main one.
  if (level == LogLevel::Error && IsReported(line)) {
    PostToMain([report = ErrorReport{line, {lines.begin(), lines.end()}}] { Send(report); });
  }
  lines.push_back(line);
  if (lines.size() > linesBefore) lines.pop_front();
}

}  // namespace

void PlatformManager::InitCrashReporting() {
  static bool isStarted = false;
  if (isStarted) return;
  isStarted = Guard("PlatformManager", "InitCrashReporting",
                    [] { Platform().crashReports->Start({.address = Config::Get().crashReportAddress}); });
  if (!isStarted) return;
  nextListener = SetLogListener(HearLog);
  EventPublisher::trace = [](GameEventType type, double seconds) {
    Platform().crashReports->Trace(std::string(NameOf(type)), "DispatchEvent", seconds);
  };
}
