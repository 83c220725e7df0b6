#include "engine/input/Input.h"

#include "InputTools.h"
#include "engine/controls/Button.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/input/TouchHandler.h"

namespace {

Lines heard;

class Probe : public Plate, public TouchHandler {
 public:
  bool dragsToo = false;

  bool TakesPress() const override { return true; }
  void OnPress(const Touch&) override { Hear("press"); }
  void OnRelease(const Touch&, bool inside) override { Hear(inside ? "release inside" : "release"); }
  void OnClick(const Touch&) override { Hear("click"); }
  bool TakesDrag(const Touch&, bool) override { return dragsToo; }
  void OnBeginDrag(const Touch&) override { Hear("begin drag"); }
  void OnDrag(const Touch&) override { Hear("drag"); }
  void OnEndDrag(const Touch&) override { Hear("end drag"); }

 private:
  void Hear(const std::string& what) { heard.push_back(node->name + " " + what); }
};

class PressTest : public InputTest {
 protected:
  void SetUp() override {
    InputTest::SetUp();
    box = SceneCanvas()->Add("box");
    probe = Make<Probe>("a", {0, 0, 200, 100}, box.Get());
    Pass();
    heard.clear();
  }
  static Lines Heard() { return std::exchange(heard, {}); }

  Ref<Node> box;
  Ref<Probe> probe;
};

void LoseFocus() {
  SDL_Event event{.type = SDL_WINDOWEVENT};
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&event);
}

TEST_F(PressTest, NobodyWalksOnInAWindowThatHasLostItsFocus) {
  PushKey(Key::W, true);
  Pass();
  EXPECT_EQ(KeyDirection(), (Vec2{0, 1}));
  LoseFocus();  // and whoever gets it hears of the key's end
  Pass();
  EXPECT_EQ(KeyDirection(), Vec2());
}

TEST_F(PressTest, EndsIfTheWindowLosesItsFocusInTheSameFrame) {
  PushTouch(0, TouchPhase::Began, {50, 50});
  LoseFocus();
  Pass();
  Pass();
  EXPECT_EQ(Heard(), (Lines{"a press", "a release"}));
  EXPECT_FALSE(PointerIsHeld());
}

TEST_F(PressTest, EndsOnceHoweverItEnds) {
  Node* hidden = SceneCanvas()->Add("hidden");
  hidden->SetActive(false);
  using End = std::function<void()>;
  const std::pair<const char*, End> ends[] = {
      {"hidden", [&] { box->SetActive(false); }},
      {"hidden and used again", [&] { probe->node->SetActive(false), probe->node->SetActive(true); }},
      {"switched off", [&] { probe->SetEnabled(false); }},
      {"in a group that does not react", [&] { box->interactable = false; }},
      {"moved to a hidden parent", [&] { probe->node->SetParent(hidden); }},
      {"taken by a drag", [&] { TakeDrag(*FindTouch(0), Make<Probe>("b", {})); }},
      {"let go", [&] { probe->LetGo(); }},
      {"under a screen that opens", ScreenHasOpened},
      {"the window lost its focus", LoseFocus},
      {"destroyed", [&] { probe->node->Destroy(); }},
  };
  for (auto& [how, end] : ends) {
    MoveFinger(TouchPhase::Began, {50, 50});
    EXPECT_EQ(Heard(), Lines{"a press"}) << how;
    end();
    Pass();
    MoveFinger(TouchPhase::Held, {60, 60});
    MoveFinger(TouchPhase::Ended, {60, 60});
    std::erase_if(heard, [](const std::string& line) { return line[0] == 'b'; });
    EXPECT_EQ(Heard(), Lines{"a release"}) << how;
    if (!probe) break;
    box->SetActive(true);
    box->interactable = true;
    probe->node->SetParent(box.Get());
    probe->SetEnabled(true);
    Pass();
  }
}

TEST_F(PressTest, ReleaseComesBeforeClickAndEndOfDrag) {
  Tap({50, 50});
  EXPECT_EQ(Heard(), (Lines{"a press", "a release inside", "a click"}));
  probe->dragsToo = true;
  MoveFinger(TouchPhase::Began, {50, 50});
  MoveFinger(TouchPhase::Held, {60, 50});
  EXPECT_EQ(Heard(), Lines{"a press"}) << "a tap may tremble";
  MoveFinger(TouchPhase::Held, {90, 50});
  MoveFinger(TouchPhase::Ended, {90, 50});
  EXPECT_EQ(Heard(), (Lines{"a begin drag", "a drag", "a release inside", "a end drag"}));
}

