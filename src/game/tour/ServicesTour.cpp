#include "engine/input/PushInput.h"
#include "game/tour/Tour.h"

ROAD(GalleryServices, .begin = Begin::InGallery) {
  TapOn("Services");
  TapOn("Gallery_Services/SignIn");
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
