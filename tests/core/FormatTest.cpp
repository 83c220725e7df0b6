#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "core/Letters.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"

using namespace Utility;
using namespace std::chrono;

namespace {

// A few texts with a variant for the player's language, and back to English afterwards.
struct Texts : testing::Test {
  Texts() {
    SetTexts([](std::string_view key, bool plain) -> const std::string* {
      static const std::map<std::string, std::string, std::less<>> texts{
          {"Left", "{0} left"},     {"Left_English", "{0} of {2} left"},
          {"Broken", "{1} {"},      {"Title", "Title of all"},
          {"Title_Korean", "제목"}, {"TimeAgo_Day", "d"},
          {"TimeAgo_Days", "ds"},   {"TimeAgo_JustNow", "now"},
          {"Under_F", "under {0}"}, {"Time_Hour", "h"}};
      auto found = plain ? texts.end() : texts.find(std::string(key) + "_" + GetLanguage());
      if (found == texts.end()) found = texts.find(key);
      return found == texts.end() ? nullptr : &found->second;
    });
  }
  ~Texts() override {
    SetTexts(nullptr);
    SetLanguage("English");
  }
};

}  // namespace

TEST(Format, PrintsNumbers) {
  struct Case {
    const char* format;
    FormatArgument value;
    const char* text;
  } cases[] = {
      {"{0}", -5, "-5"},
      {"{0}", INT64_MIN, "-9223372036854775808"},
      {"{0}", UINT64_MAX, "18446744073709551615"},
      {"{0}", 100, "100"},
      {"{0}", 0.1f, "0.1"},
      {"{0}", 1234567.8f, "1234568"},
      {"{0}", 12345678.f, "1.234568E+07"},
      {"{0}", 0.1 + 0.2, "0.3"},
      {"{0}", 1e15, "1E+15"},
      {"{0}", 123456789012345.0, "123456789012345"},
      {"{0}", 0.0001, "0.0001"},
      {"{0}", -0.00001, "-1E-05"},
      {"{0}", -0.0, "0"},
      {"{0}", true, "True"},
      {"{0}", UnitStat::MP_REGEN, "MP_REGEN"},
      {"{0:00}", 7, "07"},
      {"{0:00}", -5, "-05"},
      {"{0:00}", 123, "123"},
      {"{0:D2}", 7, "07"},
      {"{0:X2}", 10, "0A"},
      {"{0:F0}", 2.5, "3"},
      {"{0:F1}", -0.04, "0.0"},
      {"{0:F2}", 1.005f, "1.01"},
      {"{0:F1}", 999.95, "1000.0"},
      {"{0:n0}", 1234567, "1,234,567"},
      {"{0:n1}", -1234.56, "-1,234.6"},
      {"{0:#,##0}", 0, "0"},
      {"{0:#,##0}", 999, "999"},
      {"{0:#,##0}", -1000, "-1,000"},
      {"{0:#,##0.##}", 1234.5, "1,234.5"},
      {"{0:0.##}", 0.005, "0.01"},
      {"{0:0.##}", 0.004, "0"},
      {"{0:0.#}", 9.96, "10"},
      {"{0:0.#%}", 0.1234, "12.3%"},
      {"{0:##0%}", 0.256, "26%"},
      {"{0:0%}", 1, "100%"},
      {"{0: 0.##}", 2.5, " 2.5"},
      {"{0:#}", 0, ""},
      {"{0:.0}", 12.34, "12.3"},
      {"{0:F1}", "text", "text"},
  };
  for (auto& one : cases) EXPECT_EQ(SFormat(one.format, one.value), one.text) << one.format;
}

TEST(Format, PrintsDates) {
  DateTime time = sys_days(2025y / 3 / 7) + 9h + 5min + 3s;
  EXPECT_EQ(SFormat("{0:yyyy-MM-dd HH:mm}", time), "2025-03-07 09:05");
  EXPECT_EQ(SFormat("{0:M/d/yy H:mm:ss}", time), "3/7/25 9:05:03");
  EXPECT_EQ(SFormat("{0}", time), "03/07/2025 09:05:03");
}

