// What SDL knows of the device, on desktops and phones alike.
#include <SDL_clipboard.h>
#include <SDL_error.h>
#include <SDL_misc.h>
#include <SDL_power.h>
#include <SDL_stdinc.h>
#include <SDL_video.h>

#include <algorithm>

#include "core/Config.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Pixels.h"
#include "engine/files/Content.h"
#include "platform/PlatformManager.h"

constexpr const char* marketKey = "MarketURL_Android";

static void Open(const std::string& url, std::initializer_list<std::string_view> schemes) {
  std::string_view page = std::string_view(url).substr(0, url.find('?'));  // what follows may be the player's own
  const bool isPlain = std::ranges::all_of(url, [](unsigned char c) { return c > ' ' && c != 0x7F; });
  const bool isAllowed = std::ranges::any_of(schemes, [&](auto scheme) { return url.starts_with(scheme); });
  if (!isPlain || !isAllowed) return LogWarning("{} is no address to open", page);
  LogInfo("Opening {}", page);
  const char* display = SDL_GetCurrentVideoDriver();
  if (!display || display == std::string_view("offscreen")) return;  // nobody is there to read it
  if (SDL_OpenURL(url.c_str()) == 0) return;
  LogWarning("{} does not open: {}", page, SDL_GetError());
  platformHooks.showToast(L("OpenURL_Failed", page));
}

float PlatformManager::GetBatteryLevel() {
  int percent = -1;
  SDL_GetPowerInfo(nullptr, &percent);
  return float(percent) / 100;
}

std::string PlatformManager::GetClipboard() {
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void PlatformManager::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void PlatformManager::OpenURL(const std::string& url) { Open(url, {"http://", "https://", "mailto:"}); }
void PlatformManager::OpenWallet(const std::string& request) { Open(request, {"ethereum:"}); }

std::string PlatformManager::GetMarketURL(bool fallback) {
  std::string address = L(marketKey);
  return fallback && address == marketKey ? Config::Get().storePage : address;
}

static PlatformManager::OnImagePicked imagePicked;

void PlatformManager::PickImage(int, int, OnImagePicked onImagePicked) {
  Init();
  imagePicked = std::move(onImagePicked);
}

void PlatformManager::NativePickImage(const std::string& filePath) {
  LogInfo("NativePickImage: {}", filePath);
  const std::optional<std::string> file = ReadFile(filePath);
  if (!file) return LogWarning("{} can't be read", filePath);
  try {
    const Pixels pixels = DecodePicture({reinterpret_cast<const uint8_t*>(file->data()), file->size()});
    if (imagePicked) imagePicked(AddPicture("PickedImage", pixels));
  } catch (const std::exception&) {  // it is no picture
  }
}
