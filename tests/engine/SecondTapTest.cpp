#include "InputTools.h"
#include "engine/controls/Button.h"
#include "engine/controls/TextInput.h"
#include "engine/controls/Toggle.h"
#include "engine/elements/Label.h"
#include "engine/input/Input.h"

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
  EXPECT_EQ(Heard([&] { Say("Raise 1,176"); }), 2);
  EXPECT_EQ(Heard([&] { Say("Cancel"); }), 1);
  Say("Automatic");
  EXPECT_EQ(Heard([&] { Say("Stop"); }, 0.6), 2) << "who waits means it";
  Say("Automatic");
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
  EXPECT_TRUE(input->IsFocused());
  Tap({});
  EXPECT_EQ(bought, 1);

  // Who looks at the finger itself is told as well, also when it means the field.
  Pass(1);
  SceneCanvas()->Find("question")->Destroy();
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

}  // namespace
