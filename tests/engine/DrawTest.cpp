// What the graphics driver really draws, read back from a window without a display.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/controls/TouchArea.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Shapes.h"
#include "engine/elements/Plain.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/HidesBelow.h"
#include "engine/stage/Stage.h"
#include "engine/window/Window.h"

using testing::ElementsAre;

namespace {

constexpr Color32 white{255, 255, 255, 255}, red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255},
    clear{0, 0, 0, 0};

// A frame of 8 by 8 pixels; one unit is one pixel.
class DrawTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    StopClock(1000);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    window = new Window("test", 8, 8);
  }
  static void TearDownTestSuite() { delete std::exchange(window, nullptr); }
  void SetUp() override { renderer.BeginFrame({8, 8}, {}); }
  static void Pass(double seconds) {
    AdvanceClock(seconds);
    SampleClock();
  }

  TextureId TextureOf(int width, const std::vector<Color32>& pixels) {
    return renderer.MakeTexture(TextureKind::Color, width, int(pixels.size()) / width, pixels.data());
  }
  void Fill(const Rect& rect, Color32 color, float opacity = 1) {
    renderer.Begin({}, opacity);
    DrawRectangle(renderer, rect, color);
  }
  // The frame from the top, a letter for each pixel's colour.
  std::vector<std::string> Drawn() {
    renderer.EndFrame();
    Pixels frame = renderer.ReadFrame();
    std::vector<std::string> rows;
    for (int y = 0; y < frame.height; y++) {
      std::string& row = rows.emplace_back();
      for (int x = 0; x < frame.width; x++) row += Letter(frame.Row(y)[x]);
    }
    return rows;
  }
  // The first row of a frame that this texture fills
  std::string DrawnWith(TextureId texture) {
    renderer.BeginFrame({8, 8}, {});
    renderer.Begin({}, 1);
    DrawPicture(renderer, {.texture = texture}, {0, 0, 8, 8});
    return Drawn()[0];
  }
  static char Letter(Color32 c) {
    int bits = (c.r > 127) << 2 | (c.g > 127) << 1 | (c.b > 127);
    return ".bgcrmyw"[bits];
  }

  static inline Window* window;
  Renderer& renderer = ActiveRenderer();
};

TEST_F(DrawTest, ColorsMixAsPaintAndLight) {
  struct Case {
    const char* what;
    Color32 texel, color, dark;
    float opacity;
    bool addsLight;
    Color32 expected;  // on a blue ground
  };
  constexpr Color32 ink{0, 0, 0, 255}, halfWhite{128, 128, 128, 128}, paper{128, 128, 128, 255};
  const Case cases[] = {
      {"colour multiplies", white, {255, 128, 0, 255}, clear, 1, false, {255, 128, 0}},
      {"half a texel", halfWhite, white, clear, 1, false, {128, 128, 255}},
      {"half a colour", white, {255, 0, 0, 128}, clear, 1, false, {128, 0, 127}},
      {"faded object", white, red, clear, 0.5f, false, {128, 0, 127}},
      {"dark colour shows in dark texels", ink, white, {255, 0, 0, 0}, 1, false, {255, 0, 0}},
      {"and not in light ones", white, green, {255, 0, 0, 0}, 1, false, {0, 255, 0}},
      {"both in between", paper, green, {255, 0, 0, 0}, 1, false, {127, 128, 0}},
      {"dark colour fades too", ink, white, {255, 0, 0, 0}, 0.5f, false, {128, 0, 127}},
      {"grey", white, red, {0, 0, 0, 255}, 1, false, {76, 76, 76}},
      {"half grey", white, red, {0, 0, 0, 128}, 1, false, {165, 38, 38}},
      {"light is added", white, {255, 64, 0, 255}, clear, 1, true, {255, 64, 255}},
      {"faded light", white, red, clear, 0.5f, true, {128, 0, 255}},
  };
  for (const Case& c : cases) {
    TextureId texture = TextureOf(1, {c.texel});
    renderer.BeginFrame({8, 8}, {}, {0, 0, 1, 1});
    renderer.Begin({}, c.opacity);
    if (c.addsLight) renderer.AddLight();
    Picture picture{.texture = texture};
    DrawPicture(renderer, picture, {0, 0, 8, 8}, {.color = c.color, .dark = c.dark});
    renderer.EndFrame();
    Color32 drawn = renderer.ReadFrame().Row(4)[4];
    EXPECT_NEAR(drawn.r, c.expected.r, 1) << c.what;
    EXPECT_NEAR(drawn.g, c.expected.g, 1) << c.what;
    EXPECT_NEAR(drawn.b, c.expected.b, 1) << c.what;
    renderer.FreeTexture(texture);
  }
}