TEST_F(PressTest, WhatHasNoSizeYetTakesNoPress) {
  Make<Probe>("b", {0, 0, 200, 100})->node->SetScale(0);
  Pass();
  Tap({50, 50});
  EXPECT_EQ(Heard(), (Lines{"a press", "a release inside", "a click"}));
}

TEST_F(PressTest, AListKeepsFingersFromWhatItCutsUnlessThatIsLifted) {
  Node* list = SceneCanvas()->Add("list");
  list->SetSize({100, 100});
  list->SetPosition({400, 400});
  list->Add<Mask>();
  Node* cell = Make<Plate>("cell", {100, -20, 40, 40}, list)->node;
  Pass();
  EXPECT_EQ(TouchedAt(cell->GlobalPosition()), nullptr);
  Lift(cell, Layer::UI_Top);
  Pass();
  EXPECT_EQ(TouchedAt(cell->GlobalPosition()), cell);
}

TEST_F(PressTest, BelongsToTheNearestWhoTakesIt) {
  Probe* inner = Make<Probe>("inner", {0, 0, 100, 50}, probe->node);
  Make<Plate>("picture", {0, 0, 100, 50}, inner->node);
  Pass();
  Vec2 place = inner->node->GlobalPosition();
  Tap(place);
  EXPECT_EQ(Heard(), (Lines{"inner press", "inner release inside", "inner click"}));
  inner->node->interactable = false;
  Tap(place);
  EXPECT_EQ(Heard(), Lines{}) << "what does not react still covers what lies behind it";
  inner->node->touchable = false;
  Pass(1.5);
  Tap(place);
  EXPECT_EQ(Heard(), (Lines{"a press", "a release inside", "a click"}));
}

TEST_F(PressTest, FingersDoNotDisturbEachOther) {
  Make<Probe>("b", {0, 200, 200, 100});
  Pass();
  MoveFinger(TouchPhase::Began, {50, 50}, 7);
  MoveFinger(TouchPhase::Began, {60, 50}, 8);
  MoveFinger(TouchPhase::Began, {50, 250}, 9);
  EXPECT_EQ(Touches().size(), 3u);
  MoveFinger(TouchPhase::Ended, {60, 50}, 8);
  EXPECT_EQ(Heard(), (Lines{"a press", "b press"}));
  MoveFinger(TouchPhase::Ended, {50, 50}, 7);
  MoveFinger(TouchPhase::Ended, {500, 250}, 9);
  EXPECT_EQ(Heard(), (Lines{"a release inside", "a click", "b release"}));
}

TEST_F(PressTest, AMouseIsAFinger) {
  auto push = [](uint32_t type, uint32_t which) {
    SDL_Event event{.type = type};
    event.button.which = which;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = 540 + 150;
    event.button.y = 960 - 80;
    SDL_PushEvent(&event);
  };
  for (uint32_t which : {0u, SDL_TOUCH_MOUSEID}) {  // the second repeats what a finger does
    push(SDL_MOUSEBUTTONDOWN, which);
    push(SDL_MOUSEBUTTONUP, which);
  }
  Pass();
  EXPECT_TRUE(PointerWentDown()) << "a quick click is seen in two frames";
  EXPECT_NEAR(Distance(PointerInCanvas(), {150, 80}), 0, 0.01f);
  Pass();
  EXPECT_TRUE(PointerWentUp());
  EXPECT_EQ(Heard(), (Lines{"a press", "a release inside", "a click"}));
}

TEST_F(PressTest, MayDestroyWhoElseWaitsForItsEnd) {
  class Closer : public Component, public TouchHandler {
   public:
    bool TakesPress() const override { return true; }
    void OnRelease(const Touch&, bool) override { node->Destroy(); }
  };
  Node* cell = SceneCanvas()->Add("cell");
  cell->SetSize({100, 100});
  cell->Add<Closer>();
  cell->Add<Probe>();
  cell->SetPosition({-300, 0});
  Pass();
  Tap({-300, 0});
  EXPECT_EQ(Heard(), (Lines{"cell press", "cell release"}));
}

