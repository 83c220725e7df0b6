#include "platform/PlatformManager.h"

#include <SDL_events.h>
#include <SDL_locale.h>
#include <SDL_stdinc.h>
#include <fmt/ranges.h>

#include <limits>

#include "core/Config.h"
#include "core/LazyLoad.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/files/Threads.h"
#include "engine/frame/Time.h"
#include "engine/object/Node.h"
#include "engine/program/Program.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/text/Fonts.h"
#include "engine/web/Web.h"
#include "platform/Services.h"

namespace {

constexpr const char* languageKey = "Popup_Language_Selected";
constexpr double secondsBetweenReleases = 30;

SystemLanguage systemLanguage = SystemLanguage::English;
std::string ipCountry, pushToken;

// --- what the system says

void HandlePause(bool paused) {
  if (PlatformManager::Paused.exchange(paused) == paused) return;
  LogInfo("The game is {}", paused ? "in the background" : "back");
  if (paused) {
    Preferences().WriteNow();
    Secrets().Save();
  }
  Guard("PlatformManager", "handlePause", [&] { platformHooks.handlePause(paused); });
}

void HandleLowMemory() {
  static double nextRelease = -std::numeric_limits<double>::infinity();
  if (Time().real < nextRelease) return;
  nextRelease = Time().real + secondsBetweenReleases;
  LogInfo("Memory is short");
  platformHooks.releaseMemory();
}

// Hears the events as they come: those of a phone that go to sleep would wait in the queue until it wakes up.
int HearSystem(void*, SDL_Event* event) {
  uint32_t type = event->type == SDL_WINDOWEVENT ? event->window.event : event->type;
  switch (type) {
    case SDL_APP_WILLENTERBACKGROUND:
    case SDL_WINDOWEVENT_MINIMIZED:
      HandlePause(true);
      break;
    case SDL_APP_DIDENTERFOREGROUND:
    case SDL_WINDOWEVENT_RESTORED:
      HandlePause(false);
      break;
    case SDL_APP_LOWMEMORY:
      PostToMain(HandleLowMemory);  // some systems say so on a thread of their own
      break;
  }
  return 0;
}

void HandlePushMessage(const PushMessage& message) {
  if (Utility::IsDebugMode()) platformHooks.showToast("Notification Received: " + message.sender);
}

}  // namespace

void ReleaseCaches() {
  EmptyPools();
  LazyLoad<Node>::UnloadAll();
  TheProgram().sounds.UnloadAll();
}

void PlatformManager::Init() {
  static bool isDone = false;
  if (std::exchange(isDone, true)) return;
  ClearLanguage();
  const std::vector<std::string> fallbacks = FallbackFonts(InstalledFonts());
  LogInfo("Available fallback fonts: {}", fmt::join(fallbacks, ","));
  Fonts().SetFallbacks(fallbacks);
  SDL_AddEventWatch(HearSystem, nullptr);
  Platform().pushMessages->Start(NativeHandlePushToken, HandlePushMessage);
}

Component& PlatformManager::Get() {
  static Ref<Component> instance;
  if (!instance) instance = Always()->Add("[PlatformManager]")->Add<Component>();
  return *instance;
}

const std::string& PlatformManager::GetPushToken() { return pushToken; }

void PlatformManager::NativeHandlePushToken(const std::string& token) {
  pushToken = token;
  platformHooks.handlePushToken(token);
}

void PlatformManager::CreateChannel(const std::string& id, const std::string& name, int importance) {
  Platform().pushMessages->CreateChannel(id, name, importance);
}

void PlatformManager::InitChannel() {
  constexpr int usualImportance = 3;
  constexpr std::pair<const char*, const char*> channels[] = {{"default", "Push_Channel_Default"},
                                                              {"friend", "Push_Channel_Friend"},
                                                              {"clan", "Push_Channel_Clan"},
                                                              {"reward", "Push_Channel_Reward"}};
  for (auto& [id, key] : channels) CreateChannel(id, L(key), usualImportance);
}

// --- language and country

namespace {

struct Locale {
  std::string language, country;
};

// What the player prefers; a device that does not say so speaks English.
Locale DeviceLocale() {
  SDL_Locale* locales = SDL_GetPreferredLocales();
  Locale first = {"en", ""};
  if (locales && locales->language) first = {locales->language, locales->country ? locales->country : ""};
  SDL_free(locales);
  return first;
}

SystemLanguage DeviceLanguage() {
  Locale locale = DeviceLocale();
  return FindLanguage(locale.language, locale.country);
}

// The answer has lines such as "loc=KR".
std::string FindCountry(std::string_view reply) {
  constexpr std::string_view name = "\nloc=";
  size_t start = reply.find(name);
  if (start == reply.npos) return "";
  reply.remove_prefix(start + name.size());
  const size_t end = reply.find('\n');
  return end == reply.npos ? "" : std::string(Utility::Trim(reply.substr(0, end)));
}

}  // namespace

SystemLanguage PlatformManager::GetSystemLanguage() { return systemLanguage; }
std::pair<std::string, SystemLanguage> PlatformManager::GetLanguageWithSystemLanguage() {
  return {GetLanguage(), systemLanguage};
}

bool PlatformManager::IsChinese() {
  using enum SystemLanguage;
  return systemLanguage == Chinese || systemLanguage == ChineseSimplified || systemLanguage == ChineseTraditional;
}

void PlatformManager::ClearLanguage() {
  auto chosen = SystemLanguage(Preferences().GetInt(languageKey, -1));
  systemLanguage = NameOf(chosen).empty() ? DeviceLanguage() : chosen;
  SetLanguage(std::string(NameOf(systemLanguage)));
  Fonts().SetLanguage(GetLanguage());
}

std::string PlatformManager::GetCountry() { return DeviceLocale().country; }
std::string PlatformManager::GetIPCountry() { return ipCountry.empty() ? GetCountry() : ipCountry; }

void PlatformManager::LoadIpCountry() {
  constexpr std::string_view key = "CountryCodeURL";  // content may be without it
  std::string address = L(key);
  if (address.empty() || address == key) return;
  SendWebRequest(nullptr, {.url = address}, [](const WebReply& reply) {
    if (reply.result == WebResult::Ok) ipCountry = FindCountry(reply.body);
  });
}