TEST_F(DrawTest, ViewAndMatrixPlaceEveryObject) {
  renderer.SetView(Matrix::Placed({4, 4}));
  renderer.Begin(Matrix::Placed({1, 0}, 90, {2, 1}), 1);
  DrawRectangle(renderer, {0, 0, 1, 3}, red);
  renderer.SetView({});
  Fill({0, 0, 1, 1}, green);
  EXPECT_THAT(Drawn(), ElementsAre("........", "........", "..rrr...", "..rrr...", "........", "........", "........",
                                   "g......."));
}

TEST_F(DrawTest, APromisedTextureIsMadeWhenItIsDrawnAndTheLongestUnseenMakesRoom) {
  constexpr int count = 4;  // one more than all may take for long
  std::array<int, count> asked{};
  std::array<TextureId, count> textures;
  for (int i = 0; i < count; i++) {
    textures[i] = renderer.PromiseTexture([&asked, i] { return asked[i]++, Pixels(2600, 2600, green); });
  }
  auto drawAll = [&] {
    for (TextureId texture : textures) {
      EXPECT_EQ(DrawnWith(texture), "gggggggg");
      Pass(1);
    }
  };
  Drawn();
  EXPECT_EQ(asked[0], 0);
  drawAll();
  drawAll();
  EXPECT_THAT(asked, ElementsAre(1, 1, 1, 1)) << "all were seen just now";
  Pass(20);
  Drawn();
  std::ranges::reverse(textures);
  drawAll();
  EXPECT_THAT(asked, ElementsAre(2, 1, 1, 1));
  for (TextureId texture : textures) renderer.FreeTexture(texture);
}

TEST_F(DrawTest, APromiseThatFailsIsTriedAgainLater) {
  for (bool isMemoryShort : {false, true}) {
    int asked = 0;
    TextureId texture = renderer.PromiseTexture([&] {
      if (asked++ > 0) return Pixels(1, 1, green);
      return isMemoryShort ? throw std::bad_alloc() : Pixels();
    });
    for (int frame = 0; frame < 100; frame++) EXPECT_EQ(DrawnWith(texture), "........");
    EXPECT_EQ(asked, 1) << "not in each frame";
    Pass(11);
    EXPECT_EQ(DrawnWith(texture), "gggggggg");
    renderer.FreeTexture(texture);
  }
}

TEST_F(DrawTest, ManyTexturesTakeTurns) {
  std::vector<Color32> layers{red, green, blue};
  TextureId stack = renderer.MakeTexture(TextureKind::Color, 1, 1, layers.data(), 3);
  std::vector<TextureId> textures{stack,
                                  stack + 1,
                                  stack + 2,
                                  TextureOf(1, {white}),
                                  TextureOf(1, {red}),
                                  TextureOf(1, {green}),
                                  TextureOf(1, {blue})};
  uint8_t grey = 0;
  textures.push_back(renderer.MakeTexture(TextureKind::Grey, 1, 1, &grey));
  grey = 255;
  renderer.UpdateTexture(textures.back(), 0, 0, 1, 1, &grey);
  for (int y = 0; y < 8; y++) {
    for (int x = 0; x < 8; x++) {
      renderer.Begin({}, 1);
      DrawPicture(renderer, {.texture = textures[x]}, {float(x), float(y), 1, 1});
    }
  }
  EXPECT_THAT(Drawn(), testing::Each("rgbwrgbw"));
  for (TextureId texture : textures) renderer.FreeTexture(texture);
}

