#pragma once
// What players read before the texts have been downloaded, in the language that the device or the player has chosen.
#include <cstdint>
#include <string>
#include <string_view>

namespace LoginTexts {

std::string_view TouchToStart();
std::string_view PrepareDownload();
std::string_view Connecting();
std::string_view Signing();
std::string_view ConnectFailed();
std::string_view DownloadFailed();
std::string_view LoadFailed();
std::string PrepareDownloadAlert(uint64_t bytes);
std::string_view Downloading(std::string_view pack);
std::string_view Loading(std::string_view pack);

// What questions and opened pages say, as a source for L
const std::string* Find(std::string_view key, bool plain);

// Of the notices that may come that early, which speak Korean and English
std::string_view UpdateRequired();
std::string_view UpdateUnavailable();
std::string_view MoveToStore();
std::string UpdateHelp();
std::string_view UnderMaintenance();
std::string MaintenanceLeft(std::string_view time);

}  // namespace LoginTexts
