#include "game/tour/Tour.h"

namespace {

using Look = void (*)();

void LookAtPage(std::string page, Look look) {
  TapOn(page);
  Sees("Gallery_" + page);
  for (Vec2 size : {Vec2{720, 1280}, Vec2{720, 405}}) {
    Resize(int(size.x), int(size.y));
    look();
  }
  Resize(720, 1280);
  TapOn("Gallery_" + page + "/Close");
  SeesNoMore("Gallery_" + page);
}

void LookAtLists() {
  for (const char* tab : {"TabMail", "TabItems", "TabChat", "TabLevels"}) {
    TapOn(tab);
    TakePicture(tab);
  }
}

void LookAtTabs() {
  for (const char* tab : {"TabPager", "TabChoice"}) {
    TapOn(tab);
    TakePicture(tab);
  }
}

void LookAtPresses() { TakePicture("presses"); }

}  // namespace

ROAD(GalleryLists, .begin = Begin::InGallery) {
  LookAtPage("Lists", LookAtLists);
  LookAtPage("Tabs", LookAtTabs);
  LookAtPage("Presses", LookAtPresses);
}