TEST_F(DrawTest, StacksOfTexturesNeedOneCall) {
  std::vector<Color32> layers{red, green, blue};
  TextureId atlas = renderer.MakeTexture(TextureKind::Color, 1, 1, layers.data(), 3);
  TextureId glyphs = renderer.MakeTexture(TextureKind::Grey, 1, 1);
  for (int i = 0; i < 100; i++) {
    renderer.Begin({}, 1);
    renderer.Quads(i % 2 ? glyphs : atlas + i % 3, 1);
  }
  renderer.EndFrame();
  EXPECT_EQ(renderer.LastFrame().calls.size(), 1u);
}

TEST_F(DrawTest, MasksNest) {
  auto push = [&](std::initializer_list<Rect> shape, bool inverted = false) {
    renderer.PushMask(inverted);
    for (const Rect& rect : shape) Fill(rect, red, 0.1f);  // how it looks does not matter
    renderer.MaskReady();
  };
  push({{0, 0, 6, 8}, {6, 0, 2, 4}});  // all but the upper right corner
  Fill({0, 0, 8, 8}, red);
  push({{0, 6, 1, 1}, {2, 2, 3, 3}}, true);
  Fill({0, 0, 8, 7}, green);
  push({{1, 1, 7, 5}});  // a plain rectangle
  Fill({0, 0, 8, 8}, blue);
  renderer.PopMask();
  renderer.PopMask();
  push({{3, 3, 1, 1}, {7, 7, 1, 1}});  // takes the place of the inverted one
  Fill({0, 0, 8, 8}, white);
  renderer.PopMask();
  renderer.PopMask();
  Fill({7, 7, 1, 1}, green);
  EXPECT_THAT(Drawn(), ElementsAre("rrrrrr.g", "rggggg..", "gbbbbb..", "gbrrrb..", "gbrwrbbb", "gbrrrbbb", "gbbbbbbb",
                                   "gggggggg"));
}

TEST_F(DrawTest, MasksBeyondTheDeepestAreIgnored) {
  for (int i = 0; i < 9; i++) {
    renderer.PushMask(true);
    Fill({float(i % 8), float(i / 8), 1, 1}, red);
    renderer.MaskReady();
  }
  Fill({0, 0, 8, 2}, white);
  for (int i = 0; i < 9; i++) renderer.PopMask();
  Fill({0, 7, 8, 1}, white);
  EXPECT_THAT(Drawn(), ElementsAre("wwwwwwww", "........", "........", "........", "........", "........", "wwwwwwww",
                                   "........"));
}

TEST_F(DrawTest, MaskHasTheFormOfItsPicture) {
  TextureId hole = TextureOf(2, {white, clear, {100, 100, 100, 100}, white});
  renderer.PushMask(false);
  renderer.Begin({}, 1);
  DrawPicture(renderer, {.texture = hole, .uv = {0.25f, 0.25f, 0.5f, 0.5f}}, {0, 0, 8, 8});
  renderer.MaskReady();
  Fill({0, 0, 8, 8}, white);
  renderer.PopMask();
  auto rows = Drawn();
  EXPECT_EQ(rows[0][0], 'w');
  EXPECT_EQ(rows[0][7], '.');
  EXPECT_EQ(rows[7][0], '.');
  EXPECT_EQ(rows[7][7], 'w');
}

TEST_F(DrawTest, WhatHidesAllBehindItIsSeenItself) {
  struct Sheet : Drawable {
    Color32 color;
    void Draw(Painter& painter) override { DrawRectangle(painter, node->LaidRect(), color); }
  };
  SetScreen({8, 8});
  for (Color32 color : {red, green}) {
    Node* node = SceneCanvas()->Add("Sheet");
    node->SetAnchors({0, 0}, {1, 1});
    node->Add<Sheet>()->color = color;
    node->Add<TouchArea>();  // is drawn too, with nothing to see
    node->Add<HidesBelow>();
  }
  RunFrame();
  DrawStage(renderer);
  EXPECT_EQ(Letter(renderer.ReadFrame().Row(4)[4]), 'g');
  ResetScene();
  SetScreen({1080, 1920});
}

