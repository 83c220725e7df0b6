#include <gtest/gtest.h>

#include <map>
#include <random>
#include <set>

#include "engine/physics/PhysicsWorld.h"

namespace {

constexpr float StepTime = 0.02f;

class PhysicsTest : public testing::Test {
 protected:
  PhysicsWorld world;
  std::map<uint32_t, std::string> names;  // by slot
  std::map<std::string, BodyId> bodies;   // by name
  std::vector<std::string> heard;
  std::function<void(const std::string&)> react = [](auto&) {};
  std::mt19937 random{7};

  PhysicsTest() {
    world.hear = [this](const Contact& contact) {
      const char* phases[] = {" meets ", " touches ", " leaves "};
      std::string line = names[contact.self.body.slot] + phases[contact.phase] + names[contact.other.body.slot];
      heard.push_back(line);
      react(line);
    };
  }
  BodyId Add(const std::string& name, BodyKind kind, Vec2 position, const Shape& shape, int layer = 0,
             bool solid = false) {
    BodyId body = world.Add(kind, position);
    names[body.slot] = name;
    bodies[name] = body;
    world.Add(body, shape, layer, solid);
    return body;
  }
  BodyId AddWall(Rect rect) { return Add("wall", BodyKind::Static, rect.Center(), Hull::Box(rect.Size()), 0, true); }
  void Step() {
    world.Move(StepTime);
    world.TellContacts();
  }
  float Random(float from, float to) { return std::uniform_real_distribution(from, to)(random); }
  std::vector<std::string> HeardInStep() {
    Step();
    return std::exchange(heard, {});
  }
};

using Lines = std::vector<std::string>;

}  // namespace

TEST_F(PhysicsTest, ASlidingBodyFollowsWallsAndRestsInCorners) {
  const Hull circle = Hull::Circle(0.3f), box = Hull::Box({1, 0.6f}), capsule = Hull::Capsule({0, -1}, {0, 1}, 0.3f);
  const Rect east{1, -9, 5, 18}, north{-9, 2, 18, 5};
  const std::vector<Rect> floor{{-1, -9, 2, 8.7f}, {1, -2, 1, 1.7f}, {2, -3, 4, 2.7f}};  // of three pieces
  struct Case {
    const char* name;
    Shape body;
    std::vector<Rect> walls;
    Vec2 velocity, end;  // after two seconds from (0, 0)
    size_t leansOn;
  } cases[] = {
      {"along a wall", circle, {east}, {3, 1}, {0.695f, 2}, 1},
      {"over seams", circle, floor, {2, -1}, {4, 0.005f}, 1},
      {"a box over seams", box, floor, {2, -1}, {4, 0.005f}, 1},
      {"into a corner", circle, {east, north}, {5, 4}, {0.695f, 1.695f}, 2},
      {"round a corner", circle, {{1, -9, 1, 9.5f}}, {2, 1}, {3.46f, 2.07f}, 0},
      {"between walls", circle, {{-1, 0.32f, 9, 1}, {-1, -1.32f, 9, 1}}, {1, 2}, {2, 0.015f}, 1},
      {"fast against a wall", capsule, {east}, {50, 0}, {0.695f, 0}, 1},
  };
  for (const Case& one : cases) {
    world = PhysicsWorld();
    BodyId body = Add("unit", BodyKind::Sliding, {}, one.body, 0, true);
    for (Rect wall : one.walls) AddWall(wall);
    world.SetVelocity(body, one.velocity);
    for (int i = 0; i < 99; ++i) Step();
    Vec2 before = world[body].position;
    Step();
    EXPECT_LT(Distance(world[body].position, one.end), 0.01f) << one.name;
    EXPECT_EQ(world[body].normals.size(), one.leansOn) << one.name;
    if (one.leansOn == 2) EXPECT_LT(Distance(before, world[body].position), 1e-4f) << one.name << " trembles";
  }
}

