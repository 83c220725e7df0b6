/*
 * Checks the way of an error from the log to a crash report. The filter holds back repetitions and
 * known noise, stored secrets are blotted out, and reports leave on the main thread. The last test
 * lets a process really crash and reads the file that it leaves behind.
 */
#include <signal.h>

#include "PlatformTest.h"
#include "core/Constants.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/ErrorFilter.h"
#include "platform/desktop/Forms.h"

namespace {

struct FakeCrashReports : CrashReports {
  std::vector<ErrorReport> reports;

  void Start(const CrashReportOptions&) override {}
  void SetUser(const std::string&, const std::string&) override {}
  void Send(const ErrorReport& report) override { reports.push_back(report); }
  void Trace(const std::string&, const std::string&, double, bool) override {}
};

class ErrorReportTest : public PlatformTest {};

}  // namespace

TEST(ErrorFilter, LetsRepeatedErrorsPassLessAndLessOften) {
  ErrorFilter filter;
  std::vector<int> passed;
  for (int i = 1; i <= 70; i++) {
    if (filter.Passes("the same again")) passed.push_back(i);
  }
  // The pause doubles with each pass: 2, 4, 8, 16, then 32 errors further on. The next would be
  // number 127, beyond the 70 sent here.
  EXPECT_EQ(passed, std::vector({1, 3, 7, 15, 31, 63}));

  for (int i = 0; i < 1000; i++) EXPECT_TRUE(filter.Passes("number " + std::to_string(i)));
  EXPECT_TRUE(filter.Passes("the same again"));  // so many others came that it is forgotten

  EXPECT_FALSE(filter.Passes("Failed to register for remote notifications: denied"));
  // Held back because of the camera's details; the same beginning without them passes below.
  EXPECT_FALSE(filter.Passes("Screen position out of view frustum (Camera rect 0 0 450 800)"));
  EXPECT_TRUE(filter.Passes("Screen position out of view frustum"));
}

TEST_F(ErrorReportTest, TellsWhatWasLoggedButNoSecrets) {
  auto* service = new FakeCrashReports;
  Platform().crashReports.reset(service);
  PlatformManager::InitCrashReporting();
  // Has to be stored before the lines are logged, as it is the stored value that gets replaced by
  // stars, wherever it occurs in a line.
  Secrets().Set(Constants::Key::SNS_ID, "guest-4711");

  LogInfo("signing in with guest-4711");
  // After the join the error has surely been logged, so an empty list means that it waits and not
  // that it is late.
  std::thread([] { LogError("the server refused guest-4711, twice guest-4711"); }).join();
  EXPECT_TRUE(service->reports.empty());  // until the main thread takes it up
  RunPosted();
  ASSERT_EQ(service->reports.size(), 1);
  EXPECT_EQ(service->reports[0].message, "the server refused ***, twice ***");
  // Earlier lines travel with the report, the latest at the end, and are blotted out in the same
  // way.
  EXPECT_EQ(service->reports[0].before.back(), "signing in with ***");
}

TEST_F(ErrorReportTest, CrashLeavesAFile) {
  // The block runs in a child process, so the crash ends only that one. The empty pattern accepts
  // whatever it prints. Its report lands in the user folder, where this process looks for it
  // afterwards.
  EXPECT_DEATH(
      {
        std::unique_ptr<CrashReports> service = MakeCrashReports();
        service->Start({});
        service->SetUser("5", "Wick");
        raise(SIGSEGV);
      },
      "");
  std::string found;
  for (auto& entry : std::filesystem::directory_iterator(UserFolder() / "reports")) {
    if (entry.path().filename().string().starts_with("crash-")) found = ReadFile(entry.path()).value_or("");
  }
  // The player comes right before the name of the signal, each on a line of its own.
  EXPECT_NE(found.find("player 5 Wick\nSIGSEGV\n"), found.npos) << found;
  EXPECT_NE(found.find("test_platform("), found.npos) << found;  // where it happened
}
