/*
 * Moves a stopped clock by hand and checks what countdown texts show and which callbacks they
 * make. The fixture sets the time to 1000, so the targets in the tests are seconds around that
 * number. Each Pass advances the clock and then runs one frame, in which the texts catch up.
 * Callbacks write into one list, whose order shows updates and ends together. Two further tests
 * cover shortened texts and an easing curve.
 */
#include <gmock/gmock.h>

#include "core/Clock.h"
#include "engine/frame/Frame.h"
#include "ui/GlobalData.h"
#include "ui/controls/AnimatedTextDots.h"
#include "ui/offered/TextTruncate.h"
#include "ui/texts/TextTimeLeft.h"
#include "ui/texts/TextTimer.h"

using testing::ElementsAre;

namespace {

class Countdown : public testing::Test {
 protected:
  Countdown() {
    StopClock(1000);
    worldClock = edgeClock = {};
    SampleClock();
    label = Scene()->Add("Time")->Add<Label>();
  }
  ~Countdown() override {
    // The scene goes first, while the list its callbacks refer to still exists. The clock is
    // shared beyond this fixture, so it is set back as well.
    ResetScene();
    FreeDestroyed();
    edgeClock = {};
  }
  void Pass(double seconds) {
    AdvanceClock(seconds);
    RunFrame();
  }

  Label* label;
  std::vector<std::string> calls;
};

}  // namespace

TEST_F(Countdown, SaysTheTimeLeft) {
  auto* left = label->node->Add<TextTimeLeft>();
  left->isEndText = true;
  left->isMarkInfinity = true;
  left->markingLimit = 86400;
  struct Case {
    CountdownType type;
    int count;
    const char* formatKey;
    double seconds;
    std::string text;
  };
  // 3725 seconds are 62 minutes and 5 seconds, or 1 hour, 2 minutes and 5 seconds, as count and
  // type decide. Fractions are rounded up: 0.4 says 1 and -0.4 says 0, while -1 brings the end
  // text.
  for (auto& [type, count, formatKey, seconds, text] :
       {Case{CountdownType::FORMAT_KEY, 2, "", 3725, "62:05"}, Case{CountdownType::FORMAT_KEY, 0, "", 3725, "01:02:05"},
        Case{CountdownType::FORMAT_KEY, 0, "{0}!", 5, "00:00:05!"}, Case{CountdownType::HHMMSS, 2, "", 3725, "1h 2m"},
        Case{CountdownType::NONE, 0, "", 0.4, "1"}, Case{CountdownType::NONE, 0, "", -0.4, "0"},
        Case{CountdownType::NONE, 0, "", -1, "TextTimeLeft_End"}, Case{CountdownType::NONE, 0, "", 1e12, "∞"},
        Case{CountdownType::NONE, 0, "", 86399, "86399"}}) {
    left->type = type;
    left->count = count;
    left->formatKey = formatKey;
    left->SetTargetTimeAt({edgeClock, edgeClock.ServerTime() + seconds});
    EXPECT_EQ(label->Text(), text);
    // The infinity sign is drawn 1.76 times as large. The row after it checks that the size
    // returns to 36.
    EXPECT_FLOAT_EQ(label->font.units, text == "∞" ? 36 * 1.76f : 36);
  }
}

TEST_F(Countdown, EndsOnceForEachTarget) {
  auto* left = label->node->Add<TextTimeLeft>();
  left->SetTargetTimeAt({edgeClock, 990});
  left->SetEndAction(left, [&] { calls.push_back("ended"); });
  EXPECT_THAT(calls, testing::IsEmpty());  // that was over before
  left->SetTargetTimeAt({edgeClock, 1001});
  left->SetUpdateAction(left, [&](int seconds) { calls.push_back(std::to_string(seconds)); });
  // Eight half seconds lead to 1004, three past the target. An update comes when the rounded
  // number changes, not in each frame.
  for (int i = 0; i < 8; i++) Pass(0.5);
  // Setting the same target again repeats the current number, hence the second -3, but does not
  // end it a second time.
  left->SetTargetTimeAt({edgeClock, 1001});
  EXPECT_THAT(calls, ElementsAre("1", "0", "ended", "-1", "-2", "-3", "-3"));
  EXPECT_EQ(label->Text(), "");
}

// The servers' clocks differ, here by an hour.
TEST_F(Countdown, RunsOnTheClockOfItsEnd) {
  edgeClock.ahead = 3600;
  auto* left = label->node->Add<TextTimeLeft>();
  left->formatKey = "";
  for (const ServerClock* clock : {&worldClock, &edgeClock}) {
    // Both show 5 seconds. Measured against the other clock, either target would be off by an
    // hour.
    left->SetTargetTimeAt({*clock, clock->ServerTime() + 5});
    EXPECT_EQ(label->Text(), "00:00:05");
  }
}

TEST_F(Countdown, TellsThePartOfTheWhole) {
  auto* timer = label->node->Add<TextTimer>();
  timer->type = CountdownType::NONE;
  timer->displayTime = DisplayTime::PENDING_TIME;
  timer->appendTotalTime = true;
  timer->SetExpiredCallback(timer, [&] { calls.push_back("expired"); });
  timer->SetStartTimeAt({edgeClock, 900});
  timer->SetTargetTimeAt({edgeClock, 1002});
  // From 900 to 1000 are 100 seconds gone, of 102 in all up to 1002.
  EXPECT_EQ(label->Text(), "100 / 102");
  timer->SetUpdateTimeCallback(
      timer, [&](int pending, int remain) { calls.push_back(std::to_string(pending) + " " + std::to_string(remain)); });
  // The first update was made before any time passed, as it says 100. At 1002 the end replaces the
  // update, and the text stays at the total though the clock runs on to 1005.
  for (int i = 0; i < 5; i++) Pass(1);
  EXPECT_EQ(label->Text(), "102 / 102");
  EXPECT_THAT(calls, ElementsAre("100 2", "101 1", "expired"));
}

TEST_F(Countdown, DotsAloneAreTold) {
  auto* dots = Scene()->Add("Dots")->Add<AnimatedTextDots>();
  auto* left = dots->node->Add<TextTimeLeft>();
  left->SetEndAction(left, [&] { calls.push_back("ended"); });
  left->SetTargetTimeAt({edgeClock, 1001});
  for (int i = 0; i < 5; i++) Pass(0.5);
  EXPECT_THAT(calls, ElementsAre("ended"));
  // Any digit or letter written by the countdown on the same node would fail here. The number of
  // dots is left open.
  EXPECT_EQ(dots->Text().find_first_not_of('.'), std::string::npos);
}

TEST_F(Countdown, WordsWithoutRoomKeepTheirSize) {
  auto* words = Scene()->Add("Words")->Add<TextTruncate>();
  words->node->SetSize({200, 50});
  words->SetText("A very long word on a narrow button");
  Pass(0.1);
  EXPECT_TRUE(words->Text().ends_with("...")) << words->Text();
  EXPECT_LT(words->WishWidth().preferred, 220);
  words->SetText("Short");
  Pass(0.1);
  EXPECT_EQ(words->Text(), "Short");
}

TEST(GlobalData, CurveGoesTooFarAndBack) {
  // At 0.7 the curve is about 4 percent beyond its goal, so whatever uses it must bear values
  // above 1.
  for (auto [time, value] : {std::pair{0.0f, 0.0f}, {0.5f, 0.879f}, {0.7f, 1.042f}, {1.0f, 1.0f}}) {
    EXPECT_NEAR(GlobalData::curve(time), value, 0.001f);
  }
}
