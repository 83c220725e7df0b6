/*
 * Drives buttons with fingers and keys and compares what was heard with the expected order of
 * events. Callbacks, sounds and toasts end up in one list, so a comparison also checks how they
 * follow one another. Reading the list empties it, and the next comparison covers only what came
 * since. Each test with a touch calls Pass before the first one. The tests of transitions look at
 * the nodes instead: their scale, pivot, colour, picture and visibility.
 */
#include "../engine/InputTools.h"
#include "engine/controls/CustomSelectable.h"
#include "ui/PopupHost.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/offered/CustomButton.h"
#include "ui/offered/Transitions.h"

namespace {

// Hears what players hear and read.
class Witness final : public PopupHost {
 public:
  Witness() { current = this; }
  ~Witness() { current = before; }
  void ShowToast(std::string_view text, float seconds) override { heard.push_back("toast " + std::string(text)); }
  void PlayFX(std::string_view name) override { heard.emplace_back(name); }

  Lines heard;

 private:
  // Initialised before the constructor's body replaces current, so it holds the earlier host,
  // which the destructor puts back.
  PopupHost* before = current;
};

class ButtonTest : public InputTest {
 protected:
  ButtonTest() {
    button->onClick.Add(button, [this] { Hear("clicked"); });
    button->onAutoClick.Add(button, [this] { Hear("step"); });
    button->onClickDisabled.Add(button, [this] { Hear("off"); });
    button->onButtonPressed.Add(button, [this] { Hear("pressed"); });
    button->onButtonReleased.Add(button, [this](bool inside) { Hear(inside ? "inside" : "outside"); });
  }
  void Hear(const char* what) { witness.heard.emplace_back(what); }
  // Leaves an empty list behind. A call whose result is dropped serves to forget what was heard so
  // far.
  Lines Heard() { return std::exchange(witness.heard, {}); }

