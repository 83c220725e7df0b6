#include <SDL.h>
#include <fmt/format.h>

#include "InputTools.h"
#include "TestTools.h"
#include "engine/controls/BringIntoView.h"
#include "engine/controls/Button.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/CustomPinchZoomScroller.h"
#include "engine/controls/CustomToggle.h"
#include "engine/controls/DragDrop.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextInput.h"
#include "engine/controls/TouchArea.h"
#include "engine/controls/Turned.h"
#include "engine/files/Content.h"
#include "engine/template/Template.h"

namespace {

// Letters of 10 by 20 in one line from the left.
class TestLabel : public TextHolder {
  FIELDS(TextHolder)
 public:
  std::string text;
  void SetText(std::string_view to) override { text = to; }
  const std::string& Text() const override { return text; }
  Rect Caret(size_t letter) override { return {float(letter) * 10, 0, 0, 20}; }
  size_t LetterAt(Vec2 point) override { return size_t(std::max(point.x / 10 + 0.5f, 0.0f)); }
};
REGISTER(TestLabel)
REGISTER(Plate)

class ControlsTest : public InputTest {
 protected:
  template <class T, class... A>
  void Listen(T* control, const std::string& name, Event<A...>& event) {
    event.Add(control, [this, name](A... arguments) {
      heard.push_back(name);
      ((heard.back() += " " + Text(arguments)), ...);
    });
  }
  template <class A>
  static std::string Text(const A& argument) {
    if constexpr (std::is_floating_point_v<A>) return fmt::format("{:.4g}", argument);
    return fmt::format("{}", argument);
  }
  Lines Heard() { return std::exchange(heard, {}); }

  static Node* Load(const std::string& file) {
    TempFolder folder;
    SetContentFolder(folder.path);
    WriteTestFile(folder / "kit/Sample.xml", file);
    EXPECT_EQ(TemplateProblems("kit/Sample"), Lines{});
    Node* made = Instantiate("kit/Sample", SceneCanvas());
    ForgetTemplates();
    SetContentFolder("content");
    return made;
  }

