#include "ui/badges/NoticeSystem.h"

#include <gmock/gmock.h>

#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"

using testing::ElementsAre;

namespace {

struct Record : ResourceBase {
  explicit Record(int number) : ResourceBase(ResourceType::ITEM) { id = number; }
};

// Buttons that write down what their dots do. The records are not in the game tables, so a refresh finds them without
// notice.
class Notices : public testing::Test {
 protected:
  Notices() {
    StopClock(1000);
    SampleClock();
    NoticeSystem::hasRelevanceNotice = [this](const ResourceBase& record) { return record.id == noticed; };
  }
  ~Notices() override {
    ResetScene();
    FreeDestroyed();
  }
  static bool HasDot(const AnimatedButton* button) {
    EXPECT_EQ(button->badges[0]->Count(), button->badge->Count()) << "all dots of a button light together";
    return button->badge->Count() == 0;
  }
  AnimatedButton* MakeButton() {
    Node* node = Scene()->Add("Button");
    auto* button = node->Add<AnimatedButton>();
    button->badge = node->Add("Badge")->Add<Badge>();
    button->badges = {node->Add("Other")->Add<Badge>()};
    return button;
  }
  // Frames of a tenth of a second until the dot goes out.
  int FramesUntilRefresh(const AnimatedButton* button) {
    int frames = 0;
    for (; HasDot(button) && frames < 20; frames++) AdvanceClock(0.1), RunFrame();
    return frames;
  }

  int noticed = 2;
  Record one{1}, two{2}, three{3};
};

}  // namespace

TEST_F(Notices, FollowTheLastRegistration) {
  NoticeSystem::AddListener<AnimatedButton>(nullptr, &two);  // a layout without the button
  AnimatedButton* button = MakeButton();
  NoticeSystem::AddListener(button, {&one, &two, nullptr});
  EXPECT_TRUE(HasDot(button));
  NoticeSystem::AddListener(button, &three);
  EXPECT_FALSE(HasDot(button));
  NoticeSystem::AddListener(button, &two);
  NoticeSystem::AddListener(button, std::vector<const ResourceBase*>());
  EXPECT_FALSE(HasDot(button));
}

TEST_F(Notices, WaitForTheEndOfABurst) {
  AnimatedButton* button = MakeButton();
  auto change = [](GameEventType type, int times) {
    for (int i = 0; i < times; i++) gameEvents.DispatchEvent(type);
  };
  NoticeSystem::AddListener(button, &two);
  change(GameEventType::MY_PLAYER_UPDATED, 20);
  EXPECT_EQ(FramesUntilRefresh(button), 20);
  change(GameEventType::MY_PLAYER_ITEM_UPDATED, 5);
  AdvanceClock(0.3);
  RunFrame();
  change(GameEventType::MY_ACHIEVEMENT_UPDATED, 5);
  EXPECT_THAT(FramesUntilRefresh(button), testing::AllOf(testing::Ge(5), testing::Le(6)));

  NoticeSystem::AddListener(button, &two);
  change(GameEventType::MY_PLAYER_ITEM_UPDATED, 10);
  EXPECT_TRUE(HasDot(button));
  change(GameEventType::MAP_LOADED, 1);
  EXPECT_FALSE(HasDot(button));
}
