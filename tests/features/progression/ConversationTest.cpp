#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/input/SeenFirst.h"
#include "engine/stage/DrawList.h"
#include "features/progression/conversations/Conversations.h"
#include "game/autoplay/Elements.h"
#include "lobby/display/LobbyHud.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"

namespace {

constexpr int offer = 1450003, handOver = 1011;

struct Conversation : testing::Test {
  Session game;

  Ref<UIPopup> Begin(int dialog) {
    return ShowConversation(dialog, {.ended = {nullptr, [this](auto& answers) { ended = answers; }},
                                     .hidden = {nullptr, [this](auto&) { hidden++; }}});
  }

  std::optional<DialogAnswers> ended;
  int hidden = 0;
};

TEST_F(Conversation, TellsWhatWasChosen) {
  Begin(offer);
  TapOn("Actions/~Maybe later");
  Pass(0.3);
  TapOn("Speech");  // ends the typing, and no more
  EXPECT_FALSE(ended);
  const Vec2 tapped = Sees("Speech").GlobalRect().Center();
  TapOn("Speech");
  EXPECT_EQ(ended, (DialogAnswers{{offer, 3}}));
  EXPECT_EQ(hidden, 1);

  Node& behind = *LobbyHud::Get()->node->Find("Menu");  // one tap too many is nothing there
  EXPECT_FALSE(IsTappable(behind));
  Pass(0.5);
  EXPECT_TRUE(IsTappable(behind));
  auto isCovered = [=] { return TouchedAt(tapped) && TouchedAt(tapped)->name == "Cover"; };
  EXPECT_TRUE(isCovered()) << "the thumb goes on in its rhythm";
  for (int i = 0; i < 4; i++) {
    PushTap(tapped);
    Pass(0.4);
  }
  EXPECT_TRUE(isCovered()) << "it has not rested yet";
  Pass(0.8);
  EXPECT_FALSE(isCovered());
}

TEST_F(Conversation, ASlowReadersLastTapBuysNothingButIsHeardElsewhere) {
  constexpr float reads = 2.5f;
  auto tapThrough = [&] {
    Begin(offer);
    TapOn("Actions/~Maybe later");
    Pass(reads);
    const Vec2 tapped = Sees("Speech").GlobalRect().Center();
    PushTap(tapped);
    Pass(reads);
    return tapped;
  };
  const Vec2 tapped = tapThrough();
  ASSERT_EQ(hidden, 1);
  Node* behind = TouchedAt(tapped);
  ASSERT_TRUE(behind);
  EXPECT_NE(behind->name, "Cover") << "he has seen that it is over";

  behind->Add<SeenFirst>();  // as what pays has it
  tapThrough();
  EXPECT_EQ(TouchedAt(tapped)->name, "Cover");
  PushTap(tapped);
  Pass(1);
  EXPECT_EQ(TouchedAt(tapped), behind);
}

TEST_F(Conversation, OneTapTooManyIsNothingAlsoWhenFramesAreLong) {
  Begin(offer);
  TapOn("Actions/~Maybe later");
  Pass(0.3);
  TapOn("Speech");
  const Vec2 tapped = Sees("Speech").GlobalRect().Center();
  PushTap(tapped);
  for (int frame = 0; frame < 10 && hidden == 0; frame++) {
    AdvanceClock(0.4);
    Pass(0.01);
  }
  ASSERT_TRUE(TouchedAt(tapped));
  EXPECT_EQ(TouchedAt(tapped)->name, "Cover");
}

TEST_F(Conversation, WhoTappedOnTheStickSteersAtOnce) {
  Begin(offer);
  TapOn("Actions/~Maybe later");
  const Vec2 stick = LobbyHud::Get()->dpadController->node->GlobalRect().Center();
  for (int i = 0; i < 2; i++) {
    Pass(0.6);
    PushTap(stick);
  }
  Pass(0.2);
  ASSERT_EQ(hidden, 1);
  PushTouch(0, TouchPhase::Began, stick);
  for (float way : {10, 40, 80}) {
    Pass(0.1);
    PushTouch(0, TouchPhase::Held, stick + Vec2{way, 0});
  }
  Pass(0.1);
  EXPECT_GT(LobbyHud::Get()->dpadController->direction.x, 0.9f);
}

TEST_F(Conversation, TheNextSpeakerHearsTheNextTap) {
  Begin(offer);
  TapOn("Actions/~Maybe later");
  Pass(0.3);
  for (int i = 0; i < 2; i++) TapOn("Speech");
  Begin(offer);
  Pass(0.5);
  EXPECT_TRUE(TouchedAt(Sees("Speech").GlobalRect().Center())->GetInParents<UIPopup>());
}

TEST_F(Conversation, ItsGiftCoversAllOfIt) {
  Begin(offer);
  TapOn("Actions/~Something sweet");
  Node& gift = Sees("Popup_GotItems_Simple");
  Pass(0.5);
  EXPECT_TRUE(TouchedAt(Sees("Speaker/goPortrait").GlobalPosition())->IsBelow(&gift));
}

TEST_F(Conversation, TakesItsLoadingIndicatorAlong) {
  Ref<UIPopup> screen = Begin(offer);
  Sees("Actions/~Something sweet").GetInParents<Button>()->click();
  WaitFor("the indicator", [] { return GameManager::Get().IsLoading(); });
  screen->Hide();
  EXPECT_FALSE(GameManager::Get().IsLoading());
  EXPECT_FALSE(ended);
  EXPECT_EQ(hidden, 1);
}

TEST_F(Conversation, AnAnswerNeedsItsItem) {
  Give(50701, -Owned(50701));
  Begin(handOver);
  EXPECT_FALSE(Sees("Actions/~Hand it over").GetInParents<Button>()->IsInteractable());
}

}  // namespace