TEST_F(PressTest, ADragGoesToTheViewThatScrollsItsWay) {
  auto* outer = Make<ScrollRectEx>("outer", {-500, -800, 1000, 400});
  Node* tall = outer->node->Add("tall");
  outer->content = tall;
  tall->SetSize({1000, 2000});
  auto* inner = Make<ScrollRectEx>("inner", {-500, -200, 1000, 400}, tall);
  Node* wide = inner->node->Add("wide");
  inner->content = wide;
  wide->SetSize({3000, 400});
  inner->horizontal = true;
  inner->vertical = false;
  auto* button = Make<Button>("button", {-100, -100, 200, 200}, wide);
  for (Event<>* event : {&button->onClick, &button->onClickDisabled})
    event->Add(button, [] { heard.push_back("click"); });
  button->onButtonReleased.Add(button, [](bool inside) { heard.push_back(inside ? "inside" : "released"); });
  Pass();
  Vec2 start = button->node->GlobalPosition();
  auto swipe = [&](Vec2 way) {
    MoveFinger(TouchPhase::Began, start);
    MoveFinger(TouchPhase::Held, start + way / 2);
    MoveFinger(TouchPhase::Held, start + way);
    Vec2 moved{wide->Position().x, tall->Position().y};
    MoveFinger(TouchPhase::Ended, start + way);
    wide->SetPosition({});
    tall->SetPosition({});
    inner->Stop();
    outer->Stop();
    Pass();
    return moved;
  };
  // The way that a tap may tremble does not count.
  Vec2 moved = swipe({-200, 20});
  EXPECT_NEAR(moved.x, -176, 1);
  EXPECT_EQ(moved.y, 0);
  moved = swipe({20, 200});
  EXPECT_EQ(moved.x, 0);
  EXPECT_NEAR(moved.y, 176, 1);
  EXPECT_EQ(Heard(), (Lines{"released", "released"})) << "who scrolls does not click";
  outer->SetEnabled(false);
  EXPECT_EQ(swipe({150, 160}).x, 0) << "crosswise it never moves";
}