TEST(Format, ToldStrictlyOnlySoundTextsPass) {
  struct Case {
    const char *format, *text;
    bool isSound;
  } cases[] = {
      {"{1} and {0}", "b and a{0}", true},
      {"{{{0}}}", "{a{0}}", true},
      {"{2} {0}", "{2} a{0}", false},
      {"{0", "{0", false},
      {"{} {x} }", "{} {x} }", false},
      {"{0 }", "{0 }", false},
      {"{-1}{99999999999999999999}", "{-1}{99999999999999999999}", false},
  };
  for (auto& one : cases) {
    FormatArgument arguments[] = {"a{0}", "b"};
    EXPECT_EQ(SFormat(one.format, arguments), one.text);
    EXPECT_EQ(TryFormat(one.format, arguments).has_value(), one.isSound) << one.format;
  }
}

TEST(Format, ChoosesTheParticlesOfKorean) {
  const struct {
    const char *format, *word, *text;
  } cases[] = {
      {"{0}을(를) 받을까요?", "경단", "경단을 받을까요?"},
      {"{0}을(를) 받을까요?", "차", "차를 받을까요?"},
      {"{0}(으)로", "등불 마을", "등불 마을로"},
      {"{0}(으)로", "갈대 둑", "갈대 둑으로"},
      {"{0}이(가) 부족", "<b>별</b>", "<b>별</b>이 부족"},
      {"Lv.{0}(으)로", "12", "Lv.12로"},
      {"{0}은(는) {0}", "10", "10은 10"},
      {"(a) {0}", "b", "(a) b"},
  };
  for (auto& one : cases) EXPECT_EQ(SFormat(one.format, one.word), one.text);
}

TEST_F(Texts, ThatDoNotFitGiveWayToPlainOnes) {
  EXPECT_EQ(L("Left", 3, 5), "3 left");
  EXPECT_EQ(L("Left"), "{0} of {2} left");
  EXPECT_EQ(L("Broken", 3), "");
  EXPECT_EQ(L("Missing"), "Missing");
  EXPECT_EQ(L(""), "");
  EXPECT_EQ(L("Title"), "Title of all");
  SetLanguage("Korean");
  EXPECT_EQ(L("Title"), "제목");
}

TEST_F(Texts, ShowLargeNumbersInUnits) {
  struct Case {
    std::string text, expected;
  } latin[] = {
      {ToUnitString(0), "0"},
      {ToUnitString(999), "999"},
      {ToUnitString(1000), "1K"},
      {ToUnitString(12345), "12K 345"},
      {ToUnitString(1234567), "1M 234K"},
      {ToUnitString(1000567), "1M"},
      {ToUnitString(1000567, 3), "1M 567"},
      {ToUnitString(1999999, 1), "1M"},
      {ToUnitString(-1500), "-1K 500"},
      {ToUnitString(INT64_MIN), "-9223P 372T"},
      {ToUnitString(UINT64_MAX), "18446P 744T"},
      {ToUnitString(uint64_t(1e18)), "1000P"},
      {ToUnitString(1e20f), "100E"},
      {ToUnitString(-2e27f), "-1999Y 999Z"},
      {ToUnitString(3.4e38f), "339999995214436Y 424Z"},
      {ToUnitString(2.9), "2"},
      {ToUnitString(NAN), "0"},
  };
  for (auto& one : latin) EXPECT_EQ(one.text, one.expected);
  EXPECT_EQ(ToRawUnitValues(uint64_t(5)), (std::vector<UnitValue>{{0, 5}}));
  EXPECT_EQ(ToRawUnitValues(uint64_t(1000567)), (std::vector<UnitValue>{{2, 1}, {1, 0}, {0, 567}}));

  SetLanguage("Korean");
  EXPECT_EQ(ToUnitString(123456789), "1억 2345만");
  EXPECT_EQ(ToUnitString(100000001, 3), "1억 1");
  EXPECT_EQ(ToUnitString(UINT64_MAX), "1844경 6744조");
}

TEST(Letters, BecomeCapitalOnesInAnyLanguage) {
  EXPECT_EQ(Utility::ToTitleCase("élan VITAL"), "Élan VITAL");
  EXPECT_EQ(Utility::ToCamelCase("éLAN VITAL"), "Élan vital");
  EXPECT_EQ(Utility::ToCamelCase("이름"), "이름");
}

