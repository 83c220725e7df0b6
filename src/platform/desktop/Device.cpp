// What each system says or does in its own way. On a phone:
//   GetDeviceID     Android: Settings.Secure.ANDROID_ID. iOS: identifierForVendor
//   GetDeviceModel  Android: Build.MODEL. iOS: the machine of uname
//   SetLandscape    Android: setRequestedOrientation. iOS: supportedInterfaceOrientations
// and the phone's form tells the engine of what covers the screen: SetScreenKeyboardHeight for its keyboard, the insets
// of SetScreen for its camera.
#include <fmt/format.h>
#include <sys/utsname.h>

#include <random>

#include "engine/frame/Tween.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/PlatformManager.h"
#include "platform/desktop/Forms.h"

constexpr const char* deviceKey = "DEVICE_ID";

static utsname System() {
  utsname names{};
  uname(&names);
  return names;
}

std::string NewID() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}", random(), random());
}

// Each player's folder is a device of its own, so that two games side by side are two.
std::string PlatformManager::GetDeviceID() {
  std::string id = Secrets().Get(deviceKey);
  if (!id.empty()) return id;
  id = NewID();
  Secrets().Set(deviceKey, id);
  return id;
}

std::string PlatformManager::GetDeviceModel() { return System().machine; }

std::string PlatformManager::GetSystemName() { return fmt::format("{} {}", System().sysname, System().release); }

void PlatformManager::Vibrate() { Shake(SceneCanvas(), 0.2f, 12); }

void PlatformManager::SetLandscape(bool isLandscape) {
  Window& window = TheProgram().window;
  Vec2 size = window.Size() / window.PixelsPerPoint();
  if ((size.x > size.y) != isLandscape) window.Resize(int(size.y), int(size.x));
}
