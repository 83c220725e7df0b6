#include "ui/offered/Animations.h"

#include "../engine/InputTools.h"

namespace {

TEST_F(InputTest, AnAnimationIsOverAfterOnePassAndAtOnceWhenThereIsNone) {
  Clips* clips = SceneCanvas()->Add("Sign")->Add<Clips>();
  clips->clips = {{.name = "Show", .seconds = 0.3f}, {.name = "Spin", .seconds = 0.3f, .loops = true}};
  const struct {
    const char* name;
    float speed;
    bool isOverSoon, isOver;
  } cases[] = {{"Show", 1, false, true},  {"Show", -1, false, true}, {"Spin", 1, false, true},
               {"Spin", -2, false, true}, {"None", 1, true, true},   {"Spin", 0, false, false}};
  for (auto& one : cases) {
    bool isOver = false;
    Utility::PlayForward(*clips, clips, one.name, one.speed, [&] { isOver = true; });
    for (int i = 0; i < 5; i++) Pass();
    EXPECT_EQ(isOver, one.isOverSoon) << one.name << " " << one.speed;
    for (int i = 0; i < 15; i++) Pass();
    EXPECT_EQ(isOver, one.isOver) << one.name << " " << one.speed;
    clips->StopRoutines();
  }
}

}  // namespace
