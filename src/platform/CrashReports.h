#pragma once
#include <string>
#include <vector>

struct ErrorReport {
  std::string message;
  std::vector<std::string> before;  // the last lines of the log, oldest first
};

struct CrashReportOptions {
  std::string address;       // of the service, with this game's public key
  float errorShare = 0.25f;  // so many of the reports are sent ...
  float traceShare = 0.01f;  // ... and of the traces
};

// Brings errors and crashes to the game's makers. A phone's form uses the library of such a service, which sends a
// crash when the game starts the next time; it shall not look for a game that hangs, adds no calls to plain messages,
// logs only its own errors, and keeps its files in the system's folder for caches. On a desktop everything is written
// to reports/ in the player's folder.
// What reaches it has passed PlatformManager::InitCrashReporting, which leaves secrets out.
class CrashReports {
 public:
  virtual ~CrashReports() = default;
  virtual void Start(const CrashReportOptions& options) = 0;  // throws when it can't; from now on it notices crashes
  virtual void SetUser(const std::string& id, const std::string& name) = 0;
  virtual void Send(const ErrorReport& report) = 0;
  // How long something took, and whether an error has ended it: each screen that is shown, with the operation
  // "ShowPopup", and a few events, with "DispatchEvent".
  virtual void Trace(const std::string& name, const std::string& operation, double seconds, bool failed = false) = 0;
};