TEST_F(PhysicsTest, ASlidingBodyNeverLeavesItsRoom) {
  // Thin walls, and a wedge in which it can be caught.
  for (Rect wall : {Rect{-5, -5.1f, 10, 0.1f}, {-5, 5, 10, 0.1f}, {-5.1f, -5, 0.1f, 10}, {5, -5, 0.1f, 10}})
    AddWall(wall);
  Add("wedge", BodyKind::Static, {}, Hull::Polygon(std::array<Vec2, 3>{{{5, 5}, {5, 3}, {-5, 5}}}), 0, true);
  BodyId body = Add("unit", BodyKind::Sliding, {}, Hull::Circle(0.3f), 0, true);
  Vec2 last;
  for (int i = 0; i < 3000; ++i) {
    bool turns = i % 20 == 0;
    if (turns) world.SetVelocity(body, {Random(-90, 90), Random(-90, 90)});
    Step();
    Vec2 at = world[body].position, way = at - world[body].before;
    ASSERT_TRUE(std::abs(at.x) < 4.7f && std::abs(at.y) < 4.7f) << at.x << " " << at.y;
    ASSERT_TRUE(turns || Dot(way, last) > -1e-3f) << "it trembles at " << at.x << " " << at.y;
    last = way;
  }
}

TEST_F(PhysicsTest, AShotHitsWhatItsWayCrosses) {
  int hits = 0, misses = 0;
  for (int round = 0; round < 2000; ++round) {
    float radius = Random(0.05f, 0.5f), speed = Random(10, 200);
    Vec2 from{Random(-9, 9), Random(-9, 9)}, velocity = Vec2{Random(-1, 1), Random(-1, 1)}.Normalized() * speed;
    Vec2 walk{Random(-8, 8), Random(-8, 8)};  // the target moves too
    BodyId target = Add("unit", BodyKind::Placed, {}, Hull::Circle(0.3f));
    BodyId shot = Add("shot", BodyKind::Flying, from, Hull::Circle(radius));
    world.SetVelocity(shot, velocity);
    constexpr int steps = 12;
    for (int i = 1; i <= steps; ++i) {
      world.MoveTo(target, walk * (StepTime * i));
      Step();
    }
    Vec2 way = (velocity - walk) * (StepTime * steps);
    float nearest = Distance(from + way * Clamp01(-Dot(from, way) / way.LengthSquared()), {});
    size_t met = std::ranges::count(std::exchange(heard, {}), "shot meets unit");
    if (std::abs(nearest - radius - 0.3f) > 1e-3f) {
      bool hit = nearest < radius + 0.3f;
      (hit ? hits : misses)++;
      ASSERT_EQ(met, hit) << "in round " << round;
    }
    world.Remove(target);
    world.Remove(shot);
  }
  EXPECT_GT(hits, 50);
  EXPECT_GT(misses, 50);
}

TEST_F(PhysicsTest, AShotTellsFirstWhatItMetFirst) {
  for (float x : {7.f, 3.f, 5.f})
    Add("unit at " + std::to_string(int(x)), BodyKind::Placed, {x, 0}, Hull::Circle(0.3f));
  AddWall({4, -1, 0.1f, 2});
  BodyId shot = Add("shot", BodyKind::Flying, {}, Hull::Circle(0.1f), 0, true);
  world.SetVelocity(shot, {400, 0});
  react = [&](const std::string& line) {
    if (line == "shot meets wall") world.Remove(shot);
  };
  EXPECT_EQ(HeardInStep(), (Lines{"shot meets unit at 3", "unit at 3 meets shot", "shot meets wall"}));
  EXPECT_EQ(HeardInStep(), (Lines{"unit at 3 leaves shot"}));
}