  // Declared before the button, so it is already the current host while the button is made.
  Witness witness;
  AnimatedButton* button = Make<AnimatedButton>("button", {0, 0, 100, 100});
};

constexpr Vec2 middle{50, 50};

TEST_F(ButtonTest, ATapPressesClicksAndReleases) {
  Pass();
  MoveFinger(TouchPhase::Began, middle);
  Pass(0.1);
  EXPECT_FLOAT_EQ(button->node->Scale().x, 0.9f);
  // Still within the button's full 100 by 100. Shrunk to 0.9 about its middle it would reach only
  // from 5 to 95, yet this counts as inside and clicks.
  MoveFinger(TouchPhase::Ended, {1, 1});
  EXPECT_EQ(Heard(), (Lines{"pressed", "clicked", "click", "inside"}));
  Pass(0.1);
  EXPECT_FLOAT_EQ(button->node->Scale().x, 1);
}

TEST_F(ButtonTest, AHeldButtonCountsStepsFasterAndFaster) {
  button->pressAvailable = button->pressAccel = true;
  button->pressDelay = 0.5f;
  Pass();
  Tap(middle);
  EXPECT_EQ(Heard(), (Lines{"pressed", "step", "clicked", "click", "inside"}));
  MoveFinger(TouchPhase::Began, middle);
  Pass(1.5);
  EXPECT_EQ(Heard(), (Lines{"pressed", "step", "clicked", "click"}));
  // The next step is due after 0.5 - 0.1 * 1.5 = 0.35 seconds: 0.32 is too early, and 0.32 + 0.04
  // = 0.36 is enough.
  Pass(0.32);
  EXPECT_EQ(Heard(), Lines{}) << "0.5 less a tenth of 1.5 seconds";
  Pass(0.04);
  EXPECT_EQ(Heard(), (Lines{"step", "clicked", "click"}));
  MoveFinger(TouchPhase::Ended, middle);
  EXPECT_EQ(Heard(), (Lines{"clicked", "inside"})) << "the end is a click, but no step, and sounds come at intervals";
}

TEST_F(ButtonTest, OneThatIsOffSaysWhyNow) {
  // The last failed condition that gives a reason wins: "weak" replaces "poor", the failure
  // without words leaves it, and "busy" does not count because its condition holds. One failure is
  // enough to turn the button off.
  button->GetInteractor().Update(false, "poor").Update(false, "weak").Update(false).Update(true, "busy").Apply();
  Pass();
  Tap(middle);
  EXPECT_EQ(Heard(), (Lines{"off", "toast weak"}));
  button->GetInteractor().Update(false).Apply();
  Tap(middle);
  EXPECT_EQ(Heard(), Lines{"off"}) << "not what an earlier refresh said";
  button->GetInteractor().Update(true, "poor").Apply();
  Tap(middle);
  EXPECT_EQ(Heard(), (Lines{"pressed", "clicked", "click", "inside"}));
}

TEST_F(ButtonTest, OneThatIsOffMayShowWhyAndOfferAWayOut) {
  auto* shop = Make<CustomButton>("shop", {200, 0, 100, 100});
  auto* reason = Make<Label>("reason", {400, 0, 100, 100});
  // Takes effect without a call to Apply: the label has its new text as soon as this returns.
  auto refresh = [&](bool isRich, std::string_view why) {
    ButtonInteractor::Get(shop, reason).Update(isRich, why).Update(shop, isRich, [this] { Hear("shop"); });
  };
  refresh(false, "poor");
  Pass();
  // One refresh serves both taps, and each tells the reason first and then runs the action.
  for (int taps = 0; taps < 2; taps++) Tap({250, 50});
  EXPECT_EQ(Heard(), (Lines{"toast poor", "shop", "toast poor", "shop"}));
  EXPECT_EQ(reason->Text(), "poor");
  refresh(false, "");
  EXPECT_EQ(reason->Text(), "");
}

TEST_F(ButtonTest, KeysMoveTheSelectionAndClick) {
  auto* first = button->node->Add<CustomSelectable>();
  auto* near = Make<AnimatedButton>("near", {200, 0, 100, 100});
  auto* far = Make<AnimatedButton>("far", {400, 0, 100, 100});
  // The far one gets its selectable first, so reaching the near one with the Right key cannot be
  // owed to the order of adding.
  for (auto* one : {far, near}) one->node->Add<CustomSelectable>();
  near->onClick.Add(near, [this] { Hear("near"); });
  auto press = [](Key key) { PushKeyStroke(key), Pass(); };
  Pass();
  Tap(middle);
  EXPECT_EQ(first->CurrentSelectionState(), SelectionState::Selected);
  Heard();
  press(Key::Right);
  EXPECT_TRUE(first->IsHighlighted()) << "the pointer is still there";
  press(Key::Enter);
  EXPECT_EQ(Heard(), (Lines{"near", "click"}));
  EXPECT_TRUE(near->node->Get<CustomSelectable>()->IsPressed()) << "for a moment";
  // A button that is off is passed over, so the neighbour on the right is now the far one.
  near->SetInteractable(false);
  EXPECT_EQ(first->FindSelectableOnRight()->node, far->node);
  EXPECT_EQ(first->FindSelectableOnLeft(), nullptr);
  // Nothing lies to the left, so the search wraps around to the other end of the row.
  first->mode = NavigationMode::Horizontal;
  first->wrapAround = true;
  EXPECT_EQ(first->FindSelectableOnLeft()->node, far->node);
}

TEST_F(ButtonTest, ButtonsOfAGroupClickOneAfterTheOther) {
  auto* group = SceneCanvas()->Add("group")->Add<ButtonGroup>();
  for (float x : {200.0f, 400.0f}) {
    auto* one = Make<CustomButton>("one", {x, 0, 100, 100}, group->node);
    one->buttonGroup = group;
    // Copies x, since the loop's variable is gone by the time of the click.
    one->SetOnClick(one, [=, this] { Hear(x < 300 ? "near" : "far"); }).SetOnClickDisabled(one, [] {});
  }
  Pass();
  // A click shuts the whole group for a while: the tap on the other button right after it is lost,
  // and one after a further 0.5 seconds gets through.
  Tap({250, 50});
  Tap({450, 50});
  EXPECT_EQ(Heard(), Lines{"near"});
  Pass(0.5);
  Tap({450, 50});
  EXPECT_EQ(Heard(), Lines{"far"});
}

TEST_F(ButtonTest, ItShrinksTowardsAnEdgeWithoutMoving) {
  button->animateType = AnimateType::Horizontal;
  button->node->SetRotation(90);
  Rect before = button->node->GlobalRect();
  Pass();
  // The touch is handled by hand, without a Pass, so the rectangle is compared before time goes by
  // for the shrinking.
  PushTouch(0, TouchPhase::Began, middle);
  for (SDL_Event event; SDL_PollEvent(&event);) HandleInput(event);
  UpdateInput();
  // A new pivot alone would shift the rectangle, so the position has to be corrected along with
  // it.
  EXPECT_EQ(button->node->Pivot(), (Vec2{0.5f, 0}));
  EXPECT_NEAR(button->node->GlobalRect().x, before.x, 0.01f);
  EXPECT_NEAR(button->node->GlobalRect().y, before.y, 0.01f);
}

TEST_F(ButtonTest, AStateMayChangeManyThings) {
  Node* box = Node::New("box");
  auto* made = Make<AnimatedButton>("other", {200, 0, 100, 100}, box);
  auto* icon = made->node->Add("icon")->Add<Plate>();
  icon->node->SetScale(2);
  icon->color = {1, 0.5f, 0};
  made->node->Add<TransformScaleTransition>()->transform = icon->node;
  made->node->Add<ColorBlockTransition>()->targetGraphic = icon->node;
  auto* shown = made->node->Add<GameObjectVisibilityTransition>();
  shown->targetGameObject = made->node->Add("hint");
  auto* image = made->node->Add("picture")->Add<Image>();
  static const Picture own, other;  // which the scene still shows afterwards
  image->SetPicture(&own);
  auto* swap = made->node->Add<SpriteSwapTransition>();
  swap->targetGraphic = image->node;
  swap->pressedSprite = &other;
  // The box joins the scene only when the transitions have their targets and the icon its own
  // scale and colour, to which they return later.
  box->SetParent(SceneCanvas());
  Pass();
  MoveFinger(TouchPhase::Began, {250, 50});
  Pass(0.1);
  // 0.9 of the icon's own 2: the pressed scale is a factor, not a fixed size.
  EXPECT_EQ(icon->node->Scale(), (Vec2{1.8f, 1.8f}));
  EXPECT_EQ(image->picture, &other);
  MoveFinger(TouchPhase::Ended, {250, 50});
  Pass(0.1);
  EXPECT_EQ(icon->node->Scale(), (Vec2{2, 2}));
  EXPECT_EQ(image->picture, &own);
  made->SetInteractable(false);
  Pass(0.1);
  EXPECT_FALSE(shown->targetGameObject->IsActive());
  EXPECT_EQ(image->picture, &own) << "a state without a picture of its own";
  // The disabled colour is multiplied with the icon's own, so green becomes 0.5 * 200 / 255, about
  // 0.39.
  EXPECT_NEAR(icon->color.g, 0.5f * 200 / 255, 0.001f);
  EXPECT_NEAR(icon->color.a, 128 / 255.0f, 0.001f);
}

// Keeps the last state it was told, which shows whether and when a transition is called.
class OwnTransition : public Component, public ITransition {
 public:
  void DoTransition(SelectionState state) override { shown = state; }
  SelectionState shown = SelectionState::Normal;
};

TEST_F(ButtonTest, OneThatIsHiddenStaysSoUntilItIsShownAndTellsItsStateThen) {
  // Asks for the button to be visible when disabled, which must not bring back a node that was
  // hidden by SetActive.
  button->node->Add<GameObjectVisibilityTransition>()->disabledVisible = true;
  button->node->Add<CustomSelectable>();
  auto* own = button->node->Add<OwnTransition>();
  button->SetInteractable(false);
  button->node->SetActive(false);
  EXPECT_FALSE(button->node->IsActive());
  EXPECT_EQ(own->shown, SelectionState::Normal);
  // No Pass follows: the state that changed before hiding is told during the activation itself.
  button->node->SetActive(true);
  EXPECT_EQ(own->shown, SelectionState::Disabled);
}

}  // namespace
