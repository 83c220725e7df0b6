// A phone may be turned, and have the wrong time. ./play --devices --from all asks the same of every screen.
#include <gmock/gmock.h>

#include "game/autoplay/OtherDevices.h"
#include "tests/Playing.h"

class Devices : public testing::TestWithParam<const char*> {};

TEST_P(Devices, ShowTheSameWheneverTheyAreTurnedAndWhateverTheirClock) {
  Session game;
  EXPECT_THAT(TryOtherDevices(GetParam()), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Of, Devices,
                         testing::Values("lobby", "Popup_ConquestList", "Popup_RegisterEquipment", "Popup_Shop"));
