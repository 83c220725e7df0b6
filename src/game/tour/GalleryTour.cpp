#include "game/tour/Tour.h"

// Every page by its row, and out again by its close button.
STATION(10, Gallery) {
  co_await Sees("Gallery");
  co_await TakePicture("gallery");
  for (std::string page : {"Buttons", "Controls", "Rows", "Bag", "Cells", "Texts", "Layouts", "Field", "Motion"}) {
    co_await TapOn("Gallery/" + page);
    co_await Sees("Gallery_" + page);
    co_await TakePicture("gallery-" + page);
    co_await TapOn("Gallery_" + page + "/Close");
    co_await SeesNoMore("Gallery_" + page);
  }
}

STATION(11, GalleryReacts) {
  co_await TapOn("Gallery/Texts");
  co_await TapOn("Gallery_Texts/LanguagesTab");
  co_await Sees("Gallery_Texts/Languages");
  co_await TakePicture("gallery-languages");
  co_await TapOn("Gallery_Texts/Close");
  co_await TapOn("Gallery/Motion");
  co_await TapOn("Gallery_Motion/Alert");
  co_await TakePicture("alert");
  co_await TapOn("Gallery_Alert/Yes");
  co_await SeesNoMore("Gallery_Alert");
  co_await TapOn("Gallery_Motion/Explained");
  co_await Sees("Gallery_Motion/Explains");
  co_await TakePicture("tooltip");
  co_await TapOn("Gallery_Motion/Close");
  co_await SeesNoMore("Gallery_Motion");
}

STATION(12, GalleryCells) {
  co_await TapOn("Gallery/Real");
  for (std::string tab : {"Items", "Gear", "Figures", "Grades"}) {
    co_await TapOn("Gallery_Real/" + tab + "Tab");
    co_await TakePicture("cells-" + tab);
  }
  co_await TapOn("Gallery_Real/Close");
  co_await SeesNoMore("Gallery_Real");
}
