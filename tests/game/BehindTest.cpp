// What is earned while a screen is open is seen on it, and moves nothing that the player has scrolled to, typed or
// chosen. ./play --behind --from all asks the same of every screen; pages of the collection are laid once, on purpose.
#include "game/autoplay/ChangesBehind.h"
#include "tests/Playing.h"

class Behind : public testing::TestWithParam<const char*> {};

TEST_P(Behind, AnOpenScreenWhatChangesIsSeen) {
  Session game;
  EXPECT_THAT(TryChangesBehind(GetParam()), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Of, Behind, testing::Values("Popup_Achievements", "Popup_CreateClan", "Popup_PassiveStats"));
