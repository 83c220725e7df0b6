#include "core/DateManager.h"
#include "core/YearlyDates.h"

#include <gtest/gtest.h>

using namespace std::chrono;

namespace {

struct Dates : testing::Test {
  Dates() { StopClock(Utility::ToSeconds(sys_days(2025y / 1 / 12) + 23h + 59min + 59s)); }
  ~Dates() override { worldClock = {}; }
};

}  // namespace

TEST_F(Dates, HaveTheNumbersOfTheServers) {
  struct Case {
    sys_days day;
    int date, week, fortnight;
  } cases[] = {
      {2020y / 12 / 31, 20201231, 202053, 101026}, {2021y / 1 / 1, 20210101, 202053, 101026},
      {2021y / 1 / 3, 20210103, 202053, 101026},   {2021y / 1 / 4, 20210104, 202101, 101050},
      {2024y / 12 / 29, 20241229, 202452, 101226}, {2024y / 12 / 30, 20241230, 202501, 101225},
      {2025y / 1 / 5, 20250105, 202501, 101225},   {2025y / 1 / 6, 20250106, 202502, 101251},
      {2025y / 1 / 19, 20250119, 202503, 101251},
  };
  for (auto& one : cases) {
    for (DateTime time : {DateTime(one.day), DateTime(one.day + 23h + 59min + 59s)}) {
      EXPECT_EQ(DateManager::GetDate(time), one.date);
      EXPECT_EQ(DateManager::GetYearWeekInteger(time), one.week) << one.date;
      EXPECT_EQ(DateManager::GetYearBiweeklyInteger(time), one.fortnight) << one.date;
    }
  }
}

TEST(Seasons, ComeEveryYearAlsoOverNewYear) {
  const year_month_day first = 1900y / 12 / 1, last = 1900y / 3 / 1;
  auto isOn = [](auto from, auto until, auto day) {
    return Utility::IsWithinDates(DateTime(sys_days(from)), DateTime(sys_days(until)), sys_days(day));
  };
  for (auto [day, isWinter] : {std::pair(2027y / 11 / 30, false),
                               {2027y / 12 / 1, true},
                               {2028y / 1 / 1, true},
                               {2028y / 2 / 29, true},
                               {2028y / 3 / 1, false},
                               {2028y / 6 / 1, false}}) {
    EXPECT_EQ(isOn(first, last, day), isWinter) << DateManager::GetDate(sys_days(day));
    EXPECT_EQ(isOn(last, first, day), !isWinter);
    EXPECT_EQ(Utility::EndOf(sys_days(first), sys_days(last), sys_days(day)) > sys_days(day), isWinter);
    EXPECT_TRUE(isOn(first, first, day)) << "a whole year";
  }
  const DateTime evening = sys_days(first) + 18h;
  EXPECT_TRUE(Utility::IsWithinDates(evening, evening + 2h, sys_days(2027y / 12 / 1) + 19h));
  EXPECT_FALSE(Utility::IsWithinDates(evening, evening + 2h, sys_days(2027y / 12 / 1) + 20h));
}

TEST_F(Dates, KnowWhenTheirPeriodsBegan) {
  auto week = [](auto day) { return DateManager::GetDate(DateManager::StartOfWeek(sys_days(day) + 10h)); };
  EXPECT_EQ(week(2025y / 1 / 1), 20241230);
  EXPECT_EQ(week(2025y / 1 / 6), 20250106);
  EXPECT_EQ(week(2025y / 1 / 12), 20250106);
  EXPECT_EQ(DateManager::StartOfWeek(sys_days(2025y / 1 / 6) + 10h, Thursday), sys_days(2025y / 1 / 2));

  auto fortnight = [](auto day) { return DateManager::GetDate(DateManager::StartOfBiweekly(sys_days(day) + 10h)); };
  EXPECT_EQ(fortnight(2025y / 1 / 1), 20241230);
  EXPECT_EQ(fortnight(2025y / 1 / 8), 20250106);
  EXPECT_EQ(fortnight(2025y / 1 / 15), 20250106);
  EXPECT_EQ(fortnight(2024y / 12 / 25), 20241223);

  // The first week of a year stands alone, and so does the last one unless the year has 53, as 2026 has.
  for (std::vector<sys_days> starts :
       {std::vector<sys_days>{2026y / 12 / 21, 2027y / 1 / 4, 2027y / 1 / 11, 2027y / 1 / 25},
        {2027y / 12 / 13, 2027y / 12 / 27, 2028y / 1 / 3, 2028y / 1 / 10, 2028y / 1 / 24}}) {
    for (size_t i = 0; i + 1 < starts.size(); i++) {
      for (sys_days day = starts[i]; day < starts[i + 1]; day += days(1))
        EXPECT_EQ(DateManager::EndOfBiweekly(day + 23h), starts[i + 1]) << DateManager::GetDate(day);
    }
  }

  EXPECT_EQ(DateManager::StartOfNextMonth(sys_days(2024y / 12 / 15)), sys_days(2025y / 1 / 1));
  EXPECT_EQ(DateManager::StartOfNextMonth(sys_days(2024y / 1 / 31) + 5h), sys_days(2024y / 2 / 1));
}

