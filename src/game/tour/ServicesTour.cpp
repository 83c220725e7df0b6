/*
 * Answers the sign-in, store, review and advert dialogs from a gallery, then shows the notices
 * that keep a player out. The gallery road closes each dialog before it taps the next service.
 * ShowInspection serves both a sample and the road of notices, so the two show the same length of
 * time.
 */
#include "core/TimeTexts.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"
#include "shell/GameManager.h"
#include "shell/login/Popup_ServerInspection.h"

ROAD(GalleryServices, .begin = Begin::InGallery) {
  TapOn("Services");
  TapOn("Gallery_Services/SignIn");
  // No field is tapped first, so this relies on the sign-in taking the keyboard when it opens.
  PushWords("Wick");
  TakePicture("sign-in");
  TapOn("Desktop_SignIn/Yes");
  SeesNoMore("Desktop_SignIn");
  TapOn("Gallery_Services/Buy");
  TakePicture("store");
  TapOn("Desktop_Store/Yes");
  SeesNoMore("Desktop_Store");
  TapOn("Gallery_Services/Review");
  TakePicture("review");
  TapOn("Desktop_Review/No");
  SeesNoMore("Desktop_Review");
  TapOn("Gallery_Services/Advert");
  TakePicture("advert");
  TapOn("Desktop_Advert/CloseButton");
  TapOn("Gallery_Services/Close");
  SeesNoMore("Gallery_Services");
}

// One hour, two minutes and five seconds: 3600 + 120 + 5, so no part of the time is zero.
constexpr uint32_t inspectionSeconds = 3725;

static void ShowInspection() {
  GameManager::Get().ShowPopup<Popup_ServerInspection>()->Initialize(uint32_t(worldClock.ServerTime()) +
                                                                     inspectionSeconds);
}

SAMPLE(Popup_ServerInspection) { ShowInspection(); }

// What keeps the player out of the game
ROAD(SystemNotices) {
  OpenLink("Popup_UpdateRequired");
  TakePicture("update");
  TapOn("Popup_UpdateRequired/No");
  TakePicture("update-help");
  TapOn("Popup_Alert/OK");
  ShowInspection();
  // The expected text is made from the same constant as the notice's end, so the two change
  // together.
  Sees("Popup_ServerInspection/~" + Utility::BeautyTimeHHMMSS(inspectionSeconds, 2));
  TakePicture("maintenance");
}
