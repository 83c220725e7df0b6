/*
 * Runs clips and skeleton motions pass by pass and checks when they count as over.
 */
#include "ui/offered/Animations.h"

#include "../engine/InputTools.h"

namespace {

TEST_F(InputTest, AnAnimationIsOverAfterOnePassAndAtOnceWhenThereIsNone) {
  Clips* clips = SceneCanvas()->Add("Sign")->Add<Clips>();
  clips->clips = {{.name = "Show", .seconds = 0.3f}, {.name = "Spin", .seconds = 0.3f, .loops = true}};
  // The callback is looked for after 5 passes and again after 20. A looping clip is reported after
  // one round too, in either direction. An unknown name is over early, and a speed of 0 does not
  // get there in 20 passes.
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
    // The clip with speed 0 is still waiting here, and its callback refers to this round's isOver,
    // so it has to be stopped before that variable goes.
    clips->StopRoutines();
  }
}

TEST_F(InputTest, AFigureChangesItsMotionAndDoesNotBeginOneAnew) {
  ReadSkeletons(R"(<Bodies><Body name="dancer"><Part name="Body" picture="" at="0 0" order="0"/>
    <Motion name="Run" time="0.4" loop="true"><Pose at="0"/></Motion>
    <Motion name="Bow" time="0.4"><Pose at="0"/></Motion></Body></Bodies>)");
  SkeletonPlayer& dancer = *Scene()->Add("Dancer")->Add<SkeletonPlayer>();
  dancer.SetBody("dancer");
  for (std::string_view name : {"Run", "Bow", "Run", "Bow"}) {
    const bool loops = name == "Run";
    Utility::PlaySkeletonAnimation(dancer, 0, name, loops, true, loops);
    EXPECT_EQ(dancer.Playing(), name);
  }
  // 0.3 and 0.15 seconds together exceed Bow's 0.4 only if the second call lets it run on. Begun
  // anew, it would be at 0.15 and still playing.
  Pass(0.3);
  Utility::PlaySkeletonAnimation(dancer, 0, "Bow", false, true);
  Pass(0.15);
  EXPECT_EQ(dancer.Playing(), "") << "it has bowed once";
}

}  // namespace
