// What is earned while a screen is open is seen on it, and moves nothing that the player has scrolled to, typed or
// chosen. ./play --behind --from all asks the same of every screen; pages of the collection are laid once, on purpose.
#include <gmock/gmock.h>

#include "core/ItemIDs.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/ChangesBehind.h"
#include "game/autoplay/Samples.h"
#include "tests/Playing.h"

class Behind : public testing::TestWithParam<const char*> {};

TEST_P(Behind, AnOpenScreenWhatChangesIsSeen) {
  Session game;
  EXPECT_THAT(TryChangesBehind(GetParam()), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Of, Behind, testing::Values("Popup_Achievements", "Popup_CreateClan", "Popup_PassiveStats"));

// While a hunt goes on behind them, its finds draw screens anew several times a second.
TEST(BehindAScreen, WhatIsEarnedTakesNoFingerOffAButton) {
  Session game;
  for (const std::string path : {"Popup_JoinConquest/Rewards/Cell#2", "Popup_EquipmentInfo/Durability/Info"}) {
    OpenSample(path.substr(0, path.find('/')));
    Pass(1.5);
    const Vec2 place = Sees(path).GlobalRect().Center();
    PushTouch(0, TouchPhase::Began, place);
    Pass(0.1);
    Give(ItemIDs::UPSTONE, 1);
    PushTouch(0, TouchPhase::Ended, place);
    Sees("Popup_ItemTooltip");
    CloseScreens();
  }
}
