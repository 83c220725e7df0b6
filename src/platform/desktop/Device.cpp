// What each system says or does in its own way. On a phone:
//   GetDeviceID     Android: Settings.Secure.ANDROID_ID. iOS: identifierForVendor
//   GetDeviceModel  Android: Build.MODEL. iOS: the machine of uname
//   SetLandscape    Android: setRequestedOrientation. iOS: supportedInterfaceOrientations
// and the phone's form tells the engine of what covers the screen: SetScreenKeyboardHeight for its keyboard, the insets
// of SetScreen for its camera.
#include <sys/utsname.h>

#include "engine/files/Content.h"
#include "engine/frame/Tween.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/storage/ProtectedStore.h"
#include "platform/PlatformManager.h"

...