TEST_F(DrawTest, GroundOfOneColorIsNotPaintedWhereItFillsTheView) {
  SetScreen({8, 8});
  auto* ground = Scene()->Add("Ground")->Add<Box>();
  ground->color = {0, 1, 0};
  for (float width : {100.0f, 10.0f}) {
    ground->node->SetSize({width, 100});
    RunFrame();
    DrawStage(renderer);
    EXPECT_EQ(Letter(renderer.ReadFrame().Row(4)[4]), 'g');
    EXPECT_EQ(renderer.LastFrame().vertices.empty(), width == 100);
  }
  ResetScene();
  SetScreen({1080, 1920});
}

TEST_F(DrawTest, PicturesFillRectangles) {
  // Corners r, g, b, w; edges c; the middle m.
  constexpr Color32 c{0, 255, 255, 255}, m{255, 0, 255, 255};
  TextureId texture = TextureOf(4, {red, c, c, green, c, m, m, c, c, m, m, c, blue, c, c, white});
  struct Case {
    const char* what;
    Rect rect;
    PictureStyle style;
    std::vector<std::string> expected;  // from the top of the frame
    float unit = 1;                     // of a pixel of the picture
  };
  const Case cases[] = {
      {"borders keep their size",
       {0, 1, 8, 5},
       {},
       {"........", "........", "rccccccg", "cmmmmmmc", "cmmmmmmc", "cmmmmmmc", "bccccccw", "........"}},
      {"and shrink together where there is no room",
       {0, 0, 4, 4},
       {},
       {"", "", "", "", "rrgg....", "rrgg....", "bbww....", "bbww...."},
       4},
      {"mirrored",
       {0, 0, 6, 4},
       {.mirrorX = true, .mirrorY = true},
       {"", "", "", "", "wccccb..", "cmmmmc..", "cmmmmc..", "gccccr.."}},
      {"tiled and scrolled",
       {0, 0, 8, 6},
       {.isTiled = true, .scroll = {0.25f, 0}},
       {"", "", "mmccmmcc", "ccwbccwb", "ccgrccgr", "mmccmmcc", "mmccmmcc", "ccwbccwb"}},
      {"filled from the right",
       {0, 0, 8, 4},
       {.fill = 0.25f, .fillWay = FillWay::FromRight},
       {"", "", "", "", "......cg", "......mc", "......mc", "......cw"}},
      {"filled from the bottom",
       {0, 0, 4, 4},
       {.fill = 0.5f, .fillWay = FillWay::FromBottom},
       {"", "", "", "", "........", "........", "cmmc....", "bccw...."}},
      {"filled clockwise from the top",
       {0, 0, 4, 4},
       {.fill = 0.25f, .fillWay = FillWay::Clockwise},
       {"", "", "", "", "..cg....", "..mc....", "........", "........"}},
  };
  for (const Case& one : cases) {
    renderer.BeginFrame({8, 8}, {});
    renderer.Begin({}, 1);
    float unit = one.unit;
    Picture picture{.texture = texture, .size = {4 * unit, 4 * unit}, .stretch = {unit, unit, unit, unit}};
    DrawPicture(renderer, picture, one.rect, one.style);
    std::vector<std::string> drawn = Drawn();
    for (int y = 0; y < 8; y++) {
      EXPECT_EQ(drawn[y], one.expected[y].empty() ? "........" : one.expected[y]) << one.what << ", row " << y;
    }
  }
  renderer.FreeTexture(texture);
}

// In a process of its own, since a driver stays once it is there.
TEST(WindowDeathTest, GoesOnWithoutADriver) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  auto open = [] {
    setenv("SDL_VIDEODRIVER", "none", 1);
    Window window("test", 40, 30);
    ActiveRenderer().BeginFrame(window.Size(), {});
    DrawRectangle(ActiveRenderer(), {0, 0, 1, 1}, white);
    ActiveRenderer().EndFrame();
    window.Poll([](const SDL_Event&) {});
    bool isSaved = window.SavePicture("/dev/null");
    window.Show();
    std::_Exit(!isSaved && ActiveRenderer().LastFrame().size == Vec2{40, 30} ? 0 : 1);
  };
  EXPECT_EXIT(open(), testing::ExitedWithCode(0), "nothing is drawn: none not available");
}

}  // namespace
