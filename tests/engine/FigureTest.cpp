/*
 * Drives figures, sprites, particles, clips, pools and the camera on a stopped clock, so that each
 * result follows from the seconds a test lets pass. Run advances the clock and runs frames in
 * small steps; after that a test reads nodes directly or draws into a NullRenderer and looks at
 * the recorded vertices. A drawn picture leaves four vertices, which is why counts are divided by
 * four or compared with multiples of it. Scene, clock, field view and screen size are shared
 * between tests, so the fixtures set them up and put them back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "TestTools.h"
#include "engine/draw/NullRenderer.h"
#include "engine/figures/Clips.h"
#include "engine/figures/CoveredOutline.h"
#include "engine/figures/FollowCamera.h"
#include "engine/figures/Ghost.h"
#include "engine/figures/Meshes.h"
#include "engine/figures/Particles.h"
#include "engine/figures/Pool.h"
#include "engine/figures/Scenery.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"

namespace {

class FigureTest : public testing::Test {
 protected:
  FigureTest() {
    // Time stands still from here on and moves when AdvanceClock is called, so a slow machine gets
    // the same results as a fast one.
    StopClock(1000);
    RunFrame();
  }
  ~FigureTest() override {
    fieldView = {};
    ResetScene();
    RunFrame();
  }
  static void Run(float seconds, float frame = 0.01f) {
    // Rounded, because a quotient such as 0.39 / 0.01 may fall just below 39 in floats, and
    // cutting it off would lose a frame. Run(60, 60) makes one single frame of a minute.
    for (int frames = int(std::lround(seconds / frame)); frames > 0; frames--) {
      AdvanceClock(frame);
      RunFrame();
    }
  }
};

// --- curves

TEST_F(FigureTest, CurvesAreReadFromOneAttribute) {
  // Values without times are spread evenly: "0 1 0" has its 1 at 0.5 and so gives 0.5 at a
  // quarter. Before its first key a curve holds that key's value, and of two keys at the same time
  // the later one counts. Mixing timed and untimed values, or times that run backwards, is
  // refused.
  struct Case {
    const char* text;
    bool isGood;
    float atQuarter;
  };
  const Case cases[] = {{"3", true, 3},          {"0 1 0", true, 0.5f},         {"0:2 0.5:4", true, 3},
                        {"0.5:4", true, 4},      {" 1  2 ", true, 1.25f},       {"", false, 0},
                        {"0:1 2", false, 0},     {"1 0.5:2", false, 0},         {"1 x", false, 0},
                        {"0.5:1 0:2", false, 0}, {"0:1 0.25:2 0.25:5", true, 5}};
  for (const Case& c : cases) {
    // The 7 is a marker: text that is refused has to leave the curve as it was.
    Curve<float> curve{7};
    ASSERT_EQ(ReadText(c.text, curve), c.isGood) << c.text;
    EXPECT_FLOAT_EQ(curve.At(0.25f), c.isGood ? c.atQuarter : 7) << c.text;
  }
}

// --- skeletons

constexpr char bodies[] = R"(<Bodies>
  <Body name="doll" scale="76.8">
    <Part name="Body" picture="" at="0 1" order="0">
      <Part name="Arm" picture="" at="2 0" order="1"/>
      <Part name="Tail" picture="" at="-1 0" order="2"/>
    </Part>
    <Skin name="red" Arm="doll-red-arm"/>
    <Motion name="Run" time="0.4" loop="true">
      <Pose at="0" Arm="-40" Tail="-40"/>
      <Pose at="0.5" Arm="40" Tail="40"/>
    </Motion>
    <Motion name="Throw" time="0.4">
      <Pose at="0"/>
      <Pose at="0.5" Arm="-90" lift="1"/>
      <Pose at="1" Arm="-60"/>
    </Motion>
  </Body>
</Bodies>)";

class SkeletonTest : public FigureTest {
 protected:
  SkeletonTest() {
    // The bodies must be read before SetBody can find the doll by its name.
    ReadSkeletons(bodies);
    doll = Scene()->Add("doll")->Add<SkeletonPlayer>();
    doll->SetBody("doll");
  }
  // The angle of the part's right axis, counted counter-clockwise, so it has the opposite sign of
  // the angle in the file. The part must exist, as the result of PlaceOf is used unchecked.
  float Turn(std::string_view part) {
    Vec2 right = doll->PlaceOf(part)->right;
    return ToDegrees(std::atan2(right.y, right.x));
  }
  SkeletonPlayer* doll;
};

TEST_F(SkeletonTest, MotionsPassThroughTheirPosesWithoutLeavingThem) {
  doll->Play(0, "Run", true);
  float before = 40, farthestStep = 0;
  for (int i = 0; i < 80; i++) {
    // Sets the time by hand from 0 to 0.40 in steps of 0.01 and then begins again. The step back
    // to 0 is left out of the comparison. The arm swings 80 degrees in 20 steps, 4 on average, so
    // a limit of 7 leaves room for a smooth swing that is faster in its middle.
    doll->SetPlayedSeconds(0, float(i % 41) / 100);
    float now = Turn("Arm");
    EXPECT_LE(std::abs(now), 40.01f);
    if (i % 41 > 0) farthestStep = std::max(farthestStep, std::abs(now - before));
    before = now;
  }
  EXPECT_LT(farthestStep, 7) << "a jerk";
  doll->SetPlayedSeconds(0, 0.2f);
  EXPECT_NEAR(Turn("Arm"), -40, 0.01f) << "files count clockwise";
}

TEST_F(SkeletonTest, MotionsFollowEachOtherOnATrack) {
  std::vector<std::string> ended;
  doll->ended.Add(doll, [&](const std::string& motion) { ended.push_back(motion); });
  EXPECT_FALSE(doll->Play(0, "Dance"));
  EXPECT_FALSE(doll->Queue(0, "Dance"));
  EXPECT_TRUE(doll->Play(0, "throw")) << "whatever the case";
  doll->Queue(0, "Run", true);
  // The last argument makes this motion wait one second after Run has begun. Throw ends at 0.4, so
  // Run plays until about 1.4: at 0.91 it is still there, at 1.46 the second Throw has taken over,
  // and by 1.96 that has ended and the track is empty.
  doll->Queue(0, "Throw", false, 1);
  doll->QueueBlendOut(0);
  Run(0.39f);
  EXPECT_EQ(doll->Playing(), "Throw");
  Run(0.02f);
  EXPECT_EQ(doll->Playing(), "Run");
  EXPECT_THAT(ended, testing::ElementsAre("Throw"));
  Run(0.5f);
  doll->Play(1, "Run", true);
  EXPECT_EQ(doll->Playing(), "Run") << "one second has not passed";
  Run(0.55f);
  EXPECT_EQ(doll->Playing(), "Throw");
  Run(0.5f);
  EXPECT_EQ(doll->Playing(), "");
  // Both entries are Throw. The looping Run was replaced without being reported as ended.
  EXPECT_EQ(ended.size(), 2);
  // Track 1 has its own queue, so blending out track 0 leaves it playing.
  EXPECT_EQ(doll->Playing(1), "Run");
}

TEST_F(SkeletonTest, NothingJumpsWhenMotionsChange) {
  doll->Play(0, "Run", true);
  Run(0.23f);
  float before = Turn("Arm");
  // Steps in frames of 5 milliseconds and allows 9 degrees for each. The last angle is kept
  // between calls, so the first frame after a change of motion is compared with the pose before
  // it.
  auto expectSmooth = [&](int frames) {
    for (; frames > 0; frames--) {
      Run(0.005f, 0.005f);
      EXPECT_NEAR(Turn("Arm"), before, 9);
      before = Turn("Arm");
    }
  };
  doll->Play(0, "Throw");
  // Seven frames are 0.035 seconds, so Run comes back while Throw has barely begun. The blend has
  // to start from the pose then shown, not from a pose of either motion.
  expectSmooth(7);
  doll->Play(0, "Run", true);
  expectSmooth(40);
  doll->BlendOut(0, 0.2f);
  // 45 frames are 0.225 seconds, just longer than the blend of 0.2, so the arm must have come to
  // rest at 0.
  expectSmooth(45);
  EXPECT_NEAR(before, 0, 0.01f);
}

TEST_F(SkeletonTest, AnActionTakesOverOnlyWhatItMoves) {
  doll->Play(0, "Run", true);
  doll->Play(1, "Throw");
  Run(0.2f);
  // After 0.2 seconds both motions are at their pose 0.5. Throw has -90 for the arm, which reads
  // as 90 here and wins on the higher track. It says nothing of the tail, so that keeps the -40
  // from Run.
  EXPECT_NEAR(Turn("Arm"), 90, 0.5f);
  EXPECT_NEAR(Turn("Tail"), -40, 0.5f);
  EXPECT_NEAR(doll->Lift(), 1, 0.02f);
  doll->BlendOut(1);
  // 0.4 seconds are one whole round of Run, so the arm is back at the pose it would have had
  // without the action.
  Run(0.4f);
  EXPECT_NEAR(Turn("Arm"), -40, 0.5f);
}

TEST_F(SkeletonTest, ListenersMayDestroyTheFigure) {
  doll->ended.Add(doll, [node = doll->node](const std::string&) { node->Destroy(); });
  doll->Play(0, "Throw");
  // Both tracks end in the same frame, so the figure is told to go while its other track may still
  // have an end to handle.
  doll->Play(1, "Throw");
  // The plain pointer can't be asked once the figure is gone; the Ref can.
  Ref<SkeletonPlayer> figure = doll;
  Run(0.5f);
  EXPECT_FALSE(figure);
}

TEST_F(SkeletonTest, PartsCanBeReplacedAndFollowed) {
  const Picture* arm = FindPicture("doll-red-arm");
  EXPECT_FALSE(doll->SetSkin("blue"));
  EXPECT_TRUE(doll->SetSkin("red"));
  EXPECT_FALSE(doll->SetPicture("Leg", arm));
  EXPECT_FALSE(doll->PlaceOf("Leg"));
  NullRenderer renderer;
  // Counts the pictures drawn. Parts without a picture add nothing, and neither does a part whose
  // colour has an alpha of 0, so the count goes 1, 2, 1 below.
  auto drawn = [&] {
    renderer.BeginFrame({100, 100}, {});
    doll->Draw(renderer);
    renderer.EndFrame();
    return renderer.LastFrame().vertices.size() / 4;
  };
  EXPECT_EQ(drawn(), 1);
  EXPECT_TRUE(doll->SetPicture("Tail", arm));
  EXPECT_EQ(drawn(), 2);
  EXPECT_TRUE(doll->SetPartColor("Arm", {1, 1, 1, 0}));
  EXPECT_EQ(drawn(), 1);

  doll->node->SetPosition({10, 5});
  doll->node->SetScale({-1, 1});
  // The follower hangs below a turned node of its own, so it has to undo its parent's rotation to
  // land on the arm.
  Node* above = Scene()->Add("above");
  above->SetRotation(90);
  auto* follower = above->Add("follower")->Add<BoneFollower>();
  follower->figure = doll;
  follower->part = "Arm";
  doll->Play(0, "Throw");
  Run(0.2f);
  Matrix place = follower->node->GlobalMatrix();
  // The arm sits at (0, 1) + (2, 0), and half of Throw lifts it by 1, which makes (2, 2). The doll
  // is mirrored and stands at (10, 5), so x is 10 - 2 = 8 and y is 5 + 2 = 7. The mirroring also
  // reaches the follower, hence the negative determinant.
  EXPECT_NEAR(place.origin.x, 8, 0.01f);
  EXPECT_NEAR(place.origin.y, 7, 0.05f);
  EXPECT_NEAR(place.right.y, 1, 0.01f) << "the raised arm points up, seen from either side";
  EXPECT_LT(place.Determinant(), 0);
}

// --- sprites

TEST_F(FigureTest, TheMapsLightLeavesAloneWhatGlows) {
  NullRenderer renderer;
  // The lamp is drawn as two pictures: itself, dimmed by the map's light to 0.5 * 255, rounded to
  // 128, and then its glow at the full 255.
  Picture glow{.size = {10, 10}}, lamp{.size = {10, 10}, .light = &glow};
  Scene()->Add<MapLight>()->color = {0.5f, 0.5f, 1};
  auto colors = [&](Sprite* sprite) {
    renderer.BeginFrame({100, 100}, {});
    sprite->Draw(renderer);
    renderer.EndFrame();
    std::vector<int> reds;
    for (size_t i = 0; i < renderer.LastFrame().vertices.size(); i += 4) {
      reds.push_back(renderer.LastFrame().vertices[i].color.r);
    }
    return reds;
  };
  auto* post = Scene()->Add("post")->Add<Sprite>();
  post->picture = &lamp;
  EXPECT_THAT(colors(post), testing::ElementsAre(128, 255));
  Node* near = Scene()->Add("near");
  // This light sits on the parent of the stall and has full red, so a result of 128 would mean
  // that the light of the scene had been taken instead.
  near->Add<MapLight>()->color = {1, 1, 0};
  auto* lit = near->Add("stall")->Add<Sprite>();
  lit->picture = &glow;
  EXPECT_THAT(colors(lit), testing::ElementsAre(255)) << "the nearest light counts";
}

TEST_F(FigureTest, WhatStandsLowerIsInFront) {
  Node *far = Scene()->Add("far"), *near = Scene()->Add("near");
  far->SetPosition({0, 3});
  far->Add<SortByY>();
  near->Add<SortByY>();
  Run(0.01f);
  EXPECT_LT(far->order, near->order);
  far->SetY(-0.1f);
  Run(0.01f);
  EXPECT_GT(far->order, near->order);
}

TEST_F(FigureTest, StrewnThingsKeepTheirPlaces) {
  auto strewn = [](std::vector<Vec2> line) {
    Node* node = Scene()->Add("strew");
    // Kept inactive until the fields and the children to be copied are in place, since strewing
    // happens when the node becomes active.
    node->SetActive(false);
    auto* strew = node->Add<Strew>();
    strew->area = {10, 4};
    strew->count = 6;
    strew->line = std::move(line);
    strew->step = 2;
    node->Add("tree");
    node->Add("bush");
    node->SetActive(true);
    std::vector<Vec2> places;
    for (Ref<Node> one : node->ChildrenNow()) places.push_back(one->Position());
    return places;
  };
  std::vector<Vec2> places = strewn({});
  EXPECT_EQ(places.size(), 6u);
  EXPECT_EQ(places, strewn({})) << "each visit finds the same place";
  for (Vec2 place : places) EXPECT_TRUE(Rect(-5, -2, 10, 4).Contains(place));
  // A line takes the place of area and count. Its corners add up to a length of 6, and a step of 2
  // gives points at 0, 2, 4 and 6. The one at 4 lies past the corner, 1 up the second leg, at (3,
  // 1).
  EXPECT_THAT(strewn({{0, 0}, {3, 0}, {3, 3}}), testing::ElementsAre(Vec2(0, 0), Vec2(2, 0), Vec2(3, 1), Vec2(3, 3)));
}

TEST_F(FigureTest, OnlyWhatTheFieldShowsIsDrawn) {
  NullRenderer renderer;
  Picture picture{.size = {77, 77}};
  Node* tree = Scene()->Add("tree");
  tree->Add<Sprite>()->picture = &picture;
  auto isDrawn = [&](Vec2 place) {
    tree->SetPosition(place);
    DrawStage(renderer);
    return !renderer.LastFrame().vertices.empty();
  };
  fieldView.center = {100, 0};
  EXPECT_TRUE(isDrawn({100, 12}));
  // What counts is the picture's area, not the point where the node stands, so a node slightly too
  // low is still drawn.
  EXPECT_TRUE(isDrawn({93, -12.9f})) << "a part of it shows";
  EXPECT_FALSE(isDrawn({100, 15}));
  EXPECT_FALSE(isDrawn({0, 0}));
}

TEST_F(FigureTest, WavesRunThroughARibbonButItsRightEndKeepsStill) {
  NullRenderer renderer;
  Ribbon* ribbon = Scene()->Add("dragon")->Add<Ribbon>();
  ribbon->width = 2, ribbon->wave = 1, ribbon->speed = 0.5f;
  auto drawn = [&] {
    renderer.BeginFrame({100, 100}, {});
    ribbon->Draw(renderer);
    renderer.EndFrame();
    return renderer.LastFrame().vertices;
  };
  // A single point has no length to draw along, so nothing may be recorded.
  ribbon->way = {{1, 2}};
  EXPECT_TRUE(drawn().empty());
  ribbon->way = {{0, 0}, {2, 0}, {4, 0}};
  std::vector<float> tails;
  for (int i = 0; i < 4; i++) {  // a whole wave, wherever the clock has it begin
    Run(0.5f);
    auto vertices = drawn();
    ASSERT_GE(vertices.size(), 4u);
    tails.push_back(vertices[0].at.y);
    // The last two vertices are the two edges of the right end, and their mean is its middle. It
    // must stay at (4, 0) while the left end swings.
    const Vec2 end = (vertices[vertices.size() - 1].at + vertices[vertices.size() - 2].at) / 2;
    EXPECT_NEAR(end.x, 4, 0.01f);
    EXPECT_NEAR(end.y, 0, 0.01f);
  }
  EXPECT_GT(std::ranges::max(tails) - std::ranges::min(tails), 1);
}

TEST_F(FigureTest, AGhostOutlivesWhatItShows) {
  NullRenderer renderer;
  Picture picture;
  Node* unit = Scene()->Add("unit");
  unit->SetPosition({3, 4});
  Node* arm = unit->Add("arm");
  arm->SetPosition({1, 0});
  arm->Add<Sprite>()->picture = &picture;
  Node* plate = unit->Add("plate");
  // The plate is on another layer than the arm, and a ghost leaves it out: 4 vertices are expected
  // below, not 8.
  plate->layer = Layer::Game_UI;
  plate->Add<Sprite>()->picture = &picture;
  Ref<Ghost> ghost = Ghost::Leave(*unit, {.seconds = 0.5f});
  unit->Destroy();
  Run(0.25f);
  renderer.BeginFrame({100, 100}, {});
  // The ghost draws relative to its own node, so the node's matrix has to be set first to get
  // places in the scene: the arm's x is 3 + 1 = 4.
  renderer.Begin(ghost->node->GlobalMatrix(), 1);
  ghost->Draw(renderer);
  renderer.EndFrame();
  ASSERT_EQ(renderer.LastFrame().vertices.size(), 4);
  EXPECT_NEAR(renderer.LastFrame().vertices[0].at.x, 4, 0.1f);
  // Half of its 0.5 seconds have passed, so it has faded below half. After 0.55 seconds in all it
  // is gone.
  EXPECT_LT(renderer.LastFrame().vertices[0].color.a, 128);
  Run(0.3f);
  EXPECT_FALSE(ghost);
}

TEST_F(FigureTest, AFigureShowsThroughWhatStandsInFrontOfItsHead) {
  NullRenderer renderer;
  Picture picture{.size = {80, 160}, .pivot = {0.5f, 0}};
  auto stand = [&](Vec2 place) {
    Node* node = Scene()->Add("one");
    node->SetPosition(place);
    node->Add<SortByY>();
    Sprite* sprite = node->Add<Sprite>();
    sprite->picture = &picture;
    return sprite;
  };
  Sprite *hero = stand({0, 0}), *other = stand({0, 1});
  Node* node = Scene()->Add("outline");
  Lift(node, Layer::Game_UI, 700);
  node->Add<CoveredOutline>()->figure = hero->node;
  // The outline belongs to a hero whose head is covered. Standing lower is not enough: the other
  // must reach the head, be solid enough, and not be additive. The effect stands behind by its y,
  // yet its layer is drawn later, so it covers the hero all the same.
  const struct {
    const char* what;
    Vec2 place;
    float opacity;
    bool additive, isShown;
    Layer layer = Layer::Game;
  } cases[] = {{"behind", {0, 1}, 1, false, false},
               {"in front", {0, -0.5f}, 1, false, true},
               {"at the feet", {0, -1.5f}, 1, false, false},
               {"beside", {3, -0.5f}, 1, false, false},
               {"a faint one", {0, -0.5f}, 0.3f, false, false},
               {"an effect", {0, 1}, 1, false, true, Layer::Game_UI},
               {"light", {0, -0.5f}, 1, true, false}};
  for (auto& one : cases) {
    other->node->SetPosition(one.place);
    other->node->opacity = one.opacity;
    other->node->layer = one.layer;
    other->additive = one.additive;
    // The cases share one scene, so the outline gets 0.3 seconds, with draws in between, to settle
    // after the case before.
    for (int frame = 0; frame < 10; frame++) {
      Run(0.03f);
      DrawStage(renderer);
    }
    // Hero and other take 4 vertices each; what goes beyond 8 is the outline.
    EXPECT_EQ(renderer.LastFrame().vertices.size() > 8, one.isShown) << one.what;
  }
}

// --- particles

TEST_F(FigureTest, ParticlesKeepToTheirLimits) {
  NullRenderer renderer;
  Picture picture;
  auto* sparks = Scene()->Add("sparks")->Add<Particles>();
  sparks->picture = &picture;
  sparks->burst = 5;
  sparks->rate = 1000;
  sparks->most = 20;
  sparks->seconds = 0.5f;
  sparks->life = {0.2f, 0.4f};
  auto count = [&] {
    renderer.BeginFrame({100, 100}, {});
    sparks->Draw(renderer);
    renderer.EndFrame();
    return renderer.LastFrame().vertices.size() / 4;
  };
  EXPECT_EQ(count(), 0);
  sparks->Restart();
  // The burst comes with Restart itself, before any frame has run.
  EXPECT_EQ(count(), 5);
  Run(0.4f);
  // A rate of 1000 would have made 400 by now, but the limit of 20 holds them back.
  EXPECT_EQ(count(), 20);
  Run(0.2f);
  EXPECT_FALSE(sparks->IsEmitting());
  // Emission stopped at 0.5 seconds, while particles born near its end live for up to 0.4 more. At
  // 0.6 some are still seen; at 1.0 the last are gone.
  EXPECT_TRUE(sparks->IsVisible());
  Run(0.4f);
  EXPECT_FALSE(sparks->IsVisible());
}

TEST_F(FigureTest, ParticlesAreDrawnWhereTheyFlyNotWhereTheyBegin) {
  NullRenderer renderer;
  Picture picture{.size = {10, 10}};
  auto* sparks = Scene()->Add("sparks")->Add<Particles>();
  sparks->node->SetPosition({30, 0});
  sparks->node->SetRotation(40);
  sparks->picture = &picture;
  sparks->burst = 1;
  sparks->life = {9, 9};
  sparks->speed = {10, 10};
  // With the node's own 40 degrees this makes 180, straight to the left. At a speed of 10 the
  // particle covers the 30 units to the middle of the view in 3 seconds, while its node stays
  // outside.
  sparks->direction = 140;
  sparks->spread = 0;
  sparks->Restart();
  auto isDrawn = [&] {
    DrawStage(renderer);
    return !renderer.LastFrame().vertices.empty();
  };
  EXPECT_FALSE(isDrawn());
  Run(3);
  EXPECT_TRUE(isDrawn());
}

TEST_F(FigureTest, ATrailIsDrawnWhileAPartOfItShows) {
  NullRenderer renderer;
  auto* trail = Scene()->Add("trail")->Add<Trail>();
  auto isDrawnAt = [&](Vec2 place) {
    trail->node->SetPosition(place);
    Run(0.01f);
    DrawStage(renderer);
    return !renderer.LastFrame().vertices.empty();
  };
  EXPECT_FALSE(isDrawnAt({40, 0}));
  EXPECT_FALSE(isDrawnAt({50, 0}));
  // Neither end of this last piece, from 50 to -40, is in view. Testing the ends alone would miss
  // the part that crosses it.
  EXPECT_TRUE(isDrawnAt({-40, 0})) << "it has passed the view";
}

TEST_F(FigureTest, ParticlesEndAtTheirTarget) {
  NullRenderer renderer;
  Picture picture;
  auto* coins = Scene()->Add("coins")->Add<Particles>();
  Node* purse = Scene()->Add("purse");
  coins->node->SetRotation(50);
  coins->node->SetPosition({-3, 2});
  coins->picture = &picture;
  coins->target = purse;
  // Without size the four corners fall together, so the first vertex is the place of the particle.
  coins->size = {0, 0};
  coins->burst = 3;
  coins->Restart();
  Run(0.5f);
  // The target moves halfway through the flight, so the coins must follow where it is and not
  // where it was. They must also end there in spite of their own node's turn and place.
  purse->SetPosition({20, 30});
  Run(0.49f);
  renderer.BeginFrame({100, 100}, {});
  renderer.Begin(coins->node->GlobalMatrix(), 1);
  coins->Draw(renderer);
  renderer.EndFrame();
  ASSERT_EQ(renderer.LastFrame().vertices.size(), 12);
  EXPECT_LT(Distance(renderer.LastFrame().vertices[0].at, {20, 30}), 1);
}

// --- templates: clips, states, pools

class FigureFileTest : public FigureTest {
 protected:
  FigureFileTest() {
    SetContentFolder(folder.path);
    ForgetTemplates();
  }
  // Runs before the destructor of FigureTest, so the pools are emptied before the scene is reset.
  ~FigureFileTest() override {
    EmptyPools();
    ForgetTemplates();
  }
  Node* Make(const std::string& xml) {
    WriteTestFile(folder / "fx/Made.xml", xml);
    // The same file name is used each time, so a template read earlier has to be forgotten or the
    // new text would not be seen.
    ForgetTemplates();
    EXPECT_THAT(TemplateProblems("fx/Made"), testing::IsEmpty());
    return Instantiate("fx/Made", Scene());
  }
  TempFolder folder;
};

TEST_F(FigureFileTest, ParticlesAndRibbonsHaveMeasuresOfTheirOwn) {
  Node* made = Make(R"(<Node> <Particles size="0.2 0.5"/> <Trail width="0.9"/> <Sprite size="3 4"/> </Node>)");
  EXPECT_EQ(made->GetInChildren<Particles>()->size, Vec2(0.2f, 0.5f));
  EXPECT_EQ(made->GetInChildren<Trail>()->width, 0.9f);
  // For a sprite the attribute sets the size of its node, while particles keep a range of their
  // own under the same name.
  EXPECT_EQ(made->GetInChildren<Sprite>()->node->Size(), Vec2(3, 4));
}

TEST_F(FigureFileTest, ClipsMoveWhatTheirFileNames) {
  Node* card = Make(R"(
    <Node Clips.start="Show">
      <Sprite name="Icon"/>
      <Node name="Words"/>
      <clips name="Show" seconds="0.4">
        <tracks node="Icon" position="0,0 40,20" color="#000 #FFF" ease="Linear"/>
        <tracks node="Words" active="0:false 0.5:true"/>
        <tracks node="Icon" position="0.5:7,7 1:9,9" ease="Linear"/>
      </clips>
      <clips name="Wait" seconds="0.1" loops="true"><tracks rotation="0 90"/></clips>
    </Node>)");
  auto* clips = card->Get<Clips>();
  Node *icon = card->Find("Icon"), *words = card->Find("Words");
  std::vector<std::string> ended;
  clips->ended.Add(clips, [&](const std::string& clip) { ended.push_back(clip); });
  EXPECT_FALSE(words->IsActive());
  Run(0.1f);
  // Key times are shares of the clip. 0.1 of 0.4 seconds is a quarter, so x is 40 / 4 = 10. The
  // second position track does not reach its first key until 0.5 and leaves the icon alone so far.
  EXPECT_NEAR(icon->Position().x, 10, 0.01f);
  EXPECT_NEAR(icon->Get<Sprite>()->color.r, 0.25f, 0.01f);
  Run(0.15f);
  EXPECT_TRUE(words->IsActive());
  // At 0.25 seconds the share is 0.625, a quarter of the way from 7 to 9. Where two tracks move
  // the same thing, the later one wins once it has begun.
  EXPECT_NEAR(icon->Position().x, 7.5f, 0.01f);
  Run(0.2f);
  EXPECT_THAT(ended, testing::ElementsAre("Show"));
  EXPECT_EQ(icon->Position(), (Vec2{9, 9}));

  EXPECT_FALSE(clips->Play("Dance"));
  // A negative speed plays backwards, here twice as fast, so the clip takes 0.2 seconds and ends
  // at its first pose.
  EXPECT_TRUE(clips->Play("Show", -2));
  Run(0.1f);
  EXPECT_NEAR(clips->Share(), 0.5f, 0.01f);
  Run(0.15f);
  EXPECT_EQ(icon->Position(), (Vec2{0, 0}));
  EXPECT_FALSE(clips->IsPlaying());

  clips->Play("Wait");
  Run(1.05f);
  EXPECT_TRUE(clips->IsPlaying("Wait"));
  // 1.05 seconds are ten rounds of 0.1 and half of another.
  EXPECT_NEAR(clips->Share(), 0.5f, 0.05f);

  Node* copy = card->Clone();
  copy->Get<Clips>()->Hold("Show", 1);
  EXPECT_EQ(copy->Find("Icon")->Position(), (Vec2{9, 9}));
  EXPECT_EQ(icon->Position(), (Vec2{0, 0})) << "each copy moves its own elements";
}

TEST_F(FigureFileTest, StatesFollowTheirParameters) {
  Node* dice = Make(R"(
    <Node StateMachine="" Clips.start="101">
      <clips name="101"/> <clips name="102"/>
      <clips name="Roll" seconds="0.2"/>
      <clips name="Cheer" seconds="0.2"/>
      <transitions to="Cheer" when="HappyNewYear"/>
      <transitions to="Roll" when="IsMoving"/>
      <transitions from="Roll" to="102" when="ended !IsMoving Dice=102"/>
      <transitions from="Roll" to="101" when="ended Dice!=102"/>
    </Node>)");
  auto* states = dice->Get<StateMachine>();
  Run(0.02f);
  EXPECT_EQ(states->State(), "101");
  // A transition without a from can be taken in any state, and all conditions in its list must
  // hold. While IsMoving stays true, Roll is not begun anew each frame; otherwise it would not
  // have ended in time for the last check of 102.
  states->Set("Dice", 102);
  states->Set("IsMoving", true);
  Run(0.1f);
  EXPECT_EQ(states->State(), "Roll");
  states->Set("IsMoving", false);
  Run(0.05f);
  EXPECT_EQ(states->State(), "Roll") << "it rolls to the end";
  Run(0.1f);
  EXPECT_EQ(states->State(), "102");
  states->Set("HappyNewYear", true);
  Run(0.01f);
  EXPECT_EQ(states->State(), "Cheer");
}

TEST_F(FigureFileTest, PooledCopiesComeBackAsNew) {
  Make(R"(<Node scale="2"/>)");
  Node* first = TakePooled("fx/Made", Scene(), {1, 2}, 30, 2);
  EXPECT_EQ(first->Scale(), (Vec2{2, 2}));
  first->SetScale(5);
  first->opacity = 0;
  // This movement is still running when the node is given back. It has to stop then, or it would
  // drag the next user's copy away from (3, 4).
  MoveTo(first, {50, 50}, 1);
  GiveBack(first);
  GiveBack(first);
  EXPECT_FALSE(first->IsActive());

  Node* holder = Scene()->Add("holder");
  EXPECT_EQ(TakePooled("fx/Made", holder, {3, 4}), first);
  Node* second = TakePooled("fx/Made", Scene(), {}, 0, 2);
  EXPECT_NE(second, first) << "giving back twice makes one, not two";
  Run(0.5f);
  EXPECT_EQ(first->GlobalPosition(), (Vec2{3, 4}));
  EXPECT_EQ(first->Scale(), (Vec2{2, 2}));
  EXPECT_EQ(first->opacity, 1);

  // The last argument limits how many copies are in use at once; with first and second out, a
  // third is refused.
  EXPECT_EQ(TakePooled("fx/Made", Scene(), {}, 0, 2), nullptr);
  holder->Destroy();
  RunFrame();
  EXPECT_NE(TakePooled("fx/Made", Scene(), {}, 0, 2), nullptr) << "what died with its parent is not in use";
}

// --- camera

class CameraTest : public FigureTest {
 protected:
  CameraTest() {
    SetScreen({1080, 2160});
    camera = Scene()->Add("camera")->Add<FollowCamera>();
    unit = Scene()->Add("unit");
  }
  // The screen size is shared with other tests, so it is put back.
  ~CameraTest() override { SetScreen(smallestCanvas); }
  FollowCamera* camera;
  Node* unit;
};

TEST_F(CameraTest, FollowsInsideItsLimits) {
  camera->limits = {-20, -10, 40, 20};  // wide enough for the view, but not high enough
  unit->SetPosition({5, 30});
  camera->target = unit;
  camera->UpdatePosition(0.02f);
  EXPECT_EQ(camera->Position(), (Vec2{5, 30})) << "jumps there at first";
  unit->SetPosition({100, 30});
  camera->UpdatePosition(0.02f);
  // The view is 6.25 wide to either side, so its centre may go no further than 20 - 6.25 = 13.75.
  // One step covers 0.06 of the way there from 5, which gives 5.525.
  EXPECT_NEAR(camera->Position().x, 5 + (20 - 6.25f - 5) * 0.06f, 1e-4f);
  for (int i = 0; i < 100; i++) camera->UpdatePosition(0.1f);
  EXPECT_NEAR(camera->Position().x, 13.75f, 1e-3f);
  Run(0.1f);
  EXPECT_NEAR(fieldView.center.x, 13.75f, 1e-3f);
  unit->Destroy();
  Run(0.1f);
  EXPECT_NEAR(fieldView.center.x, 13.75f, 1e-3f);
  camera->MoveTo({-30, 0}, 0.1f);
  Run(0.2f);
  EXPECT_NEAR(fieldView.center.x, -30, 1e-3f) << "a scripted scene may";
}

TEST_F(CameraTest, ShakesCalmDown) {
  camera->target = unit;
  camera->speed = 50;  // shows the spring itself
  // The unit stays at the origin, so the camera's distance from there is the shake alone.
  auto farthest = [&](int steps, float seconds) {
    float far = 0;
    for (; steps > 0; steps--) {
      camera->UpdatePosition(seconds);
      far = std::max(far, camera->Position().Length());
    }
    return far;
  };
  // The first update jumps to the target, so that this jump is not measured as part of the shake.
  camera->UpdatePosition(0.02f);
  camera->Shake(20);
  EXPECT_GT(farthest(10, 0.02f), 0.3f);
  farthest(200, 0.02f);
  EXPECT_EQ(farthest(50, 0.02f), 0) << "and never starts again";
  camera->Shake2(5, 1);
  float early = farthest(20, 0.02f);
  EXPECT_NEAR(farthest(20, 0.02f), early, early / 10) << "steady until its time is over";
  farthest(200, 0.02f);
  EXPECT_EQ(farthest(50, 0.02f), 0);
  camera->speed = 4;
  camera->Shake(20);
  EXPECT_LT(farthest(100, 0.25f), 2) << "long frames do not feed it";
}

TEST_F(CameraTest, KeepsItsTargetOverALongPause) {
  camera->target = unit;
  camera->fixedUpdate = false;
  Run(0.1f);
  unit->SetPosition({5, 0});
  camera->Shake(20);
  // One frame of a whole minute. Taken as a single step it must not throw the camera far from its
  // target.
  Run(60, 60);
  EXPECT_LT((camera->Position() - Vec2{5, 0}).Length(), 5);
}

TEST_F(CameraTest, GoesWhereItIsSent) {
  camera->target = unit;
  Run(0.1f);
  // Linear makes the halfway check simple: after 0.5 of 1 second x is 5. The target is still set
  // but must not pull the camera back.
  camera->MoveTo({10, 4}, 1).SetEase(Ease::Linear);
  camera->ZoomTo(20, 0.5f);
  Run(0.5f);
  EXPECT_NEAR(fieldView.center.x, 5, 0.2f);
  Run(1);
  EXPECT_EQ(fieldView.center, (Vec2{10, 4}));
  EXPECT_EQ(fieldView.halfHeight, 20);
}

}  // namespace
