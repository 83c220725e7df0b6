#include "engine/program/Program.h"
#include "game/tour/Tour.h"

namespace {

using Look = Routine (*)();

Routine LookAtPage(std::string page, Look look) {
  co_await TapOn(page);
  co_await Sees("Gallery_" + page);
  for (Vec2 size : {Vec2{1080, 1920}, Vec2{1080, 608}}) {
    TheProgram().window.Resize(int(size.x), int(size.y));
    co_await Frames(2);
    co_await look();
  }
  TheProgram().window.Resize(1080, 1920);
  co_await Frames(2);
  co_await TapOn("Gallery_" + page + "/Close");
  co_await SeesNoMore("Gallery_" + page);
}

Routine LookAtLists() {
  for (const char* tab : {"TabMail", "TabItems", "TabChat", "TabLevels"}) {
    co_await TapOn(tab);
    co_await TakePicture(tab);
  }
}

Routine LookAtTabs() {
  for (const char* tab : {"TabPager", "TabChoice"}) {
    co_await TapOn(tab);
    co_await TakePicture(tab);
  }
}

Routine LookAtPresses() { co_await TakePicture("presses"); }

}  // namespace

STATION(12, Lists) {
  co_await LookAtPage("Lists", LookAtLists);
  co_await LookAtPage("Tabs", LookAtTabs);
  co_await LookAtPage("Presses", LookAtPresses);
}