TEST(NumberTexts, RoundAsPlayersExpect) {
  EXPECT_EQ(ToMoneyNum(-1234567), "-1,234,567");
  EXPECT_EQ(RoundDown(1.239f, 2), 1.23f);
  EXPECT_EQ(RoundDown(-1.231f, 2), -1.24f);
  EXPECT_EQ(RoundDown(-0.6f, 2), -0.6f);
  EXPECT_EQ(AttachSign(2), "+2");
  EXPECT_EQ(AttachSign(-1.5f), "-1.5");
  EXPECT_EQ(AttachSign(0), "0");
  EXPECT_EQ(AttachSign(1.005f), "+1.01");
  EXPECT_EQ(AttachSign(-0.004f), "0");
  EXPECT_EQ(ToStatString(UnitStat::ATTACK, 12.345f), "+12.34");
  EXPECT_EQ(ToStatString(UnitStat::ATTACK_INTERVAL_PERCENT, 5), "-5%");
  EXPECT_EQ(ToSignificantDigits(1234.5678f, 2), "1200");
  EXPECT_EQ(ToSignificantDigits(1234.5678f, 3), "1230");
  EXPECT_EQ(ToSignificantDigits(999.9f, 2), "1000");
  EXPECT_EQ(ToSignificantDigits(0.012345f, 2), "0.012");
  EXPECT_EQ(GlobalConstants::GetDefensePercent(1), 0.99f);
  EXPECT_EQ(GlobalConstants::GetDefensePercent(1107), 91.71f);
  EXPECT_EQ(GetStat(std::vector{1.0f, 2.0f}, UnitStat::HP_PERCENT), 2);
  EXPECT_EQ(GetStat(std::vector{1.0f, 2.0f}, UnitStat::ATTACK), 0);
  EXPECT_EQ(GetStat(std::vector{1.0f, 2.0f}, UnitStat::UNKNOWN), 0);
}

TEST_F(Texts, ShowDurations) {
  struct Case {
    std::string text, expected;
  } cases[] = {
      {BeautyTime(59), "00:59"},
      {BeautyTime(7200), "120:00"},
      {BeautyTime(86399), "1439:59"},
      {BeautyTime(90061), "1d 1h"},
      {BeautyTime3(0), "00:00:00"},
      {BeautyTime3(3725), "01:02:05"},
      {BeautyTime3(90061), "1d 01:01"},
      {BeautyTimeHHMMSS(3725), "1h 2m 5s"},
      {BeautyTimeHHMMSS(3725, 2), "1h 2m"},
      {BeautyTimeHHMMSS(86405), "1d 5s"},
      {BeautyTimeHHMMSS(3600, 2), "1h"},
      {BeautyTimeHHMMSS(0), "0TimeAgo_Second"},
      {BeautyTimeHHMMSS(-1, 0, true), "TextTimeLeft_End"},
      {BeautyTimeMMSS(7265), "121TimeAgo_Minute 5TimeAgo_Second"},
      {BeautyTimeMMSS(120), "2TimeAgo_Minute"},
      {BeautyTimeMMSS(65, 1), "1TimeAgo_Minute"},
      {BeautyTimeDDHHMM(1500), "1d 1TimeAgo_Hour"},
      {BeautyTimeDDHHMM(1501, 2), "1d 1TimeAgo_Hour"},
      {BeautyTimeDDHHMM(0), ""},
      {BeautyTimeDDHHMM(0, 0, true), "0d 0TimeAgo_Hour 0TimeAgo_Minute"},
      {ToPrettyFormatAgo(59), "now"},
      {ToPrettyFormatAgo(3600), "1TimeAgo_Hour "},
      {ToPrettyFormatAgo(86400), "1d"},
      {ToPrettyFormatAgo(172800), "2ds"},
      {ToPrettyFormat3(0), " 0TimeAgo_Seconds"},
      {ToPrettyFormat3(3605), " 1TimeAgo_Hours 0TimeAgo_Minutes 5TimeAgo_Seconds"},
      {ToPrettyFormat3(172800), " 2ds 0TimeAgo_Hours 0TimeAgo_Minutes"},
      {BeautyTime2(125.25f), "02:05.25"},
      {BeautyTime2(0.29f), "00:00.29"},
      {ToPrettyFormat(59), "Time_JustNow"},
      {ToPrettyFormat(120), "2 Time_Minutes "},
      {ToPrettyFormat(5400, true), "1.5 h "},
      {ToPrettyFormat(86400 + 43199), "1 Time_Day"},
      {ToPrettyFormat(86400 + 43200), "2 Time_Days"},
      {ToLeftTimeFormat(0), ""},
      {ToLeftTimeFormat(86309), "String_TimeLeft"},
      {ToLeftTimeFormat(86310), "String_DayLeft"},
      {TimeHour(3599), "under 1h"},
      {TimeHour(7200), "2h"},
  };
  for (auto& one : cases) EXPECT_EQ(one.text, one.expected);
}