TEST_F(PhysicsTest, ContactsBeginLastAndEnd) {
  BodyId area = Add("area", BodyKind::Static, {}, Hull::Box({2, 2}));
  BodyId unit = Add("unit", BodyKind::Placed, {5, 0}, Hull::Circle(0.3f));
  Lines none, begins{"unit meets area", "area meets unit"}, lasts{"unit touches area", "area touches unit"},
      ends{"unit leaves area", "area leaves unit"};
  EXPECT_EQ(HeardInStep(), none);
  world.MoveTo(unit, {});
  EXPECT_EQ(HeardInStep(), begins);
  EXPECT_EQ(HeardInStep(), lasts);
  world.Place(unit, {5, 0});
  EXPECT_EQ(HeardInStep(), ends);
  EXPECT_EQ(HeardInStep(), none);

  world.Place(unit, {});
  EXPECT_EQ(HeardInStep(), begins);
  world.SetEnabled(unit, false);
  EXPECT_EQ(HeardInStep(), ends);
  EXPECT_EQ(HeardInStep(), none);
  world.SetEnabled(unit, true);
  EXPECT_EQ(HeardInStep(), begins);
  world.SetEnabled(area, false);
  world.SetEnabled(area, true);
  EXPECT_EQ(HeardInStep(), (Lines{ends[0], ends[1], begins[0], begins[1]})) << "what went and came is met anew";

  world.Remove(unit);
  EXPECT_EQ(HeardInStep(), (Lines{"area leaves unit"}));
  EXPECT_EQ(HeardInStep(), none);
  EXPECT_THROW(world.Place(unit, {}), std::logic_error);
}

TEST_F(PhysicsTest, WhoHearsOfAContactMayChangeEverything) {
  for (const char* name : {"a", "b", "c"}) Add(name, BodyKind::Placed, {}, Hull::Circle(1));
  react = [&](const std::string& line) {
    if (line == "a meets b") world.Remove(bodies["b"]);
    if (line == "a meets c") world.SetEnabled(bodies["a"], false);
    if (line == "a leaves b") Add("d", BodyKind::Placed, {}, Hull::Circle(1));
  };
  // b never hears of a; c hears nothing, since a went before its turn.
  EXPECT_EQ(HeardInStep(), (Lines{"a meets b", "a meets c"}));
  EXPECT_EQ(HeardInStep(), (Lines{"a leaves b", "a leaves c"}));
  EXPECT_EQ(HeardInStep(), (Lines{"c meets d", "d meets c"}));
}

TEST_F(PhysicsTest, EachContactBeginsOnceAndEndsOnce) {  // however wildly bodies come and go
  std::set<std::pair<uint64_t, uint64_t>> touching;
  std::vector<BodyId> bodies;
  int ended = 0;
  auto key = [](BodyId id) { return uint64_t(id.slot) << 32 | id.use; };
  auto change = [&] {
    BodyId body = bodies[random() % bodies.size()];
    if (!world.Has(body)) return;
    switch (random() % 4) {
      case 0:
        return world.Remove(body);
      case 1:
        return world.SetEnabled(body, random() % 2);
      case 2:
        return world.Place(body, {Random(0, 9), Random(0, 9)});
      case 3:
        bodies.push_back(world.Add(BodyKind(random() % 4), {Random(0, 9), Random(0, 9)}));
        world.SetVelocity(bodies.back(), {Random(-50, 50), Random(-50, 50)});
        world.Add(bodies.back(), Hull::Circle(Random(0, 2)), 0, random() % 2);
    }
  };
  world.hear = [&](const Contact& contact) {
    auto pair = std::pair(key(contact.self.body), key(contact.other.body));
    ASSERT_TRUE(world.Has(contact.self.body));
    if (contact.phase == Contact::Began) ASSERT_TRUE(touching.insert(pair).second);
    if (contact.phase == Contact::Lasts) ASSERT_TRUE(touching.contains(pair));
    if (contact.phase == Contact::Ended) ASSERT_EQ(touching.erase(pair), 1u);
    ended += contact.phase == Contact::Ended;
    if (random() % 8 == 0) change();
  };
  for (int i = 0; i < 40; ++i) {
    bodies.push_back(world.Add(BodyKind(i % 4), {Random(0, 9), Random(0, 9)}));
    world.Add(bodies.back(), Hull::Circle(1), 0, i % 3 == 0);
  }
  for (int i = 0; i < 500; ++i) {
    Step();
    change();
  }
  EXPECT_GT(ended, 500);
}

