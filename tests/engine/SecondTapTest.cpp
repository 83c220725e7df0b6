/*
 * Tests when a tap counts and when it is dropped because the screen has just changed under the
 * finger. The fixture puts a labelled button in the middle, and each test taps it, lets simulated
 * time pass and counts what was heard, often by a second button made over the same area. The
 * pauses carry the meaning: they lie on either side of the waiting times that the input code
 * keeps, so changing one may turn a test into another case.
 */
#include "InputTools.h"
#include "engine/controls/Button.h"
#include "engine/controls/TextInput.h"
#include "engine/controls/Toggle.h"
#include "engine/elements/Label.h"
#include "engine/elements/Pad.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/SeenFirst.h"

namespace {

class SecondTap : public InputTest {
 protected:
  void SetUp() override {
    InputTest::SetUp();
    button = Make<Button>("button", area);
    words = button->node->Add("words")->Add<Label>();
    words->SetText("Raise 164");
    Pass();
  }

  // How many of two taps the button has heard. `change` is what it does.
  int Heard(const std::function<void()>& change, double pause = 0.2, Vec2 beside = {}) {
    int clicks = 0;
    // Counts before `change` runs, and `change` runs at every click that is heard, also at the
    // second.
    button->click.Set(button, [&] { clicks++, change(); });
    Tap({});
    Pass(pause);
    Tap(beside);
    Pass(1);
    button->click.Clear();
    return clicks;
  }
  void Say(const char* text) { words->SetText(text); }

