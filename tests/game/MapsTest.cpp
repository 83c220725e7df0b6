// The places of the game, as it gets them: tools/content has packed them.
#include <gtest/gtest.h>

#include <filesystem>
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
#include "net/messages/account.pb.h"
#include "shell/player/MyPlayer.h"
#include "world/FieldLayers.h"
#include "world/MapRoot2.h"
#include "world/WayFinder.h"

namespace {

void LoadArt() {
  SetContentFolder("build/content");
  for (const std::string& name : ListContent("art")) {
    if (name.ends_with(".atlas")) LoadAtlas(name);
  }
}

struct MapsTest : testing::TestWithParam<const char*> {
  void SetUp() override {
    LoadArt();
    MyPlayer::Create({});  // without a player a map leads to the title
    map = Instantiate(GetParam(), Scene());
    RunFrame();
  }
  void TearDown() override {
    ForgetTemplates();
    ResetScene();
    RunFrame();
    MyPlayer::Destroy();
    SetContentFolder("build/content");
  }

  Node* map = nullptr;
};

constexpr uint32_t solid = 1 << int(FieldLayer::Wall) | 1 << int(FieldLayer::SkillThroughWall);
constexpr uint32_t closedToPlayers = solid | 1 << int(FieldLayer::Default) | 1 << int(FieldLayer::PlayerWall);

bool IsFree(Vec2 place, float radius = 0.35f, uint32_t walls = solid) {
  std::vector<FoundShape> found;
  Physics().Find(Hull::Circle(radius, place), walls, found);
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

// Where feet can get to from the start, but on none of the squares of a way.
std::vector<Vec2> CornersOf(const MapRoot2& map, Vec2 start) {
  constexpr float step = 0.1f, feet = 0.4f, clearance = 0.45f, square = 0.5f;
  auto reach = [&](Vec2 from, Vec2 origin, float step, float radius) {
    std::set<std::pair<int, int>> reached;
    std::queue<std::pair<int, int>> next;
    next.push({int(std::lround((from.x - origin.x) / step)), int(std::lround((from.y - origin.y) / step))});
    while (!next.empty()) {
      const auto [x, y] = next.front();
      next.pop();
      const Vec2 place = origin + Vec2{float(x), float(y)} * step;
      if (reached.contains({x, y}) || !Rect::Between(map.boundsMin, map.boundsMax).Contains(place) ||
          !IsFree(place, radius, closedToPlayers))
        continue;
      reached.insert({x, y});
      for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) next.push({x + dx, y + dy});
    }
    return reached;
  };
  const Vec2 origin = map.boundsMin + Vec2{square, square} / 2;
  const auto ways = reach(start, origin, square, clearance);
  std::vector<Vec2> corners;
  for (auto [x, y] : reach(start, {}, step, feet)) {
    const Vec2 place = Vec2{float(x), float(y)} * step, at = (place - origin) / square;
    bool isOnWay = false;
    for (int dx : {-1, 0, 1}) {
      for (int dy : {-1, 0, 1}) isOnWay |= ways.contains({int(std::lround(at.x)) + dx, int(std::lround(at.y)) + dy});
    }
    if (!isOnWay) corners.push_back(place);
  }
  return corners;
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

// Who hunts by itself would stand there for good.
TEST(Ways, LeadOutOfEveryCornerOfEveryMap) {
  constexpr float near = 1;
  LoadArt();
  for (const std::string& file : ListContent("maps")) {
    Node* map = file.ends_with(".xml") ? Instantiate(std::filesystem::path(file).stem().string(), Scene()) : nullptr;
    RunFrame();
    const MapRoot2* root = map ? map->Get<MapRoot2>() : nullptr;
    if (Node* spawn = root ? map->Find("Spawn") : nullptr) {
      const Vec2 start = spawn->GlobalPosition();
      auto isThere = [&](Vec2 place) { return Distance(place, start) < near; };
      WayFinder ways(Rect::Between(root->boundsMin, root->boundsMax));
      for (Vec2 corner : CornersOf(*root, start)) {
        std::optional<Vec2> place = corner;
        for (int i = 0; i < 100 && place && !isThere(*place); i++) place = ways.NextCorner(*place, start, isThere);
        EXPECT_TRUE(place && isThere(*place)) << file << ": " << corner.x << ' ' << corner.y;
      }
    }
    ResetScene();
    RunFrame();
  }
}

INSTANTIATE_TEST_SUITE_P(Maps, MapsTest, testing::Values("LanternTown", "ReedBank", "BlossomPath"),
                         [](auto& info) { return info.param; });

}  // namespace
