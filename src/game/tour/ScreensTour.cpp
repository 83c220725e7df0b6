/*
 * Opens the dialogs of a gallery one after another and pictures them, first upright and then with
 * the screen on its side. LookAtAll walks the table of dialogs and needs the gallery's dialog page
 * open. The samples open single popups directly, with fixed contents.
 */
#include "engine/input/KeyboardHandler.h"
#include "engine/stage/Stage.h"
#include "game/tour/Tour.h"
#include "lobby/popups/Popup_PowerUp.h"
#include "shell/GameManager.h"
#include "ui/popups/Popup_Text.h"
#include "world/Popup_UnitDialog.h"

// The first name is both the gallery's button and the picture's name, the second the screen that
// must appear. Several rows share a screen.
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
    {"colour", "Popup_ChangeColor"},
    {"help", "Popup_Text"},
    {"language", "Popup_Language"},
    {"terms", "Popup_Policy"},
    {"delete account", "Popup_DeleteAccount"},
};

static void LookAtAll() {
  for (auto [dialog, screen] : dialogs) {
    TapOn("Gallery_Dialogs/" + std::string(dialog));
    Sees(screen);
    TakePicture(dialog);
    if (KeyboardOwner()) PressBack();  // puts that away
    PressBack();                       // what is a notice goes by itself
    // The next row may use the same screen: "long message" follows "message", and its Sees would
    // be met by the old Popup_Alert if that were still open.
    SeesNoMore(screen);
  }
}

SAMPLE(Popup_Alert) { GameManager::Get().ShowAlert(L("Purchase_Kept")); }
SAMPLE(Popup_Text) { GameManager::Get().ShowPopup<Popup_Text>()->Initialize("Popup_Relic_Guide"); }
SAMPLE(Popup_Toast) { GameManager::Get().ShowToast("A full inkwell", 9); }
SAMPLE(Popup_PowerUp) { GameManager::Get().ShowPopup<Popup_PowerUp>()->Initialize(36900, 37278); }
SAMPLE(Popup_UnitDialog) { Popup_UnitDialog::Open()->Initialize(1001, "Careful now!", 9); }

ROAD(GalleryDialogs, .begin = Begin::InGallery) {
  TapOn("Dialogs");
  LookAtAll();
  Vec2 upright = TheScreen().pixels;
  // The height is worked out in whole numbers: a width of 1080 gives 1080 * 9 / 16 = 607, with the
  // half dropped.
  Resize(int(upright.x), int(upright.x) * 9 / 16);  // on its side, as large as the picture is wide
  LookAtAll();
  // Goes back to the size kept before the first Resize, so that the last two pictures are upright
  // again.
  Resize(int(upright.x), int(upright.y));
  TapOn("Gallery_Dialogs/mask");
  TakePicture("mask", 0.3);
  SeesNoMore("Popup_Mask");
  TapOn("Gallery_Dialogs/maintenance");  // closing it ends the game
  TakePicture("maintenance");
}