// Once as a double tap, and on and on.
TEST_F(InputTest, APressMeansWhatHasNotJustComeUnderTheFinger) {
  std::string clicked;
  auto make = [&](const std::string& name, Rect area) {
    auto* button = Make<Button>(name, area);
    button->onClick.Add(button, [&clicked, name] { clicked = name; });
    return button->node;
  };
  Node* button = make("button", {-200, -100, 200, 200});
  Node* beside = make("beside", {0, -100, 200, 200});
  Node* question = make("question", {-200, -100, 400, 200});
  question->Add<Agrees>();
  Node* cover = make("cover", {-200, -100, 400, 200});
  Node* sign = Make<Plate>("sign", {-500, -500, 1000, 1000})->node;
  sign->Add<OnlyWaits>();
  const Vec2 place{-60, 0}, trembling{-20, 20}, near{10, 0}, far{100, 0}, edge{-198, 0};
  auto comes = [&] { cover->SetActive(true); };
  auto asks = [&] { question->SetActive(true); };
  auto isUncovered = [&] { asks(), comes(), Wait(2), Tap(place), cover->SetActive(false); };
  auto turns = [&] { MeansAnother(button); };
  auto holdsLong = [&] { MoveFinger(TouchPhase::Began, place), Wait(0.7), MoveFinger(TouchPhase::Ended, place); };
  auto waits = [&] { sign->SetActive(true), Wait(0.3), Tap(place), Wait(1), sign->SetActive(false); };
  constexpr int all = 10;
  struct Case {
    const char* meanwhile;
    std::function<void()> happens;
    double pause;  // between the taps
    Vec2 next;
    const char* clicks;
    int lost = 0;  // taps before that
    bool hasTwoThumbs = false;
  };
  const Case cases[] = {
      {"nothing", [] {}, 0.1, place, "button"},
      {"nothing, and he aims at the next one", [] {}, 0.1, near, "beside"},
      {"another one comes", comes, 0.25, place, "", all},
      {"another one comes, and the thumb trembles", comes, 0.25, trembling, "", all},
      {"another one comes on a slow phone", [&] { comes(), PassFrame(0.7); }, 0.1, place, "", all},
      {"another one comes and goes", [&] { comes(), Pass(), cover->SetActive(false); }, 0.1, place, "button"},
      {"another one comes, and he sees it", comes, 0.3, place, "cover"},
      {"another one comes, for which he has tapped elsewhere", [&] { Wait(0.7), Tap({400, 0}), comes(); }, 0.1, place,
       "cover"},
      {"it is for something else", turns, 0.25, place, "", all},
      {"it is for something else after long", [&] { holdsLong(), turns(); }, 0.1, place, "", all},
      {"it is for something else after a late answer", [&] { Wait(1), turns(); }, 0.1, place, "", 1},
      {"its neighbour is for something else", [&] { MeansAnother(beside); }, 0.1, place, "button"},
      {"an answer is awaited", waits, 0.1, place, "button"},
      {"an answer turns it", [&] { waits(), turns(); }, 0.1, place, "", all},
      {"a question comes", asks, 0.25, place, "", all},
      {"a question comes, and he taps on", asks, 0.33, place, "question", 4},
      {"a question comes, and two thumbs tap on in turn", asks, 0.33, place, "question", 4, true},
      {"a question comes, and he taps on at its edge", [&] { Wait(1), Tap(edge), asks(); }, 0.33, edge, "question", 4},
      {"a question comes, and he reads it", [&] { asks(), Wait(0.6); }, 0.33, place, "question"},
      {"a question comes as he taps beside it", [&] { Wait(0.7), Tap({60, 0}), asks(); }, 0.25, {0, 0}, "", all},
      {"a question comes that he expects elsewhere", asks, 0.3, far, "question"},
      {"a question comes, for which he has tapped elsewhere", [&] { Wait(0.25), Tap({400, 0}), asks(), Wait(0.2); },
       0.1, place, "question"},
      {"a question is uncovered", isUncovered, 0.33, place, "question", 4},
      {"a question comes as the thumb slips far", asks, 0.2, far, "", all},
      {"a question comes by itself", [&] { Wait(3), asks(); }, 0.2, far, "", all},
      {"a question comes by itself, and he sees it", [&] { Wait(3), asks(); }, 0.3, far, "question"},
      {"a question comes as he taps there, and he taps on", [&] { Wait(3), asks(), Pass(), Tap(far); }, 0.33, far,
       "question"},
      {"a question comes for his other thumb", [&] { Wait(3), Tap({400, 0}), asks(); }, 0.2, place, "question"},
      {"a window over a question closes by itself", [&] { asks(), Wait(3), ScreenHasClosed(); }, 0.2, far, "", all},
      {"he closes one over a question", [&] { asks(), Wait(3), Tap({400, 0}), ScreenHasClosed(); }, 0.1, far, "", all},
      {"he closes one, and sees it", [&] { asks(), Wait(3), Tap({400, 0}), ScreenHasClosed(); }, 0.2, far, "question"},
  };
  for (const Case& c : cases) {
    for (Node* one : {cover, question, sign}) one->SetActive(false);
    Wait(4);
    Tap(place);
    EXPECT_EQ(clicked, "button") << c.meanwhile;
    c.happens();
    for (int taps = 0; taps < all; taps++) {
      Wait((c.pause - 0.04) / (c.hasTwoThumbs ? 2 : 1));
      if (c.hasTwoThumbs) Tap({400, 0}), Wait(c.pause / 2 - 0.04);
      clicked.clear();
      Tap(c.next);
      EXPECT_EQ(clicked, taps < c.lost ? "" : c.clicks) << c.meanwhile << ", tap " << taps;
    }
  }
}

TEST_F(InputTest, AThumbTremblesAndSlipsAsFarOnAPhonesSide) {
  constexpr float trembling = 20, slip = 70;  // pixels
  for (Vec2 screen : {Vec2{1080, 2340}, {2340, 1080}}) {
    SetScreen(screen);
    auto* view = Make<ScrollRectEx>("view", {-500, -500, 1000, 1000});
    view->content = view->node->Add("content");
    int taps = 0, answers = 0;
    auto* button = Make<Button>("button", {-400, -400, 800, 800}, view->content.Get());
    auto* question = Make<Button>("question", {-400, -400, 800, 800});
    question->node->SetActive(false);
    button->onClick.Add(button, [&] { taps++, question->node->SetActive(true); });
    question->onClick.Add(question, [&] { answers++; });
    Pass();
    MoveFinger(TouchPhase::Began, {});
    MoveFinger(TouchPhase::Held, Vec2{0, trembling} / TheScreen().scale);
    MoveFinger(TouchPhase::Ended, Vec2{0, trembling} / TheScreen().scale);
    EXPECT_EQ(taps, 1) << screen.x;
    Tap(Vec2{slip, 0} / TheScreen().scale);
    EXPECT_EQ(answers, 0) << screen.x;
    ResetScene();
    Pass(4);
  }
}