TEST_F(PhysicsTest, OnlyLayersThatMeetTouch) {
  enum { Units, Shots, Walls };
  world.SetMeeting(Units, Units, false);
  world.SetMeeting(Shots, Walls, false);
  BodyId unit = Add("unit", BodyKind::Sliding, {}, Hull::Circle(0.3f), Units, true);
  Add("other", BodyKind::Placed, {}, Hull::Circle(0.3f), Units, true);
  Add("shot", BodyKind::Flying, {1.3f, 0}, Hull::Circle(0.1f), Shots, true);
  Add("wall", BodyKind::Static, {2, 0}, Hull::Box({2, 2}), Walls, true);
  world.SetVelocity(unit, {100, 0});
  EXPECT_EQ(HeardInStep(), (Lines{"unit meets wall", "wall meets unit"}));
  EXPECT_NEAR(world[unit].position.x, 0.695f, 1e-3);
}

TEST_F(PhysicsTest, SolidsTellWhereTheyTouch) {
  AddWall({2, -5, 1, 10});
  BodyId shot = Add("shot", BodyKind::Flying, {}, Hull::Circle(0.5f), 0, true);
  world.SetVelocity(shot, {100, 50});
  std::vector<Contact> contacts;
  world.hear = [&](const Contact& contact) { contacts.push_back(contact); };
  Step();
  ASSERT_EQ(contacts.size(), 2u);
  EXPECT_LT(Distance(contacts[0].point, {2, 0.75f}), 0.02f);
  EXPECT_EQ(contacts[0].normal, (Vec2{-1, 0}));
  EXPECT_EQ(contacts[1].normal, (Vec2{1, 0}));
}

TEST_F(PhysicsTest, AnswersQuestions) {
  enum { Walls = 3, Areas = 5 };
  BodyId far = Add("far", BodyKind::Static, {20000, 0}, Hull::Box({2, 30000}), Walls, true);
  BodyId near = Add("near", BodyKind::Placed, {4, 0}, Hull::Circle(1), Walls, true);
  BodyId fan = Add("fan", BodyKind::Static, {2, 0}, Sector(0, 1, 0, 90), Areas);
  auto first = world.Cast({}, {2, 0});
  ASSERT_TRUE(first);
  EXPECT_EQ(first->body, near);
  EXPECT_NEAR(first->distance, 3, 1e-4);
  EXPECT_LT(Distance(first->point, {3, 0}), 1e-4f);
  EXPECT_LT(Distance(first->normal, {-1, 0}), 1e-4f);
  EXPECT_FALSE(world.Cast({}, {1, 0}, 2.9f));
  EXPECT_FALSE(world.Cast({}, {1, 0}, PhysicsWorld::Unlimited, 1 << Areas)) << "areas stop no ray";
  EXPECT_FALSE(world.Cast({0, 1.2f}, {1, 0}, 100));
  EXPECT_TRUE(world.Cast({0, 1.2f}, {1, 0}, 100, PhysicsWorld::AllLayers, 0.3f));

  std::vector<FoundShape> found;
  world.Find(Hull::Box({4, 4}, {4, 2}), PhysicsWorld::AllLayers, found);
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].body, near);
  EXPECT_EQ(found[1].body, fan);
  world.Find(Hull::Circle(0, {2.5f, 0.5f}), 1 << Areas, found);
  EXPECT_EQ(found.size(), 1u);
  world.Place(near, {-4, 0});
  const auto next = world.Cast({}, {1, 0});
  ASSERT_TRUE(next);
  EXPECT_EQ(next->body, far) << "what was moved is found there at once";
  EXPECT_NEAR(next->distance, 19999, 0.01);
}
