#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

STATION(15, Services) {
  co_await Sees("Services");
  co_await Frames(3);
  co_await Swipe({0, -400}, {0, 200}, 0.3);
  co_await RealSeconds(1);
  co_await TapOn("Services");
  co_await TapOn("Gallery_Services/SignOut");  // of an earlier tour
  co_await TapOn("Gallery_Services/SignIn");
  PushWords("Wick");
  co_await TakePicture("sign-in");
  co_await TapOn("Desktop_SignIn/Yes");
  co_await SeesNoMore("Desktop_SignIn");
  co_await TapOn("Gallery_Services/Buy");
  co_await TakePicture("store");
  co_await TapOn("Desktop_Store/Yes");
  co_await SeesNoMore("Desktop_Store");
  co_await TapOn("Gallery_Services/Review");
  co_await TakePicture("review");
  co_await TapOn("Desktop_Review/No");
  co_await SeesNoMore("Desktop_Review");
  co_await TapOn("Gallery_Services/Advert");
  co_await TakePicture("advert");
  co_await TapOn("Desktop_Advert/CloseButton");
  co_await TapOn("Gallery_Services/Close");
  co_await SeesNoMore("Gallery_Services");
}