// On a phone each touch is another finger, and one slow frame may have the end of a tap and the next one's beginning.
TEST_F(InputTest, ATapThatBeginsAsTheFirstOneEndsMeansNothingThatThisHasUncovered) {
  int clicks = 0;
  auto* button = Make<Button>("button", {-100, -100, 200, 200});
  button->onClick.Add(button, [&] { clicks++; });
  auto* cover = Make<Button>("cover", {-100, -100, 200, 200});
  cover->onClick.Add(cover, [cover] { cover->node->SetActive(false); });
  Pass();
  MoveFinger(TouchPhase::Began, {}, 7);
  PushTouch(7, TouchPhase::Ended, {});
  MoveFinger(TouchPhase::Began, {}, 8);
  MoveFinger(TouchPhase::Ended, {}, 8);
  EXPECT_FALSE(cover->node->IsActive());
  EXPECT_EQ(clicks, 0);
}

TEST_F(InputTest, ATapThatBeginsAsTheFirstOneOpensAScreenOpensItOnlyOnce) {
  auto* button = Make<Button>("button", {-100, -100, 200, 200});
  int opened = 0;
  button->onClick.Add(button, [&] { opened++, ScreenHasOpened(); });
  Pass();
  MoveFinger(TouchPhase::Began, {}, 7);
  PushTouch(7, TouchPhase::Ended, {});
  MoveFinger(TouchPhase::Began, {}, 8);
  MoveFinger(TouchPhase::Ended, {}, 8);
  EXPECT_EQ(opened, 1);
}

TEST_F(InputTest, CrossesInOnePlaceCloseOneScreenAfterTheOther) {
  int open = 3;
  for (int i = 0; i < open; i++) {
    auto* cross = Make<Button>("cross", {-50, -50, 100, 100});
    cross->node->Add<OnlyCloses>();
    cross->onClick.Add(cross, [&open, cross] { open--, cross->node->Destroy(); });
  }
  Pass();
  for (int i = 0; i < 2; i++) Tap({});
  EXPECT_EQ(open, 2) << "a double tap means one";
  for (int i = 0; i < 8; i++) Wait(0.15), Tap({});
  EXPECT_EQ(open, 0) << "and hammering all of them in turn";
}

TEST_F(InputTest, ASecondTapOnACrossClosesNoScreenThatComesNext) {
  int seen = 0;
  std::function<void()> open = [&] {
    ScreenHasOpened();
    auto* cross = Make<Button>("cross", {-50, -50, 100, 100});
    cross->node->Add<OnlyCloses>();
    cross->onClick.Add(cross, [&, cross] { cross->node->Destroy(), seen++, open(); });
  };
  open();
  Pass();
  for (int i = 0; i < 2; i++) Tap({}), Wait(0.15);
  EXPECT_EQ(seen, 1);
  Wait(0.3);
  Tap({});
  EXPECT_EQ(seen, 2);
}

TEST_F(InputTest, WhatGoesWithThePressWasMeantAllTheSame) {
  auto* button = Make<Button>("button", {-100, -100, 200, 200});
  int clicks = 0;
  button->onClick.Add(button, [&] { clicks++; });
  auto* cover = Make<Button>("cover", {-500, -500, 1000, 1000});
  cover->onButtonPressed.Add(cover, [cover] { cover->node->SetActive(false); });
  Pass();
  Tap({});
  Tap({});
  EXPECT_EQ(clicks, 0);
}

TEST_F(PressTest, MeansWhatASwipeHasBroughtButNotWhatComesAsTheFingerSlips) {
  probe->dragsToo = true;
  for (float way : {30.0f, 150.0f}) {
    Tap({50, 50});
    MeansAnother(box.Get());
    for (auto [phase, moved] :
         {std::pair(TouchPhase::Began, 0.0f), {TouchPhase::Held, way}, {TouchPhase::Ended, way}}) {
      MoveFinger(phase, Vec2{50, 50 + moved});
    }
    EXPECT_EQ(IsTooEarlyAt({50, 50}), way < 100);
  }
}

TEST_F(PressTest, IsNotForWhatComesUnderTheFinger) {
  MoveFinger(TouchPhase::Began, {50, 50});
  MeansAnother(box.Get());
  MoveFinger(TouchPhase::Ended, {50, 50});
  EXPECT_EQ(Heard(), (Lines{"a press", "a release"}));
}

}  // namespace
