#include "engine/input/PushInput.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "game/tour/Tour.h"

namespace {

Routine LookAt(std::string dialog, std::string screen) {
  co_await TapOn("Gallery_Dialogs/" + dialog);
  co_await Sees(screen);
  co_await TakePicture(dialog);
}

Routine LookAtAlert(std::string dialog) {
  co_await LookAt(dialog, "Popup_Alert");
  PushKeyStroke(Key::Back);
  co_await SeesNoMore("Popup_Alert");
}

Routine LookAtNotice(std::string dialog, std::string screen) {
  co_await LookAt(dialog, screen);
  co_await SeesNoMore(screen);
}

// To landscape, as large as the picture is wide, and back.
Routine Turn() {
  static Vec2 upright = TheScreen().pixels;
  bool isUpright = TheScreen().pixels == upright;
  TheProgram().window.Resize(int(upright.x), int(isUpright ? upright.x * 9 / 16 : upright.y));
  co_await Frames(2);
}

Routine LookAtAll() {
  for (const char* dialog : {"message", "long message", "question", "countdown", "price", "shop", "sections"}) {
    co_await LookAtAlert(dialog);
  }
  for (const char* dialog : {"toast", "long toast"}) co_await LookAtNotice(dialog, "Popup_Toast");
  for (const char* dialog : {"label", "event label"}) co_await LookAtNotice(dialog, "Popup_CenterLabel");
  co_await LookAtNotice("gift", "Popup_CenterToast");
  co_await LookAtNotice("loading", "Popup_Loading");
  co_await LookAt("input", "Popup_Input");
  PushKeyStroke(Key::Back);
  co_await SeesNoMore("Popup_Input");
}

}  // namespace

STATION(20, Dialogs) {
  co_await TapOn("Dialogs");
  co_await LookAtAll();
  co_await Turn();
  co_await LookAtAll();
  co_await Turn();
  co_await TapOn("Gallery_Dialogs/Close");
  co_await SeesNoMore("Gallery_Dialogs");
}
