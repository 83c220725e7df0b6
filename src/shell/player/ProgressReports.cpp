#include "shell/player/ProgressReports.h"

#include "net/Client.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"

void ReportProgress(int achievementID, int param1) {
  network::AchievementUpdated report;
  report.mutable_achievement()->set_id(achievementID);
  GoalProgress.Set(*report.mutable_achievement(), param1);
  WorldClient::Get().SendPacket(report);
}

void ReportProgress(std::string_view tag) {
  network::AchievementUpdated report;
  report.set_tag(std::string(tag));
  GoalProgress.Set(*report.mutable_achievement(), 1);
  WorldClient::Get().SendPacket(report);
}
