#include "core/Config.h"

#include <cstdlib>
#include <pugixml.hpp>

#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/storage/PreferenceStore.h"

namespace {

constexpr std::pair<const char*, std::string Config::*> texts[] = {
    {"ServerHost", &Config::serverHost},
    {"DevelopmentServerHost", &Config::developmentServerHost},
    {"UpdateUrlPrefix", &Config::updateUrlPrefix},
    {"UpdateOriginUrlPrefix", &Config::updateOriginUrlPrefix},
    {"TextKey", &Config::textKey},
    {"StorePage", &Config::storePage},
    {"RewardedAdUnit", &Config::rewardedAdUnit},
    {"CrashReportAddress", &Config::crashReportAddress},
    {"FixHost", &Config::fixHost},
    {"FixEdgeHost", &Config::fixEdgeHost},
    {"FixWebHost", &Config::fixWebHost},
    {"SNSID", &Config::snsID},
    {"StartMap", &Config::startMap},
    {"Language", &Config::defaultLanguage},
};

constexpr std::pair<const char*, int Config::*> numbers[] = {
    {"PacketKey", &Config::packetKey},
    {"FastTextKey", &Config::fastTextKey},
    {"ChainID", &Config::chainID},
};

constexpr const char* debugModeKey = "__TZBSU_IQX_QJANO__";

Config ReadAll() {
  Config config;
  if (auto document = ReadContent("Config.xml")) config.Read(*document);
  if (auto document = ReadContent("Debug.Build.xml")) {
    config.Read(*document);
    LogInfo("Loaded Debug.Build.xml.");
  }
  if (const char* path = std::getenv("CONFIG")) {
    auto document = ReadFile(path);
    config.isForTests = document.has_value();
    if (document)
      config.Read(*document);
    else
      LogError("There is no configuration {}", path);
  }
  return config;
}

Config& Current() {
  static Config config = ReadAll();
  return config;
}

}  // namespace

void Config::Read(std::string_view document) {
  pugi::xml_document xml;
  if (auto result = xml.load_buffer(document.data(), document.size()); !result) {
    LogError("The configuration is damaged: {}", result.description());
  }
  auto find = [&](std::string_view name) {  // the first one, however deep it stands
    return xml.find_node([name](const pugi::xml_node& node) { return name == node.name(); });
  };
  for (auto& [name, field] : texts) {
    if (auto node = find(name)) this->*field = Utility::WithLineBreaks(node.child_value());
  }
  for (auto& [name, field] : numbers) {
    auto node = find(name);
    const auto number = Utility::TryParse<int>(node.child_value());
    if (number) this->*field = *number;
    if (node && !number) LogWarning("The configuration: {} is no number", name);
  }
}

const std::string& Constants::SERVER_HOST() {
  return Utility::IsDebugMode() ? Config::Get().developmentServerHost : Config::Get().serverHost;
}
const std::string& Constants::UPDATE_URL_PREFIX() { return Config::Get().updateUrlPrefix; }
const std::string& Constants::UPDATE_ORIGIN_URL_PREFIX() { return Config::Get().updateOriginUrlPrefix; }

const Config& Config::Get() { return Current(); }

void Config::Override(std::string_view document) {
  Current().isForTests = true;
  Current().Read(document);
}

int CurrentBundleVersion::Fitting() { return Utility::GetVersionInt(version) / 1000 * 1000; }

bool Utility::IsDebugMode() { return Preferences().GetInt(debugModeKey) == 1; }

void Utility::SetDebugMode(bool on) {
  Preferences().SetInt(debugModeKey, on);
  Preferences().Flush();
}
