// The places of the game, as it gets them: tools/content has packed them.
#include <gtest/gtest.h>

#include <queue>
#include <set>

#include "engine/draw/Atlas.h"
#include "engine/draw/Renderer.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Body.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "world/FieldLayers.h"

namespace {

struct MapsTest : testing::TestWithParam<const char*> {
  void SetUp() override {
    SetContentFolder("build/content");
    for (const std::string& name : ListContent("art")) {
      if (name.ends_with(".atlas")) LoadAtlas(name);
    }
    map = Instantiate(GetParam(), Scene());
    RunFrame();
  }
  void TearDown() override {
    ForgetTemplates();
    ResetScene();
    RunFrame();
    SetContentFolder("build/content");
  }

  Node* map = nullptr;
};

bool IsFree(Vec2 place) {
  constexpr float feet = 0.35f;
  constexpr uint32_t walls = 1 << int(FieldLayer::Wall) | 1 << int(FieldLayer::SkillThroughWall);
  std::vector<FoundShape> found;
  Physics().Find(Hull::Circle(feet, place), walls, found);
  return found.empty();
}

// The squares to which one can walk from a place.
std::set<std::pair<int, int>> ReachedFrom(Vec2 start) {
  constexpr int farthest = 100;  // in squares of half a world unit
  std::set<std::pair<int, int>> reached;
  std::queue<std::pair<int, int>> next({{int(std::lround(start.x * 2)), int(std::lround(start.y * 2))}});
  while (!next.empty()) {
    auto [x, y] = next.front();
    next.pop();
    if (std::max(std::abs(x), std::abs(y)) > farthest || reached.contains({x, y}) || !IsFree(Vec2{x / 2.0f, y / 2.0f}))
      continue;
    reached.insert({x, y});
    for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) next.push({x + dx, y + dy});
  }
  return reached;
}

TEST_P(MapsTest, EveryPlaceCanBeReached) {
  EXPECT_EQ(TemplateProblems(GetParam()), std::vector<std::string>{});
  Node* places = map->Find("Places");
  ASSERT_TRUE(places && places->Children().size() > 2);
  auto reached = ReachedFrom(places->Children()[0]->GlobalPosition());
  for (Node* place : places->Children()) {
    Vec2 at = place->GlobalPosition();
    EXPECT_TRUE(reached.contains({int(std::lround(at.x * 2)), int(std::lround(at.y * 2))}))
        << place->name << " at " << at.x << ' ' << at.y;
  }
}

TEST_P(MapsTest, IsCheapToDraw) {
  constexpr size_t mostQuads = 1500;
  SetScreen({1920, 1080});
  for (Node* place : map->Find("Places")->Children()) {
    fieldView.center = place->GlobalPosition();
    RunFrame();
    DrawStage(ActiveRenderer());
    EXPECT_LT(ActiveRenderer().LastFrame().vertices.size(), mostQuads * 4) << place->name;
    EXPECT_GT(ActiveRenderer().LastFrame().vertices.size(), 4 * 50u) << place->name;
  }
  SetScreen({1080, 1920});
}

INSTANTIATE_TEST_SUITE_P(Maps, MapsTest, testing::Values("LanternTown", "ReedBank", "BlossomPath"),
                         [](auto& info) { return info.param; });

}  // namespace
