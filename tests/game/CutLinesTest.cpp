// ./play --cut goes on to a change of map and a purchase, cuts each line, and lets it fall silent.
#include "game/autoplay/CutLines.h"

#include <gmock/gmock.h>

#include "tests/Playing.h"

TEST(CutLines, NobodyIsLockedOutOfASignIn) {
  Session game({.line = {.isCut = true}});
  EXPECT_THAT(CutAlong("sign-in", Cut::World, 0), testing::IsEmpty());
}

TEST(CutLines, NobodyIsLockedOutByATap) {
  Session game({.line = {.isPlain = true, .isCut = true}});
  EXPECT_THAT(CutAfterTaps("Popup_Attendance"), testing::IsEmpty());
}