  static constexpr Rect area{-100, -100, 200, 200};
  Button* button = nullptr;
  Label* words = nullptr;
};

TEST_F(SecondTap, IsHeardByAControlThatSaysTheSame) {
  EXPECT_EQ(Heard([] {}), 2);
  // Only the number in the label differs, which counts as saying the same. The next line changes
  // the word itself, and the second tap is dropped.
  EXPECT_EQ(Heard([&] { Say("Raise 1,176"); }), 2);
  EXPECT_EQ(Heard([&] { Say("Cancel"); }), 1);
  Say("Automatic");
  EXPECT_EQ(Heard([&] { Say("Stop"); }, 0.6), 2) << "who waits means it";
  Say("Automatic");
  // 80 units to the side is still on the button, whose edge is at 100, yet far enough from the
  // first tap to count as aimed.
  EXPECT_EQ(Heard([&] { Say("Stop"); }, 0.2, {80, 0}), 2) << "so does who taps elsewhere";

  auto* toggle = Make<Toggle>("toggle", area);
  Pass();
  Heard([] {});
  EXPECT_TRUE(toggle->Value());
}

TEST_F(SecondTap, IsNotHeardByWhatHasComeThere) {
  int bought = 0;
  auto* input = Make<TextInput>("input", {-100, 300, 200, 100});
  auto open = [&] {
    input->Focus();
    auto* question = Make<Button>("question", area);
    question->click.Add(question, [&] { bought++; });
  };
  EXPECT_EQ(Heard(open), 1);
  EXPECT_EQ(bought, 0);
  // The dropped tap does not take the focus from the field either, although it fell outside of it.
  EXPECT_TRUE(input->IsFocused());
  Tap({});
  EXPECT_EQ(bought, 1);

  // Who looks at the finger itself is told as well, also when it means the field.
  Pass(1);
  SceneCanvas()->Find("question")->Destroy();
  // The button removes itself, so that no control is left there and only the state of the finger
  // can be asked.
  button->click.Add(button, [&] { button->node->Destroy(); });
  Tap({});
  EXPECT_FALSE(TouchedAt({}));
  MoveFinger(TouchPhase::Began, {});
  EXPECT_FALSE(PointerWentDown());
  MoveFinger(TouchPhase::Ended, {});
  Pass(1);
  MoveFinger(TouchPhase::Began, {});
  EXPECT_TRUE(PointerWentDown());
}

TEST_F(SecondTap, IsNotHeardWhileTheDeviceStandsStill) {
  int bought = 0;
  button->click.Set(button, [&] {
    auto* question = Make<Button>("question", area);
    question->click.Add(question, [&] { bought++; });
    ScreenHasChanged();
  });
  Tap({});
  // One frame that lasts a full second: enough time by the clock, but the new button has not been
  // on screen for several frames.
  PassFrame(1);  // in which it was made
  Tap({});
  EXPECT_EQ(bought, 0);
  Pass(1);
  Tap({});
  EXPECT_EQ(bought, 1);
}

// A thumb that hammers, alone or in turn with another one, does not press what its first tap has opened.
TEST_F(SecondTap, IsNotHeardBeforeTheThumbHasRested) {
  for (int fingers : {1, 2}) {
    Pass(1);
    int bought = 0;
    Button* question = nullptr;
    auto open = [&] {
      question = Make<Button>("question", area);
      question->click.Add(question, [&] { bought++; });
      ScreenHasChanged();
    };
    button->click.Set(button, open);
    for (int i = 0; i < 8; i++) {
      Tap({});
      if (fingers == 2) Tap({0, 80});
      // Eight rounds take at least 1.2 seconds, longer than the rest of 0.5 that suffices below.
      // So the wait must count from the latest tap, not from the change of the screen.
      Pass(0.15);
    }
    EXPECT_EQ(bought, 0) << fingers;
    Pass(0.5);
    Tap({});
    EXPECT_EQ(bought, 1) << "who has looked means it";
    // Uncovers the first button for the next round, where Set replaces the listener that refers to
    // variables of this round.
    question->node->Destroy();
  }
}

// Who taps once a second to hurry something on does not buy what appears there by itself.
TEST_F(SecondTap, PaysOnlyForWhatWasSeenForAWhile) {
  const Vec2 elsewhere{300, 300};
  // Only the last place before the offer matters: the third case taps here first, then elsewhere,
  // and counts like the second.
  const std::vector<Vec2> before[] = {{{}}, {elsewhere}, {{}, elsewhere}};
  for (const std::vector<Vec2>& places : before) {
    const bool isOnePlace = places.back() == Vec2{};
    int bought = 0;
    for (Vec2 place : places) Tap(place);
    Pass(0.7);
    auto* offer = Make<Button>("offer", area);
    offer->node->Add<SeenFirst>();
    offer->click.Add(offer, [&] { bought++; });
    Pass(0.3);
    // One second after the last tap, but the offer has been visible for only 0.3 seconds.
    // SeenFirst makes that too short for a finger that was already here.
    Tap({});
    EXPECT_EQ(bought, isOnePlace ? 0 : 1) << "who comes from elsewhere has aimed at it";
    Pass(1);
    Tap({});
    EXPECT_EQ(bought, isOnePlace ? 1 : 2);
    offer->node->Destroy();
    Pass(3);
  }
}

TEST_F(SecondTap, IsAimedAtWhatWasThereBeforeTheScreenChanged) {
  int clicks = 0;
  button->click.Set(button, [&] { clicks++; });
  auto* stick = Make<Pad>("stick", {-100, 300, 200, 200});
  stick->knob = stick->node->Add("knob");
  Pass();
  ScreenHasChanged();
  Tap({});
  // A pad is held and not tapped, so it must react at once even while taps on the button are
  // dropped.
  MoveFinger(TouchPhase::Began, stick->node->GlobalRect().Center());
  EXPECT_EQ(clicks, 0);
  EXPECT_TRUE(stick->IsHeld()) << "it is not tapped";
  MoveFinger(TouchPhase::Ended, stick->node->GlobalRect().Center());
  Tap({});
  EXPECT_EQ(clicks, 0) << "still the same thumb";
  Pass(0.5);
  Tap({});
  EXPECT_EQ(clicks, 1);

  // 0.1 seconds is far below the 0.5 that was needed before; the tap counts because the same
  // button was heard just now.
  Pass(0.1);
  ScreenHasChanged();
  Tap({});
  EXPECT_EQ(clicks, 2) << "what one presses again and again is pressed in any moment";
}

}  // namespace
