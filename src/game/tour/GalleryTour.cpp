/*
 * These roads begin in the gallery itself and open its pages by their rows. The first visits nine
 * pages in turn, while the other two work the controls on a page and look at what changes. A page
 * is closed before the next is opened.
 */
#include "game/tour/Tour.h"

// Every page by its row, and out again by its close button.
ROAD(Gallery, .begin = Begin::InGallery) {
  Sees("Gallery");
  TakePicture("gallery");
  for (std::string page : {"Buttons", "Controls", "Rows", "Bag", "Cells", "Texts", "Layouts", "Field", "Motion"}) {
    TapOn("Gallery/" + page);
    Sees("Gallery_" + page);
    TakePicture("gallery-" + page);
    TapOn("Gallery_" + page + "/Close");
    SeesNoMore("Gallery_" + page);
  }
}

ROAD(GalleryReacts, .begin = Begin::InGallery) {
  TapOn("Gallery/Texts");
  TapOn("Gallery_Texts/LanguagesTab");
  Sees("Gallery_Texts/Languages");
  TakePicture("gallery-languages");
  TapOn("Gallery_Texts/Close");
  TapOn("Gallery/Motion");
  TapOn("Gallery_Motion/Alert");
  TakePicture("alert");
  TapOn("Gallery_Alert/Yes");
  SeesNoMore("Gallery_Alert");
  TapOn("Gallery_Motion/Close");
  SeesNoMore("Gallery_Motion");
}

ROAD(GalleryCells, .begin = Begin::InGallery) {
  TapOn("Gallery/Real");
  TapOn("Gallery_Real/Stepper/More");
  // Looks for a part of the label: "4K 800" has 800 in it and passes, "3K 600" would not.
  Expect(TextOf("Gallery_Real/Upgrade").find("800") != std::string::npos, "4K 800, the price of four");
  for (std::string tab : {"Items", "Gear", "Figures", "Grades"}) {
    TapOn("Gallery_Real/" + tab + "Tab");
    TakePicture("cells-" + tab);
  }
  TapOn("Gallery_Real/Close");
  SeesNoMore("Gallery_Real");
}
