#include "engine/input/PushInput.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "game/tour/Tour.h"

namespace {

constexpr std::pair<const char*, const char*> dialogs[] = {
    {"message", "Popup_Alert"},
    {"long message", "Popup_Alert"},
    {"question", "Popup_Alert"},
    {"countdown", "Popup_Alert"},
    {"price", "Popup_Alert"},
    {"shop", "Popup_Alert"},
    {"sections", "Popup_Alert"},
    {"toast", "Popup_Toast"},
    {"long toast", "Popup_Toast"},
    {"label", "Popup_CenterLabel"},
    {"event label", "Popup_CenterLabel"},
    {"gift", "Popup_CenterToast"},
    {"loading", "Popup_Loading"},
    {"input", "Popup_Input"},
    {"help", "Popup_Text"},
    {"language", "Popup_Language"},
    {"terms", "Popup_Policy"},
    {"delete account", "Popup_DeleteAccount"},
};

Routine LookAtAll() {
  for (auto [dialog, screen] : dialogs) {
    co_await TapOn("Gallery_Dialogs/" + std::string(dialog));
    co_await Sees(screen);
    co_await TakePicture(dialog);
    PushKeyStroke(Key::Back);  // what is a notice goes by itself
    co_await SeesNoMore(screen);
  }
}

Routine Resize(Vec2 pixels) {
  TheProgram().window.Resize(int(pixels.x), int(pixels.y));
  co_await Frames(2);
}

}  // namespace

STATION(20, Dialogs) {
  co_await TapOn("Dialogs");
  co_await LookAtAll();
  Vec2 upright = TheScreen().pixels;
  co_await Resize({upright.x, upright.x * 9 / 16});  // on its side, as large as the picture is wide
  co_await LookAtAll();
  co_await Resize(upright);
  co_await TapOn("Gallery_Dialogs/Close");
  co_await SeesNoMore("Gallery_Dialogs");
}
