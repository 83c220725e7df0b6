// 100 figures that all move: once as 12 sprites on 12 nodes each, once as skeletons.
#include <fmt/format.h>

#include "Bench.h"
#include "engine/draw/Atlas.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/window/Window.h"

namespace {

constexpr int figureCount = 100, partCount = 12;

std::string PartName(int part) { return "figure" + std::to_string(part); }

void MakePictures() {
  AtlasBuilder builder;
  for (int i = 0; i < partCount; i++)
    builder.Add({.name = PartName(i), .size = {80, 60}}, Pixels(80, 60, {90, 200, 100, 255}));
  LoadAtlas(builder.Build(), "figures");
}

// Parts on one another, as arms hang on a body, and a motion that turns all of them.
void MakeSkeleton() {
  std::string parts, ends, poses;
  for (int i = 0; i < partCount; i++) {
    // Parts 5 and 11 are the loose ones.
    parts += fmt::format(R"(<Part name="P{0}" picture="figure{0}" at="8 20" order="{0}" loose="{1}">)", i, i % 6 == 5);
    // Parts stay open until the third closes them all, which makes four chains of three. The
    // number of parts must remain a multiple of three, or the last chain would lack its closing
    // tags.
    if (i % 3 == 2) parts += "</Part></Part></Part>";
  }
  for (int at = 0; at < 4; at++) {
    poses += fmt::format(R"(<Pose at="{}")", at * 0.25);
    // Angles lie between -30 and 29: at the second pose, part 2 gets (31 + 34) % 60 - 30 = -25.
    for (int i = 0; i < partCount; i++) poses += fmt::format(R"( P{}="{}")", i, (at * 31 + i * 17) % 60 - 30);
    poses += "/>";
  }
  ReadSkeletons(
      fmt::format(R"(<Body name="bench">{}<Motion name="idle" time="1" loop="true">{}</Motion></Body>)", parts, poses));
}

// Sprites and Skeletons offer the same two static functions, through which Figures builds and
// moves either kind.
struct Sprites {
  static void Add(Node* figure) {
    for (int i = 0; i < partCount; i++) {
      auto* sprite = figure->Add("part")->Add<Sprite>();
      sprite->picture = FindPicture(PartName(i));
    }
  }
  static void Move(Node* figure, float time) {
    float turn = 0;
    // `turn` doubles as the number of the part: it shifts the phase, the height and the angle, so
    // that no two parts move alike. At time 0 part 3 stands at height 0.3, turned by 3.
    for (Node* part : figure->Children()) {
      part->SetPosition({std::sin(time + turn), turn * 0.1f});
      part->SetRotation(10 * time + turn++);
    }
  }
};

struct Skeletons {
  static void Add(Node* figure) { figure->Add<SkeletonPlayer>()->SetBody("bench"); }
  // Touches the node of the figure alone, where the sprites above have all twelve of their nodes
  // set in each frame.
  static void Move(Node* figure, float time) { figure->SetX(std::sin(time)); }
};

template <class Kind>
Measured Figures() {
  Window window("bench", 1080, 1920);
  MakePictures();
  MakeSkeleton();
  std::vector<Node*> figures;
  for (int i = 0; i < figureCount; i++) {
    Kind::Add(figures.emplace_back(Scene()->Add("figure")));
    // Ten to a row: figure 37 starts at 7, 3.
    figures.back()->SetPosition({float(i % 10), float(i / 10)});
  }
  // The clock is moved by hand, a sixtieth of a second per call, so the motion does not depend on
  // how fast the machine is.
  StopClock(1e9);
  float time = 0;
  Measured measured = MeasureFrames(1000, [&] {
    AdvanceClock(1 / 60.);
    time += 1 / 60.f;
    for (Node* figure : figures) Kind::Move(figure, time);
    RunFrame();
    DrawStage(ActiveRenderer());
  });
  // Clears the scene while the window still exists, as that is a local and closes on return. The
  // pointers in `figures` must not be used after this.
  ResetScene();
  FreeDestroyed();
  return measured;
}

}  // namespace

BENCH(Figures100OfSprites, "ms", 0.33) { return Figures<Sprites>().milliseconds; }
BENCH(Figures100OfSkeletons, "ms", 0.33) { return Figures<Skeletons>().milliseconds; }
BENCH(Figures100OfSkeletonsAllocations, "allocations", 0) { return Figures<Skeletons>().allocations; }
