// The first minutes of a new player: the tutorial, guides, quests and the contents guide.
#include "game/tour/Tour.h"
#include "game/tour/TutorialSteps.h"
#include "net/AchIDs.h"
#include "server/model/Goals.h"
#include "shell/PlayState.h"
#include "shell/player/MyPlayer.h"
#include "world/GameContainer.h"

void NameCharacter() {
  TapOn("Popup_SelectCharacter/OK");
  TypeInto("Popup_Input/Input", "Wick");
  TapOn("Popup_Input/OK");
  ArrivesIn(tutorialMap);
}

void Listen(int lines, const std::string& station) {
  for (int line = 0; line < lines; line++) {
    Sees("Tutorial/Dialog2/Next");
    if (line == 0 && !station.empty()) TakePicture(station, 0.1);
    TapOn("Tutorial/Dialog2/Chat");
    Pass(0.2);
  }
}

void WatchArrival(bool takesPictures) {
  ArrivesIn(townMapID);
  Sees("Tutorial/Title");
  Pass(1.5);
  if (takesPictures) TakePicture("title", 0);
  Listen(2, takesPictures ? "welcome" : "");
  WaitFor("the end of the tutorial", [] { return !playState.tutorialEnding; });
}

static void TapInSpotlight(int times, const std::string& station) {
  for (int tap = 0; tap < times; tap++) {
    Sees("Tutorial/Mask/Target");
    Pass(0.6);
    if (tap == 0) TakePicture(station, 0.2);
    TapOn("Tutorial/Mask/Target");
  }
}

static void Fight(const std::string& station, double pictureAfter) {
  TapOn("Hud/Auto");
  Pass(pictureAfter);
  TakePicture(station, 0);
  WaitFor("the end of the fight", [] { return CountShown("Tutorial/Dialog2") > 0; }, 90);
  while (GameContainer::Get()->goAutoModeIndicator->IsActiveSelf()) GameContainer::Get()->ToggleAutoMode();
}

ROAD(Tutorial, .as = "new") {
  NameCharacter();
  Listen(1, "pack");
  Listen(2, "resolve");
  TakePicture("walk");
  Fight("first-fight", 4.5);
  Listen(1);
  TapInSpotlight(1, "growth");
  TapInSpotlight(3, "coins");
  TapInSpotlight(1, "points-tab");
  TapInSpotlight(3, "points");
  Listen(1);
  for (int stat : {1001, 2101}) Expect(MyPlayer::Get()->GetOrCreateItem(stat)->level() == 4, "three levels of a stat");
  Listen(2, "boss");
  Listen(2, "ferryman");
  TapInSpotlight(1, "weapons");
  Listen(1);
  Fight("boss-fight", 2.5);
  Listen(6);
  WatchArrival(true);
  Expect(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED), "that the server knows of the end");
  TakePicture("landing", 3);
}

ROAD(TutorialSkipped, .as = "new") {
  NameCharacter();
  Listen(1);
  TapOn("Tutorial/Skip");
  WatchArrival();
  Expect(HasAchieved(MyAccount(), AchIDs::TUTORIAL_ENDED), "that the server knows of the end");
  TakePicture("skipped", 3);
}