TEST_F(Dates, OfTodayAreTheWorldServers) {
  EXPECT_EQ(DateManager::GetTodayDate(), 20250112);
  worldClock.ahead = 1;
  EXPECT_EQ(DateManager::GetTodayDate(), 20250113);
  EXPECT_EQ(DateManager::GetYearWeekInteger(), 202503);
  EXPECT_EQ(DateManager::GetYearMonthInteger(), 202501);
  EXPECT_EQ(DateManager::GetDayOfWeek(), 6);  // by the device's clock
}

TEST_F(Dates, LimitWhatIsOnOffer) {
  struct Offer {
    std::optional<DateTime> startAt, untilAt;
  };
  DateTime now = worldClock.ServerDateTime();
  EXPECT_TRUE(Utility::CheckStartUntilAt(Offer{}));
  EXPECT_TRUE(Utility::CheckStartUntilAt(Offer{now, now}));
  EXPECT_FALSE(Utility::CheckStartUntilAt(Offer{now + 1ms, {}}));
  EXPECT_FALSE(Utility::CheckStartUntilAt(Offer{{}, now - 1ms}));
  EXPECT_TRUE(Utility::CheckStartUntilAt(Offer{now + 1ms, now - 1ms}, false, false));
  const Offer summer{sys_days(1900y / 6 / 1), sys_days(1900y / 9 / 1)};
  EXPECT_FALSE(Utility::CheckStartUntilAt(summer));
  EXPECT_TRUE(Utility::CheckStartUntilAt(summer, false, true)) << "it comes again";
  EXPECT_TRUE(Utility::CheckStartUntilAt(summer, true, false));
}

TEST_F(Dates, AndSecondsChangeIntoEachOther) {
  EXPECT_EQ(Utility::FromSeconds(0.0625), DateTime(63ms));
  EXPECT_EQ(Utility::FromSeconds(-0.0625), DateTime(-63ms));
  EXPECT_EQ(Utility::ToSeconds(Utility::FromSeconds(1736726399.5)), 1736726399.5);
  EXPECT_GT(Utility::FromSeconds(1e300), Utility::FromSeconds(-1e300));
  EXPECT_EQ(Utility::ToOffsetSeconds(Utility::FromSeconds(1577836800.9)), 0);
  EXPECT_EQ(Utility::ToOffsetSeconds(Utility::FromSeconds(1577836799)), -1);
}

// In New York clocks change on 8 March and on 1 November 2026, while it is morning in UTC.
TEST_F(Dates, OnThePlayersWallFollowTheNightInWhichClocksChange) {
  setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
  tzset();
  for (auto [utc, wall] : {std::pair(sys_days(2026y / 3 / 8) + 6h + 59min, sys_days(2026y / 3 / 8) + 1h + 59min),
                           {sys_days(2026y / 3 / 8) + 7h, sys_days(2026y / 3 / 8) + 3h},
                           {sys_days(2026y / 3 / 9) + 3h + 59min, sys_days(2026y / 3 / 8) + 23h + 59min},
                           {sys_days(2026y / 11 / 1) + 5h + 59min, sys_days(2026y / 11 / 1) + 1h + 59min},
                           {sys_days(2026y / 11 / 1) + 6h, sys_days(2026y / 11 / 1) + 1h},
                           {sys_days(2026y / 11 / 2) + 4h + 59min, sys_days(2026y / 11 / 1) + 23h + 59min}}) {
    EXPECT_EQ(Utility::ToLocalTime(utc), DateTime(wall)) << utc.time_since_epoch().count();
  }
  unsetenv("TZ");
  tzset();
}
