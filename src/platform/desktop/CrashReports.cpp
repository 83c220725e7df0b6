// Errors go to reports/errors.log. When the program itself crashes, it leaves reports/crash-TIME.log behind: the
// player, the signal and the calls that led there, as addresses that llvm-symbolizer turns into lines.
#include <execinfo.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <signal.h>
#include <unistd.h>

#include <array>
#include <cstring>

#include "core/Config.h"
#include "core/Format.h"
#include "engine/storage/UserFolder.h"
#include "platform/PlatformManager.h"
#include "platform/desktop/Forms.h"
#include "platform/desktop/Journal.h"

namespace {

struct Crash {
  int signal;
  const char* name;
  struct sigaction before;  // who heard it before
};
Crash crashes[] = {{SIGSEGV, "SIGSEGV", {}},
                   {SIGBUS, "SIGBUS", {}},
                   {SIGILL, "SIGILL", {}},
                   {SIGFPE, "SIGFPE", {}},
                   {SIGABRT, "SIGABRT", {}}};

// Prepared in advance: a program that crashes can do little more than write. Never freed: it may crash while it ends.
std::string &crashPath = *new std::string, &situation = *new std::string;
std::array<char, 1 << 16> spareStack;  // for when the usual one is full

void WriteCrash(const char* signal) {
  int file = open(crashPath.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
  if (file < 0) return;
  for (const char* text : {situation.c_str(), "\n", signal, "\n"}) {
    if (write(file, text, strlen(text)) < 0) return;
  }
  void* calls[64];
  backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), file);
  close(file);
}

void HandleCrash(int signal, siginfo_t* info, void* context) {
  for (Crash& crash : crashes) {
    if (crash.signal != signal) continue;
    sigaction(signal, &crash.before, nullptr);
    WriteCrash(crash.name);
    if (crash.before.sa_flags & SA_SIGINFO) return crash.before.sa_sigaction(signal, info, context);
    raise(signal);  // ends the program when this handler returns
  }
}

void HearCrashes() {
  void* call;
  backtrace(&call, 1);  // its first use takes memory, which may not be there later
  stack_t stack{};
  sigaltstack(nullptr, &stack);
  if (stack.ss_flags & SS_DISABLE) {
    stack = {.ss_sp = spareStack.data(), .ss_flags = 0, .ss_size = spareStack.size()};
    sigaltstack(&stack, nullptr);
  }
  struct sigaction action{};
  action.sa_sigaction = HandleCrash;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK;
  for (Crash& crash : crashes) sigaction(crash.signal, &action, &crash.before);
}

class DesktopCrashReports : public CrashReports {
 public:
  void Start(const CrashReportOptions&) override {
    DateTime now = Utility::FromSeconds(Utility::GetSystemTime());
    std::filesystem::create_directories(UserFolder() / "reports");
    crashPath = UserFolder() / "reports" / Utility::SFormat("crash-{0:yyyyMMdd-HHmmss}.log", now);
    SetUser("", "");
    HearCrashes();
  }

  void SetUser(const std::string& id, const std::string& name) override {
    situation = fmt::format("version {}, {}, player {} {}", CurrentBundleVersion::version,
                            PlatformManager::GetSystemName(), id, name);
  }

  void Send(const ErrorReport& report) override {
    std::string text = report.message + "\n  " + situation;
    for (const std::string& line : report.before) text += "\n  before: " + line;
    WriteJournal("errors", text);
  }

  void Trace(const std::string& name, const std::string& operation, double seconds, bool failed) override {
    WriteJournal("traces",
                 fmt::format("{} {}: {:.1f} ms{}", operation, name, seconds * 1000, failed ? ", failed" : ""));
  }
};

}  // namespace

std::unique_ptr<CrashReports> MakeCrashReports() { return std::make_unique<DesktopCrashReports>(); }
