#include "shell/player/ProgressReports.h"

#include "net/Client.h"
#include "net/messages/players.pb.h"

void ReportProgress(int achievementID, int param1) {
  network::AchievementUpdated report;
  report.mutable_achievement()->set_id(achievementID);
  report.mutable_achievement()->set_param1(param1);
  WorldClient::Get().SendPacket(report);
}

void ReportProgress(std::string_view tag) {
  network::AchievementUpdated report;
  report.set_tag(std::string(tag));
  report.mutable_achievement()->set_param1(1);
  WorldClient::Get().SendPacket(report);
}
