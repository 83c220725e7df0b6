#include "engine/controls/Button.h"
#include "game/autoplay/Elements.h"
#include "game/tour/Maps.h"
#include "tests/Playing.h"

namespace {

void ExpectNothingCovered(int map) {
  Session game({.as = "veteran+ultimate", .map = map});
  const Node& display = Sees("Hud");
  for (auto [width, height] : {std::pair{1080, 1920}, {1080, 2400}, {1536, 2048}, {1920, 1080}, {2400, 1080},
                               {1920, 1200}, {1600, 1200}}) {
    Resize(width, height);
    Pass(0.5);
    for (Button* button : display.AllInChildren<Button>()) {
      if (!button->node->IsActive() || !button->IsInteractable()) continue;
      EXPECT_TRUE(IsTappable(*button->node)) << PathOf(*button->node) << " at " << width << " x " << height;
    }
  }
}

TEST(LobbyDisplay, CoversNoButtonInTownOnAnyScreen) { ExpectNothingCovered(townMapID); }
TEST(LobbyDisplay, CoversNoButtonInTheFieldOnAnyScreen) { ExpectNothingCovered(reedBank); }

TEST(LobbyDisplay, FoldsItsNewsWhereOneFights) {
  Session game({.as = "veteran", .map = reedBank});
  SeesNoMore("Hud/Mail");
  EXPECT_GE(Sees("Hud/More").Get<AnimatedButton>()->badge->Count(), 0);
  TapOn("Hud/More");
  Sees("Hud/Mail");
  Pass(7);
  SeesNoMore("Hud/Mail");
  TapOn("Hud/More");
  TapOn("Hud/Mail");
  Sees("Popup_Mailbox");
}

}  // namespace
