/*
 * Checks that a button stays locked until its achievement is completed, and then opens by itself.
 */
#include "ShellTest.h"
#include "engine/stage/Stage.h"
#include "net/messages/progress.pb.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/controls/ButtonLocker.h"

namespace {

using ButtonLockerTest = ShellTest;

TEST_F(ButtonLockerTest, AnAchievementUnlocksAButton) {
  // The key leads to the number 7 in GameData, and that is the ID of the achievement.
  LoadTables({{"GameData", R"(<Int Key="Lock">7</Int>)"},
              {"Achievements", R"(<Achievement ID="7"><DescForLocker>Light a lantern</DescForLocker></Achievement>)"}});
  Login();
  Node* node = SceneCanvas()->Add("button");
  auto* button = node->Add<AnimatedButton>();
  auto* locker = node->Add<ButtonLocker>();
  RunFrame();
  EXPECT_TRUE(button->IsInteractable()) << "without a key";
  EXPECT_TRUE(locker->RefreshLock("Lock"));
  EXPECT_FALSE(button->IsInteractable());
  // A tap on the locked button tells what would unlock it.
  button->OnRelease({}, true);
  EXPECT_EQ(host.toasts, std::vector<std::string>{"Light a lantern"});

  network::AchievementUpdated push;
  push.mutable_achievement()->set_id(7);
  push.mutable_achievement()->set_state(100);
  // The push alone must unlock it, without another RefreshLock.
  Push(push);
  RunFrame();
  EXPECT_TRUE(button->IsInteractable());
}

}  // namespace
