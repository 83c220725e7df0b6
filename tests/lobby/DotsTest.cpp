// The red dots of the lobby beside the questions that they answer.
#include <gtest/gtest.h>

#include "features/clan/Clan.h"
#include "game/autoplay/Steps.h"
#include "net/messages/clans.pb.h"
#include "shell/BadgeSource.h"

namespace {

// Over the new year and a Monday, for somebody who only checks in with the clan.
TEST(Dots, FollowTheCalendarWhereNothingElseHappens) {
  Session game({.as = "veteran+clanMaster", .at = "2026-12-30 23:59"});
  for (int day = 0; day < 6; day++) {
    EXPECT_EQ(Ask(network::ClanAttendance()).status(), StatusCode::SUCCESS);
    Clan::GetClan(false);
    Pass(2);
    SkipTime(oneHour / 2);
    Pass(10);
    for (const BadgeSource* source : BadgeSource::All()) {
      const bool isShown = source->IsOn();
      source->Refresh();
      EXPECT_EQ(isShown, source->IsOn()) << source->badge << " on day " << day << ", " << source->place.file_name();
    }
    SkipTime(oneDay - oneHour / 2);
  }
}

}  // namespace
