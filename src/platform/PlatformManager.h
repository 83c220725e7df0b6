#pragma once
// Where the game meets the device and the services around it.
#include <atomic>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "core/Format.h"
#include "core/Localization.h"
#include "engine/base/Upcall.h"
#include "platform/Language.h"

class Component;
class Object;
struct Picture;
struct Purchase;

void ReleaseCaches();  // what the engine holds and can load again

// What the platform tells the game, and asks of it. All that lies above this folder, so the shell fills it in.
struct PlatformHooks {
  Upcall<void(const std::string& token)> handlePushToken;
  Upcall<void(bool paused)> handlePause;
  Upcall<void()> releaseMemory = ReleaseCaches;

  Upcall<void(const std::string& text)> showToast;  // for a second
  Upcall<void(const std::string& text, std::function<void()> closed)> showAlert = [](auto&, auto closed) { closed(); };

  // For adverts with a reward
  Upcall<bool()> ownsAdFree;                       // an item tagged AD_FREE that counts now
  Upcall<bool()> isInLobby = [] { return true; };  // the current map is of type LOBBY
  // Runs it a few frames later, in the scene's update
  Upcall<void(std::function<void()>)> giveReward = [](auto give) { give(); };
};
inline PlatformHooks platformHooks;

namespace PlatformManager {

// Once, as soon as there is a Program: sets the language and fonts, and begins to listen to the system.
void Init();
// Lives as long as the program: what has to outlast a scene runs on it.
Component& Get();

// The application is in the background: the phone may stop it at any moment. On a desktop, the window is minimised.
// Any thread may ask.
inline std::atomic<bool> Paused = false;

// --- language and country

// The player's choice, else the device's.
SystemLanguage GetSystemLanguage();
using ::GetLanguage;  // its name
using ::IsKorean;
std::pair<std::string, SystemLanguage> GetLanguageWithSystemLanguage();  // with its name
bool IsChinese();
void ClearLanguage();  // the player has chosen: the setting is read again

std::string GetCountry();    // of the device's settings: "KR", or ""
std::string GetIPCountry();  // of the network address, once LoadIpCountry has found it; else the same
void LoadIpCountry();

// --- the device. Those marked (*) each system does in its own way; they are in desktop/Device.cpp.

std::string GetDeviceID();            // (*) the same from run to run. A phone's own number for this game's maker
std::string GetDeviceModel();         // (*)
std::string GetSystemName();          // (*) with its version
void Vibrate();                       // (*) once, briefly. On a desktop the picture trembles
void SetLandscape(bool isLandscape);  // (*) how the device is to be held. On a desktop the window changes its shape
float GetBatteryLevel();              // 0 to 1; below 0 when there is none
std::string GetClipboard();           // whatever lies there: never show it as rich text
void SetClipboard(const std::string& text);
// In the browser or mail program: http, https and mailto only, since addresses come from texts that are downloaded.
void OpenURL(const std::string& url);
void OpenWallet(const std::string& request);  // "ethereum:...", which only the game itself may write
// The game's page in the store. Where the texts have none: that of the configuration, or without `fallback` their key.
std::string GetMarketURL(bool fallback);

using OnImagePicked = std::function<void(const Picture*)>;
void PickImage(int width, int height, OnImagePicked onImagePicked);  // whatever the player picks next
void NativePickImage(const std::string& filePath);                   // the system's picker says which

// --- what players do

struct EventValue {
  std::string_view name;
  FormatArgument value;
};
// LogEvent("Level_Up", {{"level", level}}). Numbers are counted as numbers, also when they are given as texts.
void LogEvent(const std::string& event, std::initializer_list<EventValue> values = {});
void LogBuyItem(const Purchase& purchase, int itemID, const std::string& itemName, int realPrice);
// Who plays, for analytics, attribution and crash reports: after each login.
void SetUser(int64_t playerID, const std::string& name);

// --- places for services that this build does without: nothing comes of these

inline void LogScreen(const std::string& title) {}
inline void ShowPromotion(const std::string& key) { Init(); }
inline void PostKakaoStory(const std::string& title, const std::string& text, const std::string& url) { Init(); }
inline void ConfirmLastTransaction() { Init(); }
inline void RequestPurchase(int itemID) {}  // the shop has its own
inline void NativeHandleInvitedRoom(const std::string& room) {}

// --- crash reports and push messages, once the texts are loaded

void InitCrashReporting();
bool IsInvalidMessage(std::string_view message);  // known noise of systems, which is never reported
void InitChannel();
// `importance` as the system counts it: 3 is usual. Nothing happens where the system has no channels.
void CreateChannel(const std::string& id, const std::string& name, int importance);
void NativeHandlePushToken(const std::string& pushToken);
// Under which name the servers reach this device; "" until the system has told it. Changes go to handlePushToken too.
const std::string& GetPushToken();

// --- adverts

// Shows an advert and calls back with true once its reward is earned, or with false when there was none to show. Owners
// of an AD_FREE item earn it at once. Outside the lobby there are only `forced` ones: else the player is told so, and
// nothing is called; nor is it when the player closes the advert too soon.
using VideoADCallback = std::function<void(bool)>;
void ShowVideoAD(Object* owner, VideoADCallback callback, bool forced = false);

}  // namespace PlatformManager
