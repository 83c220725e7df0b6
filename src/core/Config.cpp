#include "core/Config.h"

#include <atomic>
#include <cstdlib>
#include <deque>
#include <pugixml.hpp>

#include "core/Parse.h"
#include "core/XmlNodes.h"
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
    {"StoreTitle", &Config::storeTitle},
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
  if (auto document = ReadOwnContent("Config.xml")) config.Read(*document);
  if (auto document = ReadOwnContent("Debug.Build.xml")) {
    if (config.Read(*document)) LogInfo("Loaded Debug.Build.xml.");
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

std::vector<std::string> overrides;

Config ReadWithOverrides() {
  Config config = ReadAll();
  config.isForTests |= !overrides.empty();
  for (const std::string& document : overrides) config.Read(document);
  return config;
}

// The last one counts. The others stay: they may be read on another thread.
auto& configs = *new std::deque<Config>;
std::atomic<const Config*> current = nullptr;

}  // namespace

bool Config::Read(std::string_view document) {
  pugi::xml_document xml;
  if (auto result = xml.load_buffer(document.data(), document.size()); !result) {
    LogWarning("The configuration is damaged: {}", result.description());
    return false;
  }
  bool isSound = true;
  for (auto& [name, field] : texts) this->*field = Utility::GetChildText(xml, name, this->*field);
  for (auto& [name, field] : numbers) {
    try {
      this->*field = Utility::GetChildInt(xml, name, this->*field);
    } catch (const std::exception& error) {
      LogWarning("The configuration's {}: {}", name, error.what());
      isSound = false;
    }
  }
  return isSound;
}

const std::string& Constants::SERVER_HOST() {
  return Utility::IsDebugMode() ? Config::Get().developmentServerHost : Config::Get().serverHost;
}
const std::string& Constants::UPDATE_URL_PREFIX() { return Config::Get().updateUrlPrefix; }
const std::string& Constants::UPDATE_ORIGIN_URL_PREFIX() { return Config::Get().updateOriginUrlPrefix; }

const Config& Config::Get() {
  static const Config& first = Init();
  (void)first;
  return *current;
}

const Config& Config::Init() {
  current = &configs.emplace_back(ReadWithOverrides());
  return *current;
}

void Config::Override(std::string_view document) {
  overrides.emplace_back(document);
  Init();
}

int CurrentBundleVersion::Fitting() { return Utility::GetVersionInt(version) / 1000 * 1000; }

static std::optional<bool> isDebugMode;  // once it was asked

bool Utility::IsDebugMode() {
  if (!isDebugMode) isDebugMode = Preferences().GetInt(debugModeKey) == 1;
  return *isDebugMode;
}

void Utility::SetDebugMode(bool on) {
  isDebugMode = on;
  Preferences().SetInt(debugModeKey, on);
  Preferences().Flush();
}