  Lines heard;
};

// --- buttons

TEST_F(ControlsTest, AHeldButtonRepeatsOnceAFrameAtMost) {
  auto* button = Make<Button>("button", {0, 0, 100, 100});
  button->pressAvailable = true;
  Listen(button, "click", button->onClick);
  Listen(button, "released", button->onButtonReleased);
  Pass();
  MoveFinger(TouchPhase::Began, {50, 50});
  for (int i = 0; i < 11; i++) Pass(0.13);
  EXPECT_EQ(Heard(), Lines{}) << "1.45 seconds";
  Pass(0.06);
  EXPECT_EQ(Heard().size(), 1u);
  for (int i = 0; i < 5; i++) Pass(0.15);
  EXPECT_EQ(Heard().size(), 5u) << "a frame each";
  MoveFinger(TouchPhase::Held, {50, 300});
  EXPECT_EQ(Heard(), Lines{"released false"}) << "leaving it ends the repetition";
  MoveFinger(TouchPhase::Held, {50, 50});
  Pass(1);
  MoveFinger(TouchPhase::Ended, {50, 50});
  EXPECT_EQ(Heard(), Lines{});

  MoveFinger(TouchPhase::Began, {50, 50});
  Pass(0.1);
  MoveFinger(TouchPhase::Held, {50, 300});
  Pass(1);
  MoveFinger(TouchPhase::Held, {50, 50});
  MoveFinger(TouchPhase::Ended, {50, 50});
  EXPECT_EQ(Heard(), (Lines{"click", "released true"})) << "it may come back until the repetition begins";
  MoveFinger(TouchPhase::Began, {50, 50});
  MoveFinger(TouchPhase::Held, {50, 300});
  Pass(2);
  EXPECT_EQ(Heard(), Lines{"released false"});
}

TEST_F(ControlsTest, AButtonClicksBeforeItIsReleasedAndSaysWhenItCanNot) {
  auto* button = Make<Button>("button", {0, 0, 100, 100});
  Listen(button, "pressed", button->onButtonPressed);
  Listen(button, "click", button->onClick);
  Listen(button, "disabled", button->onClickDisabled);
  Listen(button, "released", button->onButtonReleased);
  button->onClick.Add(button, [=] { button->SetInteractable(false); });
  Pass();
  MoveFinger(TouchPhase::Began, {1, 1});
  Pass(0.1);
  EXPECT_FLOAT_EQ(button->node->Scale().x, 0.95f);
  MoveFinger(TouchPhase::Ended, {1, 1});
  EXPECT_EQ(Heard(), (Lines{"pressed", "click", "released true"})) << "it shrinks away from no finger";
  Pass(0.2);
  EXPECT_FLOAT_EQ(button->node->Scale().x, 1);
  Tap({50, 50});
  EXPECT_EQ(Heard(), Lines{"disabled"});
  button->SetInteractable(true);
  MoveFinger(TouchPhase::Began, {50, 50});
  button->SetInteractable(false);
  MoveFinger(TouchPhase::Ended, {50, 50});
  EXPECT_EQ(Heard(), (Lines{"pressed", "released false"}));
  button->SetInteractable(true);
  button->transition = false;
  Tap({50, 50});
  EXPECT_EQ(Heard(), (Lines{"pressed", "released true", "click"}));
}

TEST_F(ControlsTest, AButtonThatIsPressedWhileItGrowsGetsItsWholeSize) {
  auto* button = Make<Button>("button", {0, 0, 100, 100});
  button->node->SetScale(0.5f);
  Pass();
  ScaleTo(button->node, 1, 0.5f);
  Pass(0.1);
  MoveFinger(TouchPhase::Began, {50, 50});
  Pass(1);
  MoveFinger(TouchPhase::Ended, {50, 50});
  Pass(0.3);
  EXPECT_FLOAT_EQ(button->node->Scale().x, 1);
}

// --- values

TEST_F(ControlsTest, ValuesTellOfChangesUnlessTheyAreSilent) {
  auto* slider = Make<Slider>("slider", {0, 0, 200, 50});
  Listen(slider, "slider", slider->onValueChanged);
  Node* fill = slider->node->Add("fill");
  slider->fill = fill;
  slider->Set(7);
  slider->SetSilently(0.5f);
  EXPECT_FLOAT_EQ(fill->AnchorMax().x, 0.5f);
  slider->Set(NAN);
  slider->SetRange(0.25f, 2.25f);
  EXPECT_EQ(Heard(), (Lines{"slider 1", "slider 0", "slider 0.25"}));
  Pass();
  MoveFinger(TouchPhase::Began, {100, 25});
  MoveFinger(TouchPhase::Held, {110, 400});
  MoveFinger(TouchPhase::Ended, {900, 400});
  EXPECT_EQ(Heard(), (Lines{"slider 1.25", "slider 1.35", "slider 2.25"}));

  auto* toggle = Make<CustomToggle>("toggle", {0, 100, 200, 50});
  Listen(toggle, "toggle", toggle->onValueChanged);
  toggle->onObjects = {toggle->node->Add("mark")};
  toggle->SetIsOnWithoutNotify(true);
  EXPECT_TRUE(toggle->onObjects[0]->IsActive());
  Pass();
  Tap({100, 125});
  toggle->Set(false);
  EXPECT_EQ(Heard(), Lines{"toggle false"});
  EXPECT_FALSE(toggle->onObjects[0]->IsActive());
}

TEST_F(ControlsTest, AToggleSoundsWhenAFingerTurnsIt) {
  static int sounds;
  sounds = 0;
  const auto before = std::exchange(controlTurned, [] { sounds++; });
  auto* toggle = Make<CustomToggle>("toggle", {0, 0, 200, 50});
  Pass();
  Tap({100, 25});
  toggle->Set(false);
  toggle->SetInteractable(false);
  Tap({100, 25});
  EXPECT_FALSE(toggle->IsOn());
  EXPECT_EQ(sounds, 1);
  controlTurned = before;
}

TEST_F(ControlsTest, ASwitchThatIsOnLooksSoAlsoWhileNobodyCanTurnIt) {
  Node* toggle = Load(R"xml(<CustomToggle value="true" Surface.look="rest" Surface.contents="Knob">
      <looks name="rest" shift="-28 0"/><looks name="on" shift="28 0"/><Node name="Knob"/>
    </CustomToggle>)xml");
  toggle->Get<CustomToggle>()->SetInteractable(false);
  EXPECT_GT(toggle->Find("Knob")->Position().x, 0);
  EXPECT_EQ(toggle->grey, 1);
}

TEST_F(ControlsTest, AGroupKeepsOneToggleOn) {
  Node* row = Node::New("row");
  auto* group = row->Add<CustomToggleGroup>();
  CustomToggle* toggles[3];
  for (int i = 0; i < 3; i++) {
    toggles[i] = row->Add(std::to_string(i))->Add<CustomToggle>();
    Listen(toggles[i], std::to_string(i), toggles[i]->onValueChanged);
  }
  toggles[0]->SetInteractable(false);
  row->SetParent(SceneCanvas());
  EXPECT_EQ(Heard(), Lines{"1 true"});
  toggles[2]->Set(true);
  EXPECT_EQ(Heard(), (Lines{"1 false", "2 true"}));
  toggles[2]->Set(false);
  EXPECT_EQ(Heard(), Lines{"2 true"}) << "one that must stay on says so again";
  toggles[2]->node->Destroy();
  EXPECT_EQ(Heard(), Lines{"1 true"});
  group->SetAllTogglesOff(false);
  EXPECT_EQ(group->GetFirstActiveToggle(), nullptr);
  EXPECT_EQ(Heard(), Lines{});
}

TEST_F(ControlsTest, ADropDownOpensAboveAllAndClosesBesideIt) {
  Node* screen = Load(R"xml(<Node size="1000">
      <CustomDropdown value="7" size="100 50">
        <options text="one"/><options text="two"/><options text="three"/>
        <Plate inset="0"/>
        <TestLabel name="Caption"/>
        <Column name="List" anchor="bottom" pivot="top" width="100">
          <Button name="Row" height="50"><Plate inset="0"/><TestLabel name="Label"/><Node name="Chosen"/></Button>
        </Column>
      </CustomDropdown>
      <Button name="Behind" inset="0"><Plate inset="0"/></Button>
    </Node>)xml");
  auto* dropDown = screen->GetInChildren<CustomDropdown>();
  Button* behind = screen->Find<Button>("Behind");
  auto caption = screen->Find<TestLabel>("Caption");
  behind->node->SetSiblingIndex(0);
  Listen(dropDown, "chosen", dropDown->onValueChanged);
  Listen(behind, "behind", behind->onClick);
  EXPECT_EQ(caption->text, "three");
  Pass();
  Tap({0, 0});
  EXPECT_TRUE(dropDown->IsOpen());
  Tap({-300, -300});
  EXPECT_FALSE(dropDown->IsOpen());
  Tap({0, 0});
  Wait(0.3);  // a double tap chooses nothing
  Tap({0, -100});
  EXPECT_FALSE(dropDown->IsOpen());
  EXPECT_EQ(Heard(), Lines{"chosen 1"});
  EXPECT_EQ(caption->text, "two");
  dropDown->SetOptions(std::vector<std::string>{"only"});
  EXPECT_EQ(caption->text, "only");
  EXPECT_EQ(Heard(), Lines{});
}

// --- scrolling

class ScrollTest : public ControlsTest {
 protected:
  template <class T = ScrollRectEx>
  T* MakeView(Vec2 size) {
    T* view = Make<T>("view", {-200, -500, 400, 1000});
    Node* content = view->node->Add("content");
    content->SetAnchor({0.5f, 1});
    content->SetPivot({0.5f, 1});
    content->SetSize(size);
    view->content = content;
    Pass();
    Listen(view, "moved", view->moved);
    return view;
  }
};

TEST_F(ScrollTest, TellsOfEveryMovementAndKnowsWhereItIs) {
  ScrollRectEx* view = MakeView({400, 3000});
  EXPECT_FLOAT_EQ(view->Position().y, 1);
  view->SetVerticalPosition(0.25f);
  EXPECT_FLOAT_EQ(view->content->Position().y, 1500);
  EXPECT_EQ(Heard().size(), 1u) << "at once";
  view->content->SetPosition({0, 2000});
  Pass();
  EXPECT_EQ(Heard().size(), 1u);
  Pass();
  EXPECT_EQ(Heard().size(), 0u);
  EXPECT_FLOAT_EQ(view->Position().y, 0);
  view->movement = ScrollMovement::Clamped;
  view->content->SetHeight(2500);
  Pass();
  EXPECT_FLOAT_EQ(view->content->Position().y, 1500) << "it does not hang beyond its new end";
  Node* row = view->content->Add("row");
  row->SetAnchor({0.5f, 1});
  row->SetPosition({0, -1200});
  view->ScrollTo(*row);
  EXPECT_FLOAT_EQ(view->content->Position().y, 700);
  row->SetHeight(200);
  BringToTop(*row, *view);
  EXPECT_FLOAT_EQ(view->content->Position().y, 1100) << "all of it is seen";
  row->SetPosition({0, -100});
  view->ScrollTo(*row);
  EXPECT_FLOAT_EQ(view->content->Position().y, 0);
  view->content->SetHeight(300);
  Pass();
  EXPECT_FLOAT_EQ(view->content->Position().y, 0) << "what fits rests where its pivot says";
}

TEST_F(ScrollTest, ItsBarIsRightInTheFirstPicture) {
  Node* sheet = Load(R"xml(
    <Column size="400 1000" scrolls="true" ColumnScroll.content="Scrolled" ColumnScroll.verticalBar="Way/Bar">
      <Node height="4000"/>
      <Node name="Scrolled" floating="true" anchor="fill top" pivot="0.5 1"/>
      <Node name="Way" floating="true" anchor="fill"><Node name="Bar" anchor="fill"/></Node>
    </Column>)xml");
  Pass();
  EXPECT_FLOAT_EQ(sheet->Find("Bar")->LaidRect().height, 250);
  sheet->Children()[0]->SetHeight(1000.01f);
  Pass();
  EXPECT_FALSE(sheet->Find("Bar")->IsActive()) << "sums of the same sizes may differ by a hair";
}

TEST_F(ScrollTest, GlidesOnAndSwingsBack) {
  ScrollRectEx* view = MakeView({400, 3000});
  auto place = [&] { return view->content->Position().y; };
  view->Run(Swipe({0, 0}, {0, 160}, 0.08));
  while (!PointerWentUp()) Pass();
  EXPECT_GT(place(), 136) << "the way that a tap may tremble does not count";
  float speed = view->Velocity().y;
  EXPECT_GT(speed, 500);
  for (int i = 0; i < 50; i++) Pass();
  EXPECT_NEAR(view->Velocity().y, speed * 0.135f, speed * 0.01f) << "whatever the length of frames";
  EXPECT_GT(place(), 400);
  float before = place();
  MoveFinger(TouchPhase::Began, {0, 400});
  Pass(0.1);
  EXPECT_EQ(place(), before) << "a finger stops it";
  MoveFinger(TouchPhase::Held, {0, -500});
  float pulled = place();
  EXPECT_LT(pulled, 0);
  EXPECT_GT(pulled, before - 876) << "beyond its end it resists";
  Pass(1);
  MoveFinger(TouchPhase::Ended, {0, -500});
  for (int i = 0; i < 60; i++) Pass();
  EXPECT_NEAR(place(), 0, 0.01f);
}

TEST_F(ScrollTest, StaysUnderTheFingerWhileItGrows) {
  ScrollRectEx* view = MakeView({400, 3000});
  MoveFinger(TouchPhase::Began, {0, 0});
  MoveFinger(TouchPhase::Held, {0, 100});
  const float before = view->content->Position().y;
  view->content->SetHeight(3500);
  Pass();
  EXPECT_GT(view->Velocity().y, 0) << "it would be flung down when the finger lets go";
  MoveFinger(TouchPhase::Held, {0, 110});
  EXPECT_FLOAT_EQ(view->content->Position().y, before + 10);
}

TEST_F(ScrollTest, KeepsItsPlaceWhileThePhoneTurns) {
  ScrollRectEx* view = MakeView({400, 3000});
  view->content->SetPosition({0, 500});
  for (float height : {2990.0f, 800.0f}) {  // before the parts beside it have their place, and after
    view->node->SetHeight(height);
    Pass();
  }
  for (int i = 0; i < 60; i++) Pass();
  EXPECT_FLOAT_EQ(view->content->Position().y, 500);
}

TEST_F(ScrollTest, StandsStillWhenItShowsAgain) {
  ScrollRectEx* view = MakeView({400, 3000});
  view->SetVelocity({0, 2000});
  Pass();
  view->node->SetActive(false);
  view->node->SetActive(true);
  EXPECT_EQ(view->Velocity(), Vec2());
}

TEST_F(ScrollTest, WhoStopsItWhileItGlidesPressesNothing) {
  ScrollRectEx* view = MakeView({400, 3000});
  auto* row = Make<Button>("row", {-200, -1500, 400, 3000}, view->content.Get());
  Listen(row, "row", row->onClick);
  view->Run(Swipe({0, 0}, {0, 160}, 0.08));
  while (!PointerWentUp()) Pass();
  while (view->Velocity().y > 200) Pass();
  for (Lines clicks : {Lines{}, Lines{"row"}}) {
    Heard();
    Tap({0, 100});
    Lines heard = Heard();
    std::erase(heard, "moved");
    EXPECT_EQ(heard, clicks);
    Pass(1);
  }
}

TEST_F(ScrollTest, ThumbsMaySwipeInTurn) {
  ScrollRectEx* view = MakeView({400, 3000});
  Pass();
  MoveFinger(TouchPhase::Began, {-150, 0}, 0);
  MoveFinger(TouchPhase::Held, {-150, 60}, 0);
  MoveFinger(TouchPhase::Began, {150, 0}, 1);
  MoveFinger(TouchPhase::Held, {150, 30}, 1);
  MoveFinger(TouchPhase::Ended, {-150, 60}, 0);
  const float before = view->content->Position().y;
  MoveFinger(TouchPhase::Held, {150, 130}, 1);
  EXPECT_NEAR(view->content->Position().y - before, 100, 1);
  MoveFinger(TouchPhase::Ended, {150, 130}, 1);
}

TEST_F(ScrollTest, TwoFingersKeepWhatTheyHold) {
  auto* view = MakeView<CustomPinchZoomScroller>({2000, 3000});
  auto* button = Make<Button>("button", {-100, 400, 200, 200}, view->content.Get());
  Listen(button, "click", button->onClick);
  Pass();
  auto held = [&](Vec2 at) { return view->content->GlobalMatrix().Inverse() * at; };
  Vec2 between = held({0, 100});
  MoveFinger(TouchPhase::Began, {-50, 100}, 1);
  MoveFinger(TouchPhase::Began, {50, 100}, 2);
  PushTouch(1, TouchPhase::Held, {-120, 50});
  MoveFinger(TouchPhase::Held, {80, 50}, 2);
  EXPECT_FLOAT_EQ(view->content->Scale().x, 2);
  Vec2 now = held({-20, 50});
  EXPECT_NEAR(Distance(now, between), 0, 0.01f);
  MoveFinger(TouchPhase::Ended, {-120, 50}, 1);
  Vec2 place = view->content->Position();
  MoveFinger(TouchPhase::Held, {90, 60}, 2);
  EXPECT_NEAR(Distance(view->content->Position(), place + Vec2{10, 10}), 0, 0.01f) << "the other one drags on";
  MoveFinger(TouchPhase::Ended, {90, 60}, 2);
  EXPECT_EQ(std::ranges::count(Heard(), "click"), 0);
}

TEST_F(ControlsTest, LiftedCellsAreSwappedOrDropped) {
  Node* bag = SceneCanvas()->Add("bag");
  auto* parent = bag->Add<DragDropParent>();
  auto cell = [&](int index, float x) {
    auto* made = Make<DragDropObject>("cell", {x, 0, 100, 100}, bag);
    made->index = index;
    made->dragThreshHold = 0.1f;
    Listen(made, "dropped", made->onDrop);
    return made;
  };
  cell(3, 0);
  cell(7, 200);
  cell(-100, 400)->dropOnly = true;
  Listen(parent, "swap", parent->onSwapIndex);
  Pass();
  auto drag = [&](float from, float to, double held) {
    MoveFinger(TouchPhase::Began, {from, 50});
    Pass(held);
    MoveFinger(TouchPhase::Held, {from + 30, 50});
    MoveFinger(TouchPhase::Held, {to, 50});
    MoveFinger(TouchPhase::Held, {to, 300});
    MoveFinger(TouchPhase::Ended, {to, 300});
    Pass();
  };
  drag(50, 250, 0);
  EXPECT_EQ(Heard(), Lines{}) << "too short a press";
  drag(50, 250, 0.2);
  EXPECT_EQ(Heard(), Lines{"swap 7 3"});
  drag(50, 450, 0.2);
  EXPECT_EQ(Heard(), Lines{"dropped 3"});
  drag(450, 50, 0.2);
  EXPECT_EQ(Heard(), Lines{});
  MoveFinger(TouchPhase::Began, {50, 50});
  Pass(0.2);
  MoveFinger(TouchPhase::Held, {80, 50});
  MoveFinger(TouchPhase::Held, {250, 50});
  bag->SetActive(false);
  MoveFinger(TouchPhase::Ended, {250, 50});
  MoveFinger(TouchPhase::Began, {-300, -300});
  bag->SetActive(true);
  MoveFinger(TouchPhase::Ended, {-300, -300});
  EXPECT_EQ(Heard(), Lines{}) << "the bag was closed meanwhile";
  EXPECT_EQ(bag->Children().size(), 3u);
}

TEST_F(ScrollTest, ALiftedCellScrollsTheListNearItsEdges) {
  ScrollRectEx* view = MakeView({400, 10000});
  auto* parent = view->node->Add<DragDropParent>();
  parent->scroll = view;
  Make<DragDropObject>("cell", {-200, -100, 400, 100}, view->content.Get())->node->SetAnchor({0.5f, 1});
  Make<Button>("below", {-200, -975, 400, 100}, view->content.Get())->node->SetAnchor({0.5f, 1});
  Pass();
  Tap({0, -425});  // another row comes there
  MoveFinger(TouchPhase::Began, {0, 450});
  MoveFinger(TouchPhase::Held, {0, 0});
  EXPECT_TRUE(parent->floatingObject);
  EXPECT_EQ(view->Position().y, 1);
  PushTouch(0, TouchPhase::Held, {0, -425});  // half-way into the band
  Pass(0.2);
  EXPECT_NEAR(view->Position().y, 0.7f, 0.05f);
  MoveFinger(TouchPhase::Ended, {0, 0});
}

// --- texts

TEST_F(ControlsTest, TextIsEditedByCharacters) {
  SDL_InitSubSystem(SDL_INIT_VIDEO);  // has the clipboard
  auto* input = Make<TextInput>("input", {0, 0, 200, 50});
  auto* label = Make<TestLabel>("label", {0, 0, 0, 0}, input->node);
  input->label = label;
  input->characterLimit = 6;
  Listen(input, "changed", input->onValueChanged);
  Listen(input, "submitted", input->submitted);
  Listen(input, "ended", input->ended);
  Pass();
  auto type = [](auto&&... strokes) {
    (strokes(), ...);
    Pass();
  };
  auto words = [](const char* words) { return [=] { PushWords(words); }; };
  auto key = [](Key key, bool shift = false, bool control = false) {
    return [=] { PushKeyStroke(key, shift, control); };
  };
  type(words("nobody listens"));
  Tap({100, 25});
  EXPECT_TRUE(input->IsFocused());
  type(words("\u1111\u116D\u110E\u1161\u11BC e\u0301👺"));  // as some devices paste it
  EXPECT_EQ(Heard(), Lines{"changed 표창 é👺"});
  type(key(Key::Backspace), key(Key::Home), key(Key::Delete), words("a\nbcd"));
  EXPECT_EQ(input->Value(), "a b창 é") << "six characters in one line";
  type(key(Key::Home), key(Key::Right, true), key(Key::Right, true), key(Key::C, false, true), key(Key::End),
       key(Key::Left, true), key(Key::V, false, true));
  EXPECT_EQ(label->text, "a b창 a");
  Heard();
  Tap(label->node->GlobalPosition() + Vec2{21, 10});
  type(key(Key::Delete), key(Key::W), key(Key::Enter));
  EXPECT_EQ(Heard(), (Lines{"changed a 창 a", "submitted a 창 a", "ended a 창 a"}));
  input->Set("too long for it");
  input->SetSilently("");
  EXPECT_EQ(Heard(), Lines{"changed too lo"});
  input->Focus();
  type(words("é1"), [] { PushKey(Key::W, true); });
  EXPECT_EQ(label->text, "é1");
  EXPECT_FALSE(KeyIsHeld(Key::W)) << "who writes does not walk";
  Tap({-300, -300});
  EXPECT_EQ(Heard(), (Lines{"changed é1", "ended é1"}));
  EXPECT_EQ(KeyDirection(), (Vec2{0, 1}));
  PushKey(Key::W, false);
  Pass();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST_F(ControlsTest, EnterEndsAWordThatIsComposedBeforeItEndsTheLine) {
  auto* input = Make<TextInput>("input", {0, 0, 200, 50});
  Listen(input, "submitted", input->submitted);
  Pass();
  Tap({100, 25});
  SDL_Event composing{.type = SDL_TEXTEDITING};
  std::strcpy(composing.edit.text, "표");
  SDL_PushEvent(&composing);
  PushKeyStroke(Key::Enter);
  Pass();
  EXPECT_EQ(Heard(), Lines());
  PushWords("표창");
  PushKeyStroke(Key::Enter);
  Pass();
  EXPECT_EQ(Heard(), Lines{"submitted 표창"});
}

TEST_F(ControlsTest, ATapElsewhereKeepsAWordThatIsStillComposed) {
  auto* input = Make<TextInput>("input", {0, 0, 200, 50});
  Listen(input, "ended", input->ended);
  Pass();
  Tap({100, 25});
  SDL_StopTextInput();  // as a phone does when its back key puts the keyboard away
  Tap({100, 25});
  EXPECT_TRUE(SDL_IsTextInputActive());
  SDL_Event composing{.type = SDL_TEXTEDITING};
  std::strcpy(composing.edit.text, "표");
  SDL_PushEvent(&composing);
  Pass();
  Tap({-300, -300});
  EXPECT_EQ(Heard(), Lines{"ended 표"});
}

TEST_F(ControlsTest, FilesDescribeControls) {
  Node* sample = Load(R"xml(<Node>
      <Button interactable="false" pressAvailable="true"/>
      <CustomToggleGroup><CustomToggle value="true" onObjects="CustomToggleGroup/CustomToggle/Mark"><Node name="Mark"/></CustomToggle></CustomToggleGroup>
      <Slider min="1" max="5" isWhole="true" value="9"><Node name="Fill"/><Node name="Handle"/></Slider>
      <ScrollRectEx movement="Clamped" horizontal="true"><Node name="Content"/></ScrollRectEx>
      <CustomPinchZoomScroller maxScale="4"><Node name="Content"/></CustomPinchZoomScroller>
      <TextInput characterLimit="11"><TestLabel name="Label"/><TestLabel name="Placeholder"/></TextInput>
      <TouchArea anchor="fill"/>
      <Node DragDropParent=""><Button DragDropObject.index="4"/></Node>
    </Node>)xml");
  EXPECT_FALSE(sample->GetInChildren<Button>()->IsInteractable());
  EXPECT_EQ(sample->GetInChildren<Slider>()->Value(), 5);
  EXPECT_TRUE(sample->GetInChildren<DragDropObject>()->parent);
}

}  // namespace
