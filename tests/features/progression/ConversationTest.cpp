#include "features/progression/conversations/Conversations.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Elements.h"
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
  TapOn("Speech");
  EXPECT_EQ(ended, (DialogAnswers{{offer, 3}}));
  EXPECT_EQ(hidden, 1);
}

TEST_F(Conversation, GoesOnBesideAPalm) {
  constexpr int tea = 1450001, palm = 5, finger = 7;
  ShowConversation(tea);
  Pass(0.6);
  const std::string first = TextOf("Popup_Dialog2/Speech");
  PushTouch(palm, TouchPhase::Began, {-300, 500});
  for (int i = 0; i < 3; i++) {
    Pass(0.5);
    PushTouch(finger, TouchPhase::Began, {100, 300});
    Pass(0.1);
    PushTouch(finger, TouchPhase::Ended, {100, 300});
  }
  Pass(0.5);
  PushTouch(palm, TouchPhase::Ended, {-300, 500});
  EXPECT_NE(TextOf("Popup_Dialog2/Speech"), first);
}

TEST_F(Conversation, TakesItsLoadingIndicatorAlong) {
  Ref<UIPopup> screen = Begin(offer);
  Sees("Actions/~Something sweet").GetInParents<Button>()->onClick();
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

TEST_F(Conversation, StandsBesideWhatItExplainsOnAPhonesSide) {
  for (auto [width, screen, part] : {std::tuple(1560, "Popup_Inventory", "Hero"),
                                     {1280, "Popup_Inventory", "Hero"},
                                     {1280, "Popup_Weapon", "Cards"}}) {
    Resize(width, 720);
    OpenLink(screen);
    Node& explained = Sees(std::string(screen) + "/" + part);
    ShowConversation(offer, {.explained = &explained});
    Pass(0.3);
    EXPECT_FALSE(Sees("Popup_Dialog2/Talk").GlobalRect().Overlaps(explained.GlobalRect())) << width << " " << part;
    CloseScreens();
  }
}

}  // namespace
