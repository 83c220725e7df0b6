// 2,000 pictures of one atlas, half of them moving, turning and changing colour.
#include "Bench.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Shapes.h"
#include "engine/window/Window.h"

namespace {

constexpr int pictureCount = 50, quadCount = 2000;

void MakeAtlas() {
  AtlasBuilder builder;
  for (int i = 0; i < pictureCount; i++) {
    // The largest is 49 * 5 = 245, which still fits a byte; more than 52 pictures would wrap
    // around.
    uint8_t shade = uint8_t(i * 5);
    builder.Add({.name = "bench" + std::to_string(i), .size = {80, 60}}, Pixels(80, 60, {shade, 200, 100, 255}));
  }
  LoadAtlas(builder.Build(), "bench");
}

void DrawQuads(Window& window, const std::vector<const Picture*>& pictures, int frame) {
  Renderer& renderer = ActiveRenderer();
  renderer.BeginFrame(window.Size(), {});
  for (int i = 0; i < quadCount; i++) {
    // Scatters the pictures over the window the same way in each run: number 100 lands at 5300 %
    // 1080 = 980 and 9700 % 1920 = 100.
    Vec2 place{float(i * 53 % 1080), float(i * 97 % 1920)};
    PictureStyle style;
    // The odd ones turn one degree a frame and drift up to 90 pixels to the right before they
    // start again; the cast of `frame` wraps at 256.
    if (i % 2) {
      float turn = float((frame + i) % 360);
      style.color = Color32{uint8_t(frame), uint8_t(i), 255, 200};
      renderer.Begin(Matrix::Placed(place + Vec2{turn / 4, 0}, turn), 1);
    } else {
      renderer.Begin(Matrix::Placed(place), 1);
    }
    const Picture& picture = *pictures[i % pictureCount];
    // The offset is half of 80 by 60, so a picture turns about its middle.
    DrawPicture(renderer, picture, {-40, -30, picture.size.x, picture.size.y}, style);
  }
  renderer.EndFrame();
  window.Show();
}

Measured Quads() {
  Window window("bench", 1080, 1920);
  MakeAtlas();
  std::vector<const Picture*> pictures;
  // Looked up before the measuring starts, so that finding by name is not part of a frame.
  for (int i = 0; i < pictureCount; i++) pictures.push_back(FindPicture("bench" + std::to_string(i)));
  int frame = 0;
  return MeasureFrames(600, [&] { DrawQuads(window, pictures, frame++); });
}

}  // namespace

BENCH(Draw2000Pictures, "ms", 0.57) { return Quads().milliseconds; }
BENCH(Draw2000PicturesAllocations, "allocations", 0) { return Quads().allocations; }
